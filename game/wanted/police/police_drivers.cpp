#include "game/wanted/police/police_drivers.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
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

// He rams a car that flees, but stops before one that stands: to push it down the street would be no arrest.
class ChasingCarDriver : public vehicles::CarDriverBrain {
 public:
  ChasingCarDriver(const vehicles::DriverSettings* settings, player::PlayerHandler& player)
      : CarDriverBrain(settings), _player(player) {}

 private:
  float GetDesiredSpeed(float, float desired) override {
    constexpr float kReach = 45, kAround = 18, kBeside = 4.5f;  // m from the quarry
    constexpr float kRoom = 2.6f, kWidth = 0.8f;  // m; the room is from his middle to what lies ahead
    constexpr float kBraking = 5, kNudge = 8;  // m/s2; km/h at which he pushes through his colleagues on foot
    const engine::LayerMask people = core::TagsLayers::GetAICharacterLayer();
    const Vec3 forward = VehicleTransform->Forward();
    const float away = DistanceToStandingQuarry();
    _hasStopped = away < kBeside;
    if (_hasStopped) return 0;
    engine::Hit ahead;
    if (away > kReach ||
        !engine::ThePhysics().SphereCast(CurrentPosition + Vec3::Up() * kWidth, kWidth, forward, kReach,
                                         people | core::TagsLayers::GetVehiclesLayer(), &ahead)) {
      return desired;
    }
    const float speed = ahead.body ? std::max(Vec3::Dot(ahead.body->Velocity(), forward), 0.0f) : 0;
    const float closing = std::sqrt(2 * kBraking * std::max(ahead.distance - kRoom, 0.0f));
    const bool isPerson = people & engine::MaskOf(ahead.layer);
    const float fastest = std::max(3.6f * (speed + closing), isPerson ? kNudge : 0);
    _hasStopped = fastest < Settings->minStuckSpeed && away < kAround;
    return std::min(desired, fastest);
  }

  // Endless while the player is on foot or on the move.
  float DistanceToStandingQuarry() const {
    constexpr float kStanding = 4;  // m/s
    const engine::Node* vehicle = _player.IsDriver() ? _player.GetMovingTransform() : nullptr;
    const auto* body = vehicle ? vehicle->GetComponent<engine::RigidBody>() : nullptr;
    const bool stands = body && body->Velocity().Length() < kStanding;
    return stands ? Vec3::Distance(vehicle->Position(), CurrentPosition)
                  : std::numeric_limits<float>::infinity();
  }

  float GetStuckSpeed(float deltaTime) override {
    return _hasStopped ? Settings->minStuckSpeed : CarDriverBrain::GetStuckSpeed(deltaTime);
  }

  player::PlayerHandler& _player;
  bool _hasStopped = false;
};

}  // namespace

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
