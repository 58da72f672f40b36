#pragma once
// How Verity follows the player, in content/adventures/verity.json. Distances in metres, times in seconds.

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/npc/beasts/beast_look.h"

namespace adventures {

class VerityBotConfig : public engine::Asset {
 public:
  const engine::AudioClip *SorryClip = nullptr, *AngryClip = nullptr;
  npc::Mood DefaultFace = npc::Mood::Calm, ClosedEyesFace = npc::Mood::Shut, HappyFace = npc::Mood::Happy,
            AngryFace = npc::Mood::Angry;
  void Fields(engine::Archive& a) override;
};

class VerityFollowerConfig : public engine::Asset {
 public:
  core::UnitSettings* Follower = nullptr;
  VerityBotConfig* BotConfig = nullptr;
  float FollowDistance = 4;            // from the player, where it stands
  float MinimumPlayerDistance = 2.5f;  // nearer, it always moves off
  float MinimumNpcHitSpeed = 1.5f;     // m/s of its own for a bump into somebody to count
  float StartMovingDistance = 1.25f;   // to its place, from which it sets out
  float StopMovingDistance = 0.7f;     // and from which it has arrived
  float TeleportDistance = 50;         // from a player on foot; farther away it is put beside him
  float RollRadius = 0.5f;
  float NavigationUpdateInterval = 0.15f;
  float WeaponImpactMultiplier = 0.5f;  // of the push of a shot
  float MinimumVehicleHitSpeed = 4;     // m/s
  float VehicleHitCooldown = 0.5f;
  float VehicleImpactSpeedMultiplier = 0.5f;
  float MaximumVehicleImpactSpeed = 10;  // m/s
  int VehicleDamage = 1;
  float VehicleImpactUpwardSpeed = 3;  // m/s
  float NpcHitCooldown = 1;
  float ApologyDuration = 2.5f;
  float ImpactRecoveryDuration = 1.5f;  // before it first tries to get up
  float ImpactRecoveryTimeout = 10;     // after which it may be put beside the player
  float AngryFaceDuration = 3;
  float NavMeshSampleDistance = 5;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace adventures
