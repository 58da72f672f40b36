/*
 * Keeps the phone's adjustable values in assets, with the vehicle page's settings as an asset of
 * their own that the general one points to.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace ui {

class AppMyVehiclesSettings : public engine::Asset {
 public:
  // Zero or less means no waiting.
  float spawnCooldown = 30;  // seconds between two calls of a vehicle
  float SpawnCooldown() const { return spawnCooldown; }
  void Fields(engine::Archive& a) override;
};
class AppsSettings : public engine::Asset {
 public:
  AppMyVehiclesSettings* appMyVehiclesSettings = nullptr;
  AppMyVehiclesSettings* AppMyVehicleSettings() const { return appMyVehiclesSettings; }
  void Fields(engine::Archive& a) override;
};

}  // namespace ui
