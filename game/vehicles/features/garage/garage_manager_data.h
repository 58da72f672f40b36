/*
 * Holds the catalogue that resolves saved vehicle ids, and the delay before a save reaches the
 * garages.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

class GarageManagerData : public engine::Asset {
 public:
  core::VehiclesCatalog* vehiclesDatabase = nullptr;
  float saveUpdateDelay = 40;  // seconds
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
