#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace pets {

class PetsData : public engine::Asset {
 public:
  bool Enabled = false;
  bool EnabledTeleportInHospitalAndPrison = true;
  void Fields(engine::Archive& a) override;
};
struct PetsRemoteConfig {
  bool enabled = false;
  bool enabledTeleportInHospitalAndPrison = false;
  void Fields(engine::Archive& a);
};

// Not built yet: what pets can do, find and suffer.
class PetsSettings : public engine::Asset {
 public:
  PetsData* Data = nullptr;
  state::PetObject* WithoutPet = nullptr;  // stands for having none out
  core::PetsCatalog* Catalog = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace pets
