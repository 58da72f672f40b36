#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace engine {
class MixerGroup;
}

namespace player {

class PlayerManagerData : public engine::Asset {
 public:
  engine::Asset* defaultSkin = nullptr;  // the body that wears the clothes
  int maxTmpOwningItems = 5;             // things grabbed and thrown that still count as the player's
  float unOwningExpireTime = 5;          // seconds
  float cameraExplosionShakeIntensity = 0.5f, cameraExplosionShakeDuration = 1;  // seconds
  float cameraExplosionRadiusMultiplier = 1.5f;
  // For the sounds of the vehicle that he drives, and of all others.
  engine::MixerGroup *playerVehicleAudioChannel = nullptr, *generalVehicleAudioChannel = nullptr;
  float vehicleOutdoorVolume = 0, vehicleIndoorVolume = -8;  // decibels, at most 0
  PlayerImmortalSettings* playerImmortalSettings = nullptr;
  PlayerMapLimiterSettings* playerMapLimiterSettings = nullptr;
  int underWaterDamagePerSecond = 10;
  core::TemplateReference ModelViewPrefab;
  vehicles::VehicleEjectionConfig* VehicleEjectionConfig = nullptr;
  int MaxOwningItems() const { return maxTmpOwningItems; }
  void Fields(engine::Archive& a) override;
};

}  // namespace player
