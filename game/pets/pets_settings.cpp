#include "game/pets/pets_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(pets::PetsData);
ENGINE_ASSET(pets::PetsSettings);

namespace pets {

void PetsData::Fields(engine::Archive& a) {
  a("Enabled", Enabled)("EnabledTeleportInHospitalAndPrison", EnabledTeleportInHospitalAndPrison);
}
void PetsRemoteConfig::Fields(engine::Archive& a) {
  a("enabled", enabled)("enabledTeleportInHospitalAndPrison", enabledTeleportInHospitalAndPrison);
}
void PetsSettings::Fields(engine::Archive& a) {
  a("Data", Data)("WithoutPet", WithoutPet)("Catalog", Catalog);
}

}  // namespace pets
