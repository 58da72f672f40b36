/*
 * Gathers the catalogues and settings for riders in one asset; its pointers start as null and
 * spawning starts switched on.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class RidersManagerData : public engine::Asset {
 public:
  // The type CharactersCatalog needs its full scope below, because the accessor of the same name
  // hides it inside the class.
  VehiclesCatalog* vehiclesCatalog = nullptr;
  ::core::CharactersCatalog* catalog = nullptr;
  DriverSettings* driverSettings = nullptr;
  RidersSettings* settings = nullptr;
  bool spawn = true;
  ::core::CharactersCatalog* CharactersCatalog() const { return catalog; }
  void Fields(engine::Archive& a) override;
};

}  // namespace core
