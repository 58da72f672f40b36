/*
 * Garage settings: a vehicle catalogue, null until filled, and a delay of 40 seconds by default.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class GarageManagerData : public engine::Asset {
 public:
  VehiclesCatalog* vehiclesDatabase = nullptr;
  float saveUpdateDelay = 40;  // seconds
  void Fields(engine::Archive& a) override;
};

}  // namespace core
