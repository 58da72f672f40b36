#pragma once
// How the Fort and the Airport are guarded (content/wanted/zones.json). Metres, seconds and degrees.

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/ai/jet_driver_brain.h"

namespace engine {
class AudioClip;
class MixerGroup;
}  // namespace engine
namespace weapons {
class ProjectileData;
}

namespace wanted {

struct ZoneSoldiersSettings {
  core::UnitSettings* Unit = nullptr;
  float ChaseDistance = 50;  // from the zone, up to which they follow
  float WarnDistance = 5;    // from the zone, within which the player is warned
  float WarnRadius = 40;     // by those who are so near to him
  int WarnCount = 3;
  // After an attack on them they hunt him anywhere, until he has been so far from all of them for so long.
  float LoseTargetDistance = 50, LoseTargetSeconds = 10;
  float RunHomeDistance = 50;  // from the zone; from farther away they run back
  float ActiveRadius = 160;    // round the player, in which posts are manned
  float HomeReachDistance = 3;
  float CheckInterval = 0.25f;
  float TowerTurnSpeed = 240;   // a second
  float TowerLeaveSeconds = 2;  // that the target is out of reach before one climbs down
  float TowerClimbSeconds = 1;
  void Fields(engine::Archive& a);
};

struct ZoneJetSettings : vehicles::JetPilotSettings {
  core::UnitSettings* Unit = nullptr;
  const weapons::ProjectileData* Rocket = nullptr;

  // What is heard and seen of it.
  engine::MixerGroup* ArrivalSoundOutput = nullptr;  // of all these sounds
  engine::AudioClip *ArrivalSound = nullptr, *FlybySound = nullptr, *LockOnSound = nullptr;
  std::vector<engine::AudioClip*> TheftRadioSounds;  // one of them
  float ArrivalVolume = 0.35f, FlybyVolume = 0.6f, LockOnVolume = 0.7f, TheftRadioVolume = 0.8f;
  float TheftRadioDelay = 1;
  float EngineMinDistance = 40, EngineVolumeScale = 1;
  float FlybyDistance = 80, FlybyCooldown = 4;
  engine::Color ContrailColor{1, 1, 1, 0};    // alpha 0: none
  engine::Vec3 ContrailOffset{6, 0.12f, -3};  // of the right one
  float ContrailSeconds = 2.5f, ContrailWidth = 0.6f;

  // Coming, shooting and going.
  float SpawnDistance = 200, SpawnHeight = 60;  // behind and above the thief
  float FirstShotDelay = 2.5f, LockOnSeconds = 1.2f, FireInterval = 0.35f;
  float LeaveSeconds = 6, RespawnSeconds = 3, WreckSeconds = 30;
  float RocketHitRadius = 6;  // round the jet, in which the player's rockets hit it

  vehicles::JetPilotSettings ForPilot() const;  // he leads his shots by the speed of the Rocket
  void Fields(engine::Archive& a);
};

// The plates on which a zone's vehicles stand until it is bought.
struct ZonesPayWallsSettings {
  core::TemplateReference Car, Tank, Helicopter;
  void Fields(engine::Archive& a);
};

class ZonesSettings : public engine::Asset {
 public:
  ZonesPayWallsSettings PayWallsSettings;
  core::WorkerSettings* ShootingSettings = nullptr;  // one turret has its turn each time
  core::LayerSet ShootingObstaclesLayers;            // what they cannot shoot through
  ZoneJetSettings Jet;
  ZoneSoldiersSettings Soldiers;
  core::TemplateReference ItemLock;  // shown on a weapon that cannot be taken
  void Fields(engine::Archive& a) override;
};

}  // namespace wanted
