#include "game/wanted/police/police_drivers.h"

#include <limits>

#include "engine/base/clock.h"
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
    if (backsOut && WouldScrapeWithItsNose()) this->Input.SetSteering(0);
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

  // Backwards the nose swings out to the other side than the one he steers to.
  bool WouldScrapeWithItsNose() const {
    constexpr float kNose = 2, kSide = 1.3f, kRadius = 0.8f;  // m
    const float steering = this->Input.GetSteering();
    if (std::fabs(steering) < 0.1f) return false;
    const engine::Node& car = *this->VehicleTransform;
    const Vec3 beside = car.Forward() * kNose - car.Right() * std::copysign(kSide, steering);
    const auto found =
        engine::ThePhysics().OverlapSphere(this->CurrentPosition + beside + Vec3::Up(), kRadius,
                                           engine::LayerMask(core::TagsLayers::GetVehiclesLayer()));
    return std::ranges::any_of(
        found, [&](const engine::Found& one) { return one.body != this->VehicleRigidbody.Get(); });
  }

  bool _hasStopped = false;
};

// He rams a car that flees, but stops before one that stands: to push it down the street would be no arrest. He brakes
// for the town's traffic wherever he goes, and where the chase ends for all else.
class ChasingCarDriver : public PoliceDriverBrain<vehicles::CarDriverBrain> {
 public:
  ChasingCarDriver(const vehicles::DriverSettings* settings, player::PlayerHandler& player)
      : PoliceDriverBrain(settings), _player(player) {}

 private:
  float FastestPast() override {
    constexpr float kNear = 45, kLooksEvery = 0.1f;  // m, s
    if (const float now = engine::TheClock().Time(); now >= _nextLook)
      _nextLook = now + kLooksEvery, _behindTraffic = FastestBehindTraffic();
    const engine::Node* quarry = StandingVehicleOf(_player);
    _mustBackOut = _behindTraffic < std::numeric_limits<float>::infinity();
    float underWay = std::min(_behindTraffic, FastestInBend());
    if (!_player.IsDriver())  // he is to be arrested, not run over
      underWay = std::min(underWay, SpeedBefore(*Vehicle, _player.GetMovingTransform()->Position()));
    if ((!quarry && _player.IsDriver()) ||
        Vec3::Distance(_player.GetMovingTransform()->Position(), CurrentPosition) > kNear) {
      return underWay;
    }
    // In a bend he also looks where he is about to steer.
    const float ahead = std::min(underWay, FastestTowards(VehicleTransform->Forward(), kNear, quarry));
    const Vec3 next = WayToNext();
    if (!Waypointer.HasWaypoints() || !IsAhead(next)) return ahead;
    return std::min(
        ahead, FastestTowards(next, Vec3::Distance(Waypointer.CurrentWaypoint(), CurrentPosition), quarry));
  }
  // Too fast he swings out of a crossing into those who wait there.
  float FastestInBend() const {
    constexpr float kBend = 0.94f, kTurning = 28;  // cosine, km/h
    return Vec3::Dot(WayToNext(), VehicleTransform->Forward()) < kBend
               ? kTurning
               : std::numeric_limits<float>::infinity();
  }
  // As far along his path, and round its corners, as he needs to stop.
  float FastestBehindTraffic() {
    constexpr float kWidth = 1, kBraking = 4, kLeast = 7, kReaction = 0.3f;  // m, m/s², m, s
    const engine::LayerMask vehicles = core::TagsLayers::GetVehiclesLayer();
    const float speed = VehicleRigidbody->Velocity().Flat().Length(),
                reach = kLeast + speed * speed / (2 * kBraking);
    const std::vector<Vec3>& path = Waypointer.Waypoints();
    Vec3 from = CurrentPosition;
    float passed = 0;
    for (size_t next = size_t(Waypointer.Index()); next < path.size() && passed < reach; ++next) {
      const Vec3 leg = (path[next] - from).Flat(), way = leg.Normalized();
      engine::Hit ahead;
      if (engine::ThePhysics().SphereCast(from + Vec3::Up() * kWidth, kWidth, way,
                                          std::min(leg.Length(), reach - passed), vehicles, &ahead)) {
        if (!ahead.body || !IsOfTheTown(*ahead.collider)) break;
        return SpeedBehind(passed + ahead.distance + kWidth - speed * kReaction,
                           Vec3::Dot(ahead.body->Velocity(), way));
      }
      passed += leg.Length();
      from = path[next];
    }
    return std::numeric_limits<float>::infinity();
  }
  float FastestTowards(Vec3 way, float reach, const engine::Node* quarry) {
    constexpr float kWidth = 1;  // m
    constexpr float kNudge = 8;  // km/h at which he pushes against bystanders and empty vehicles
    static const engine::LayerMask kPlayerOnFoot = core::TagsLayers::MaskOf({core::TagsLayers::LayerPlayer});
    const engine::LayerMask people = core::TagsLayers::GetAICharacterLayer();
    engine::Hit ahead;
    if (!engine::ThePhysics().SphereCast(CurrentPosition + Vec3::Up() * kWidth, kWidth, way, reach,
                                         people | kPlayerOnFoot | core::TagsLayers::GetVehiclesLayer(),
                                         &ahead)) {
      return std::numeric_limits<float>::infinity();
    }
    // He is to be arrested, not run over.
    if (_player.IsPlayer(ahead.node)) return SpeedBehind(ahead.distance, 0);
    const float speed = ahead.body ? Vec3::Dot(ahead.body->Velocity(), way) : 0;
    const auto* seats = ahead.collider->GetNode().GetInParents<vehicles::IEnterableVehicle>();
    // For others, and beside a colleague whom he only has to get past, he would wait for ever.
    const bool isColleague = ahead.body && &ahead.body->GetNode() != quarry;
    const bool isOfTheTown = IsOfTheTown(*ahead.collider);
    const float aside = isOfTheTown ? 2.2f : 1.5f;  // m: a colleague doesn't mind a scratch
    const bool waits =
        seats && seats->HasDriver() && !(isColleague && PassesBy(ahead.body->Position(), aside));
    _mustBackOut |= waits && (isOfTheTown || !IsAhead(WayToNext()));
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
  bool PassesBy(Vec3 place, float aside) const {
    const Vec3 next = WayToNext(), way = (place - CurrentPosition).Flat();
    return IsAhead(next) && (way - next * Vec3::Dot(way, next)).Length() > aside;
  }
  bool MustBackOut() const override { return _mustBackOut; }

  player::PlayerHandler& _player;
  float _nextLook = 0, _behindTraffic = 0;  // s, game time; km/h
  bool _mustBackOut = false;                // before a car of the town, or to get past a colleague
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
