#include "game/adventures/verity/verity_feature_settings.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(adventures::VerityFeatureSettings);

namespace adventures {

void VerityFeatureSettings::Fields(engine::Archive& a) {
  a("verityPet", verityPet)("StartSessionNumber", StartSessionNumber);
}

int VerityFeatureSettings::GetVerityPetId() const { return verityPet ? verityPet->id : 0; }

}  // namespace adventures
