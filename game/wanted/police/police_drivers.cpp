#include "game/wanted/police/police_drivers.h"

#include <limits>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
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
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
#include "game/wanted/police/colleagues_on_foot.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

using core::UnitCategory;
using engine::Vec3;

namespace {

// He never drives into his colleagues on foot: they make way, and he waits for them.
template <class Driver>
class PoliceDriverBrain : public Driver {
 public:
  using Driver::Driver;

 protected:
  virtual bool MustBackOut() const { return false; }
  virtual float FastestPast() { return std::numeric_limits<float>::infinity(); }  // km/h; past all else ahead

  void Update(float deltaTime) override {
    Driver::Update(deltaTime);
    if (!this->HasVehicle()) return;
    if (!this->IsMoving()) return this->Input.SetBraking(true);  // or it would creep
    if (this->Input.GetAcceleration() >= 0) return;
    const Vec3 velocity = this->VehicleRigidbody->Velocity();
    const bool backsOut = Vec3::Dot(velocity, this->VehicleTransform->Forward()) < 1;
    if (!backsOut || (!this->IsBlockedBehind(engine::LayerMask(core::TagsLayers::GetVehiclesLayer())) &&
                      SpeedBehindColleagues(*this->Vehicle, true) > 3.6f * velocity.Length() + kCreeping)) {
      return;
    }
    this->Input.SetAcceleration(0);
    this->Input.SetBraking(true);
  }

 private:
  static constexpr float kCreeping = 3;  // km/h

  float GetDesiredSpeed(float, float desired) override {
    const float fastest = std::min(SpeedBehindColleagues(*this->Vehicle, false), FastestPast());
    _hasStopped = fastest < this->Settings->minStuckSpeed && !MustBackOut();
    return std::min(desired, fastest);
  }
  float GetStuckSpeed(float deltaTime) override {
    return _hasStopped ? this->Settings->minStuckSpeed : Driver::GetStuckSpeed(deltaTime);
  }

  bool _hasStopped = false;
};

// He rams a car that flees, but stops before one that stands: to push it down the street would be no arrest. Where the
// chase ends he no longer races through the town's traffic either.
class ChasingCarDriver : public PoliceDriverBrain<vehicles::CarDriverBrain> {
 public:
  ChasingCarDriver(const vehicles::DriverSettings* settings, player::PlayerHandler& player)
      : PoliceDriverBrain(settings), _player(player) {}

 private:
  float FastestPast() override {
    constexpr float kNear = 45;  // m
    const engine::Node* quarry = StandingVehicleOf(_player);
    _mustBackOut = false;
    if ((!quarry && _player.IsDriver()) ||
        Vec3::Distance(_player.GetMovingTransform()->Position(), CurrentPosition) > kNear) {
      return std::numeric_limits<float>::infinity();
    }
    // In a bend he also looks where he is about to steer.
    const float ahead = FastestTowards(VehicleTransform->Forward(), kNear, quarry);
    const Vec3 next = WayToNext();
    if (!Waypointer.HasWaypoints() || !IsAhead(next)) return ahead;
    return std::min(
        ahead, FastestTowards(next, Vec3::Distance(Waypointer.CurrentWaypoint(), CurrentPosition), quarry));
  }
  float FastestTowards(Vec3 way, float reach, const engine::Node* quarry) {
    constexpr float kWidth = 1;  // m
    constexpr float kNudge = 8;  // km/h at which he pushes against bystanders and empty vehicles
    const engine::LayerMask people = core::TagsLayers::GetAICharacterLayer();
    engine::Hit ahead;
    if (!engine::ThePhysics().SphereCast(CurrentPosition + Vec3::Up() * kWidth, kWidth, way, reach,
                                         people | core::TagsLayers::GetVehiclesLayer(), &ahead)) {
      return std::numeric_limits<float>::infinity();
    }
    const float speed = ahead.body ? Vec3::Dot(ahead.body->Velocity(), way) : 0;
    const auto* seats = ahead.collider->GetNode().GetInParents<vehicles::IEnterableVehicle>();
    // For others, and beside a colleague whom he only has to get past, he would wait for ever.
    const bool isColleague = ahead.body && &ahead.body->GetNode() != quarry;
    const bool waits = seats && seats->HasDriver() && !(isColleague && PassesBy(ahead.body->Position()));
    _mustBackOut |= waits && (IsOfTheTown(*ahead.collider) || !IsAhead(WayToNext()));
    return std::max(SpeedBehind(ahead.distance + kWidth, speed), waits ? 0 : kNudge);
  }

  // Its driver will not move on before the police do.
  static bool IsOfTheTown(const engine::Collider& vehicle) {
    const auto* simulation = vehicles::VehiclePhysicsBridge::ResolveSimulation(&vehicle.GetNode());
    return simulation && simulation->UsesTrafficSimulation();
  }
  Vec3 WayToNext() const {
    return Waypointer.HasWaypoints() ? (Waypointer.CurrentWaypoint() - CurrentPosition).Flat().Normalized()
                                     : VehicleTransform->Forward();
  }
  bool IsAhead(Vec3 way) const { return Vec3::Dot(way, VehicleTransform->Forward()) > 0.7f; }
  // Whether steering to his next place takes him past this one.
  bool PassesBy(Vec3 place) const {
    constexpr float kAside = 1.5f;  // m
    const Vec3 next = WayToNext(), way = (place - CurrentPosition).Flat();
    return IsAhead(next) && (way - next * Vec3::Dot(way, next)).Length() > kAside;
  }
  bool MustBackOut() const override { return _mustBackOut; }

  player::PlayerHandler& _player;
  bool _mustBackOut = false;  // before a car of the town, or to get past a colleague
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
      auto gunner = std::make_shared<PoliceDriverBrain<vehicles::TankDriverBrain>>(driving, world.player);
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
