#include "game/wanted/zones/zones_settings.h"

#include "engine/audio/audio.h"
#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/worker_settings.h"
#include "game/weapons/projectiles/projectile_data.h"

ENGINE_ASSET(wanted::ZonesSettings);

namespace wanted {

vehicles::JetPilotSettings ZoneJetSettings::ForPilot() const {
  vehicles::JetPilotSettings pilot = *this;
  if (Rocket) pilot.RocketSpeed = Rocket->velocitySpeed;
  return pilot;
}

void ZoneSoldiersSettings::Fields(engine::Archive& a) {
  a("Unit", Unit);
  a("ChaseDistance", ChaseDistance);
  a("WarnDistance", WarnDistance);
  a("WarnRadius", WarnRadius);
  a("WarnCount", WarnCount);
  a("LoseTargetDistance", LoseTargetDistance)("LoseTargetSeconds", LoseTargetSeconds);
  a("RunHomeDistance", RunHomeDistance);
  a("ActiveRadius", ActiveRadius);
  a("HomeReachDistance", HomeReachDistance);
  a("CheckInterval", CheckInterval);
  a("TowerTurnSpeed", TowerTurnSpeed);
  a("TowerLeaveSeconds", TowerLeaveSeconds);
  a("TowerClimbSeconds", TowerClimbSeconds);
}

void ZoneJetSettings::Fields(engine::Archive& a) {
  a("Unit", Unit);
  a("Rocket", Rocket);
  a("ArrivalSoundOutput", ArrivalSoundOutput);
  a("ArrivalSound", ArrivalSound)("FlybySound", FlybySound)("LockOnSound", LockOnSound);
  a("TheftRadioSounds", TheftRadioSounds);
  a("ArrivalVolume", ArrivalVolume)("FlybyVolume", FlybyVolume)("LockOnVolume", LockOnVolume)(
      "TheftRadioVolume", TheftRadioVolume);
  a("TheftRadioDelay", TheftRadioDelay);
  a("EngineMinDistance", EngineMinDistance)("EngineVolumeScale", EngineVolumeScale);
  a("FlybyDistance", FlybyDistance)("FlybyCooldown", FlybyCooldown);
  a("ContrailColor", ContrailColor);
  a("ContrailOffset", ContrailOffset);
  a("ContrailSeconds", ContrailSeconds)("ContrailWidth", ContrailWidth);
  JetPilotSettings::Fields(a);
  a("SpawnDistance", SpawnDistance)("SpawnHeight", SpawnHeight);
  a("FirstShotDelay", FirstShotDelay)("LockOnSeconds", LockOnSeconds)("FireInterval", FireInterval);
  a("LeaveSeconds", LeaveSeconds)("RespawnSeconds", RespawnSeconds)("WreckSeconds", WreckSeconds);
  a("RocketHitRadius", RocketHitRadius);
}

void ZonesPayWallsSettings::Fields(engine::Archive& a) {
  a("Car", Car)("Tank", Tank)("Helicopter", Helicopter);
}

void ZonesSettings::Fields(engine::Archive& a) {
  a("PayWallsSettings", PayWallsSettings);
  a("ShootingSettings", ShootingSettings);
  a("ShootingObstaclesLayers", ShootingObstaclesLayers);
  a("Jet", Jet);
  a("Soldiers", Soldiers);
  a("ItemLock", ItemLock);
}

}  // namespace wanted
