#pragma once

#include <string>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace player {

class PlayerManagerData : public engine::Asset {
 public:
  engine::Asset* defaultSkin = nullptr;  // the body that wears the clothes
  int maxTmpOwningItems = 5;             // things grabbed and thrown that still count as the player's
  float unOwningExpireTime = 5;          // seconds
  float cameraExplosionShakeIntensity = 0.5f, cameraExplosionShakeDuration = 1;  // seconds
  float cameraExplosionRadiusMultiplier = 1.5f;
  std::string audioMixer, playerVehicleAudioChannel, generalVehicleAudioChannel;  // names of volume groups
  float vehicleOutdoorVolume = 20, vehicleIndoorVolume = -30;                     // decibels
  PlayerImmortalSettings* playerImmortalSettings = nullptr;
  PlayerMapLimiterSettings* playerMapLimiterSettings = nullptr;
  int underWaterDamagePerSecond = 10;
  core::TemplateReference ModelViewPrefab;
  vehicles::VehicleEjectionConfig* VehicleEjectionConfig = nullptr;
  int MaxOwningItems() const { return maxTmpOwningItems; }
  void Fields(engine::Archive& a) override;
};

}  // namespace player
