#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {

class RidersManagerData : public engine::Asset {
 public:
  core::VehiclesCatalog* vehiclesCatalog = nullptr;
  ::core::CharactersCatalog* catalog = nullptr;
  vehicles::DriverSettings* driverSettings = nullptr;
  RidersSettings* settings = nullptr;
  bool spawn = true;
  ::core::CharactersCatalog* CharactersCatalog() const { return catalog; }
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
