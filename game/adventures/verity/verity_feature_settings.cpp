/*
 * Loads the quest's settings by name and gives the pet's id.
 */
#include "game/adventures/verity/verity_feature_settings.h"

#include "engine/data/archive.h"
#include "game/adventures/verity/verity_quest_config.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(adventures::VerityFeatureSettings);

namespace adventures {

void VerityFeatureSettings::Fields(engine::Archive& a) {
  a("verityPet", verityPet)("StartSessionNumber", StartSessionNumber)("QuestConfig", QuestConfig);
}

// Without a pet this is 0, so callers must take 0 as no pet.
int VerityFeatureSettings::GetVerityPetId() const { return verityPet ? verityPet->id : 0; }

}  // namespace adventures
