#include "game/adventures/pet_eggs_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(adventures::PetEggsConfig);

namespace adventures {

void PetEggsConfig::Fields(engine::Archive& a) { a("DiscoverDistance", DiscoverDistance); }

}  // namespace adventures
