#include "game/wanted/police/police_drivers.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/ai/helicopter_driver_brain.h"
#include "game/vehicles/features/ai/police_boat_driver_brain.h"
#include "game/vehicles/features/ai/tank_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/boats/police_boat.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

using core::UnitCategory;
using engine::Vec3;

namespace {

constexpr int kPolice = 1;  // the faction

// He rams a car that flees, but stops before one that stands: to push it down the street would be no arrest. Nor does he
// ever drive into his colleagues on foot.
class ChasingCarDriver : public vehicles::CarDriverBrain {
 public:
  ChasingCarDriver(const vehicles::DriverSettings* settings, player::PlayerHandler& player)
      : CarDriverBrain(settings), _player(player) {}

 private:
  float GetDesiredSpeed(float, float desired) override {
    const float fastest = std::min(SpeedBehindColleagues(), SpeedBesideQuarry());
    _hasStopped = fastest < Settings->minStuckSpeed;
    return std::min(desired, fastest);
  }

  // km/h from which he can stop behind something that moves at this speed (m/s); the distance is from his middle.
  static float SpeedBehind(float distance, float speed) {
    constexpr float kRoom = 3.6f, kBraking = 5;  // m, m/s2
    return 3.6f * (std::max(speed, 0.0f) + std::sqrt(2 * kBraking * std::max(distance - kRoom, 0.0f)));
  }

  // They make way, and he waits for them.
  float SpeedBehindColleagues() const {
    constexpr float kReach = 45, kCalling = 12, kHalfWidth = 1.7f;  // m
    constexpr float kAsideSpeed = 2.5f;                             // m/s
    const float turning =
        VehicleRigidbody->AngularVelocity().y / std::max(VehicleRigidbody->Velocity().Length(), 1.0f);
    float fastest = std::numeric_limits<float>::infinity();
    for (npc::NpcBrain* mind : npc::NpcTargets::Brains()) {
      if (mind->faction != kPolice || mind->IsDead()) continue;
      const Vec3 seen = VehicleTransform->ToLocal(mind->GetNode().Position());
      const float aside = seen.x - turning * seen.z * seen.z / 2;  // of the bend that he drives
      if (seen.z < 0 || seen.z > kReach || std::fabs(seen.y) > 3 || std::fabs(aside) > kHalfWidth) continue;
      fastest = std::min(fastest, SpeedBehind(seen.z, 0));
      if (seen.z > kCalling) continue;
      const Vec3 way =
          VehicleTransform->Right().Flat().Normalized() * (aside < 0 ? -kAsideSpeed : kAsideSpeed);
      mind->Agent().Move(way * engine::TheClock().DeltaTime());
    }
    return fastest;
  }

  float SpeedBesideQuarry() const {
    constexpr float kNear = 45, kWidth = 1;  // m
    constexpr float kNudge = 8;              // km/h at which he pushes through bystanders
    const engine::Node* quarry = StandingVehicleOf(_player);
    const engine::LayerMask people = core::TagsLayers::GetAICharacterLayer();
    const Vec3 forward = VehicleTransform->Forward();
    engine::Hit ahead;
    if (!quarry || Vec3::Distance(quarry->Position(), CurrentPosition) > kNear ||
        !engine::ThePhysics().SphereCast(CurrentPosition + Vec3::Up() * kWidth, kWidth, forward, kNear,
                                         people | core::TagsLayers::GetVehiclesLayer(), &ahead)) {
      return std::numeric_limits<float>::infinity();
    }
    const float speed = ahead.body ? Vec3::Dot(ahead.body->Velocity(), forward) : 0;
    const bool isPerson = people & engine::MaskOf(ahead.layer);
    return std::max(SpeedBehind(ahead.distance + kWidth, speed), isPerson ? kNudge : 0);
  }

  float GetStuckSpeed(float deltaTime) override {
    return _hasStopped ? Settings->minStuckSpeed : CarDriverBrain::GetStuckSpeed(deltaTime);
  }

  player::PlayerHandler& _player;
  bool _hasStopped = false;
};

}  // namespace

const engine::Node* StandingVehicleOf(player::PlayerHandler& player) {
  constexpr float kStanding = 4;  // m/s
  const engine::Node* vehicle = player.IsDriver() ? player.GetMovingTransform() : nullptr;
  const auto* body = vehicle ? vehicle->GetComponent<engine::RigidBody>() : nullptr;
  return body && body->Velocity().Length() < kStanding ? vehicle : nullptr;
}

const vehicles::DriverSettings* ChasingSettingsFor(const core::UnitSettings& vehicle,
                                                   const WantedSettings& settings) {
  switch (vehicle.unitCategory) {
    case UnitCategory::Boat:
      return settings.boats.driverSettings;
    case UnitCategory::Helicopter:
      return settings.helicopterDriverSettings;
    case UnitCategory::Tank:
      return settings.tankDriverSettings;
    default:
      return settings.driverSettings;
  }
}

PoliceDriver CreateDriverBrain(npc::CarUnit& vehicle, const WantedSettings& settings,
                               const PoliceWorld& world, std::function<bool()> isPlayerSeen) {
  const vehicles::DriverSettings* driving = ChasingSettingsFor(*vehicle.Template(), settings);
  const engine::Node& node = *vehicle.Transform();
  switch (vehicle.Template()->unitCategory) {
    case UnitCategory::Boat: {
      auto skipper = std::make_shared<vehicles::PoliceBoatDriverBrain>(driving, world.player);
      if (auto* boat = node.GetComponent<vehicles::PoliceBoat>())
        skipper->Init(boat, std::move(isPlayerSeen));
      return {skipper};
    }
    case UnitCategory::Helicopter: {
      auto pilot = std::make_shared<vehicles::HelicopterDriverBrain>(driving, world.player);
      if (auto* gun = node.GetComponent<vehicles::PoliceHelicopter>())
        pilot->Init(*gun, &world.damage, &world.effects);
      return {pilot};
    }
    case UnitCategory::Tank: {
      auto gunner = std::make_shared<vehicles::TankDriverBrain>(driving, world.player);
      if (auto* turret = node.GetComponent<vehicles::TankTurret>())
        gunner->Init(*turret, &world.damage, &world.effects);
      vehicle.EnterableVehicle()->Lock();
      return {gunner};
    }
    default:
      return {std::make_shared<ChasingCarDriver>(driving, world.player),
              engine::TheRandom().Chance(settings.vehicleLeftFeatureChance)};
  }
}

}  // namespace wanted
