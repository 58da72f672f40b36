#include "game/wanted/police/police_rider_controller.h"

#include "engine/base/rng.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/coroutine_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/ai/driver_brain.h"
#include "game/wanted/police/arrest_guards.h"
#include "game/wanted/police/police_drivers.h"
#include "game/wanted/police/police_ring.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::TheRandom;
using engine::Vec3;
using npc::PoliceRider;
using scene::WaterLevel;

namespace {

bool IsHelicopter(const PoliceRider& rider) {
  return rider.GetTemplate()->unitCategory == core::UnitCategory::Helicopter;
}

void StandStill(vehicles::DriverBrain& driver) {
  constexpr float kStanding = 1;  // km/h; below it the brake would drive it backwards
  const vehicles::IVehicle* car = driver.GetVehicle();
  driver.Input.SetAcceleration(0);
  driver.Input.SetBraking(car && car->GetSpeed() > kStanding);
}

// The shortest way grazes every wall and lamp post, and a car that cuts its corners would run into them. Each corner
// moves outwards, at most to the middle of the room that there is.
std::vector<Vec3> WithWideCorners(const std::vector<Vec3>& path) {
  constexpr float kMostRoom = 5;  // m
  const engine::Navigation& ways = engine::TheNavigation();
  const int agent = ways.FindAgentType("Vehicle");
  std::vector<Vec3> wide = path;
  for (size_t i = 1; i + 1 < path.size(); ++i) {
    const Vec3 in = (path[i] - path[i - 1]).Flat().Normalized(),
               out = (path[i + 1] - path[i]).Flat().Normalized();
    const Vec3 outwards = (in - out).Normalized(), from = path[i] + outwards * 0.1f;
    engine::NavHit edge;
    const bool isNarrow = ways.Raycast(from, from + outwards * kMostRoom, agent, engine::kAllAreas, &edge);
    wide[i] += outwards * ((isNarrow ? std::min(edge.distance, kMostRoom) : kMostRoom) / 2);
  }
  return wide;
}

// With rounded corners: at this speed a car would swing out of a sharp one into those who wait there. And with many
// points, for whoever has swerved soon gets back.
std::vector<Vec3> AlongTheMiddle(const std::vector<Vec3>& road) {
  constexpr float kStep = 12;  // m
  std::vector<Vec3> points;
  for (Vec3 corner : npc::PathHandler::ProcessRoadPath(road, {})) {
    const Vec3 from = points.empty() ? corner : points.back();
    const int pieces = std::max(int(std::ceil(Vec3::Distance(from, corner) / kStep)), 1);
    for (int i = 1; i <= pieces; ++i) points.push_back(Vec3::Lerp(from, corner, float(i) / float(pieces)));
  }
  return points;
}

}  // namespace

PoliceRiderController::PoliceRiderController(const WantedSettings& settings, WantedRuntimeState& state,
                                             PoliceUnitRegistry& units, const ArrestGuards& guards,
                                             const PoliceWorld& world)
    : _settings(settings),
      _runtimeState(state),
      _unitRegistry(units),
      _guards(guards),
      _world(world),
      _lastPlayerPosition(world.PlayerPosition()) {
  units.RiderReachedDestination.Add(this, &PoliceRiderController::OnRiderReachedDestination);
}

void PoliceRiderController::Dispose() {
  _unitRegistry.RiderReachedDestination.Remove(this, &PoliceRiderController::OnRiderReachedDestination);
}

void PoliceRiderController::UpdateBrains(float delta) {
  for (const Rider& rider : _unitRegistry.AllRiders()) {
    if (rider->IsDead()) continue;
    const bool hasSunk =
        !rider->IsBoat() && WaterLevel::IsKnown() && rider->GetPosition().y < WaterLevel::Height();
    if (hasSunk) {
      rider->Brain().ExitVehicle();
    } else if (_guards.KeepsWaiting(*rider)) {
      StandStill(rider->Brain());
    } else {
      rider->Brain().UpdateFrame(delta);
    }
  }
}

// --- joining and leaving ---

void PoliceRiderController::SetStartingSettings(const Rider& rider) {
  if (!_runtimeState.IsWanted) return SetNeutralSettings(rider);
  rider->Brain().ChangeDriverSettings(ChasingSettingsFor(*rider->GetTemplate(), _settings));
  rider->Brain().ActivateSiren();
  rider->SetTargetMode(PoliceTargetMode::Starting);
  _world.coroutines.StartCoroutine(ShowOnMap(this, rider));
}

void PoliceRiderController::SetNeutralSettings(const Rider& rider) {
  rider->Brain().ChangeDriverSettings(_settings.wanderDriverSettings);
  rider->Brain().DeactivateSiren();
  rider->SetTargetMode(PoliceTargetMode::Neutral);
  rider->HideOnMap();
  AssignWanderPath(rider);
}

engine::Routine PoliceRiderController::ShowOnMap(engine::Ref<PoliceRiderController> self, Rider rider) {
  co_yield engine::Wait::Frame();
  if (self && self->_runtimeState.IsWanted && rider->IsActive()) rider->ShowOnMap();
}

// --- chasing ---

// A search that finds no way takes milliseconds, and then all of them find none. So one rider has his turn in a frame.
void PoliceRiderController::UpdateChasingPaths(float delta) {
  const auto& riders = _unitRegistry.Riders();
  if (_vehicleRepathTimer.IsDue(_settings.vehicleRepathRate, delta)) {
    _repathTarget = PredictTarget();
    if (_awaitingPath.empty()) _awaitingPath.assign(riders.rbegin(), riders.rend());
  }
  if (_awaitingPath.empty()) return;
  const Rider rider = _awaitingPath.back().lock();
  _awaitingPath.pop_back();
  const bool hasWalkedLong = _world.player.GetWalkingDuration() > _settings.vehicleLeftPlayerWalkDuration;
  if (std::ranges::find(riders, rider) != riders.end())
    UpdateChasingPath(rider, _repathTarget, hasWalkedLong);
}

// They try to cut off a player whom they see.
Vec3 PoliceRiderController::PredictTarget() {
  const Vec3 position = _world.PlayerPosition();
  const Vec3 moved = position - std::exchange(_lastPlayerPosition, position);
  if (!_runtimeState.IsPlayerInSearchRadius) return _runtimeState.LastKnownPlayerPosition;
  const float ahead =
      TheRandom().Range(_settings.vehicleMinPredictionTime, _settings.vehicleMaxPredictionTime);
  return position +
         moved * (ahead / std::max(_settings.vehicleRepathRate, engine::TheClock().DeltaTime() + 1e-6f));
}

bool PoliceRiderController::KeepsItsRoute(const PoliceRider& rider, Vec3 target) const {
  switch (rider.TargetMode()) {
    case PoliceTargetMode::Searching:
    case PoliceTargetMode::Wander:
      return !_runtimeState.IsPlayerInSearchRadius &&
             (_runtimeState.IsManhunt() || !_runtimeState.IsDisengaging());
    case PoliceTargetMode::Starting:
      return rider.CarUnit()->Lifetime() < _settings.vehicleLifeTimeBeforeChasing &&
             rider.Brain().IsMoving() &&
             Vec3::Distance(rider.GetPosition(), target) > _settings.vehicleMinDistanceBeforeChasing;
    default:
      return false;
  }
}

void PoliceRiderController::UpdateChasingPath(const Rider& chaser, Vec3 target, bool hasWalkedLong) {
  PoliceRider& rider = *chaser;
  if (rider.IsDead() || KeepsItsRoute(rider, target)) return;
  if (hasWalkedLong && TryLetCrewOut(rider, target)) return;

  const bool isSeen = _runtimeState.IsPlayerInSearchRadius;
  rider.SetTargetMode(isSeen ? PoliceTargetMode::Chasing : PoliceTargetMode::LastPlayerPosition);
  if (TrySurround(chaser, isSeen)) return;
  if (isSeen && TheRandom().Value() <= _settings.vehicleTargetPositionDeviationChance) {
    const engine::Vec2 aside = TheRandom().InsideCircle() * _settings.vehicleTargetPositionDeviation;
    target += {aside.x, 0, aside.y};
  }
  if (rider.IsBoat()) return SailTo(rider, target);
  if (IsHelicopter(rider)) target += OwnSideInTheAir(chaser);
  if (!TryKeepToStreets(chaser, target)) DriveStraightTo(rider, target);
}

// A car that has stopped is not rammed: they come from all sides, and leave it room.
bool PoliceRiderController::TrySurround(const Rider& chaser, bool isSeen) const {
  constexpr float kNear = 30, kBeside = 11;  // m
  PoliceRider& rider = *chaser;
  if (rider.GetTemplate()->unitCategory == core::UnitCategory::Tank || rider.IsBoat() || IsHelicopter(rider))
    return false;
  const bool isOnFoot = isSeen && !_world.player.IsDriver();
  // Beside a man on foot it stays where it has stopped: a new place every moment would have it creep to and fro.
  if (isOnFoot && !rider.Brain().IsMoving() &&
      Vec3::Distance(rider.GetPosition(), _world.PlayerPosition()) < kBeside)
    return true;
  const engine::Node* quarry = isSeen ? StandingVehicleOf(_world.player) : nullptr;
  std::optional<Path> way;
  if (quarry && Vec3::Distance(quarry->Position(), rider.GetPosition()) < kNear) {
    std::vector<Vec3> colleagues;
    for (const Rider& other : _unitRegistry.Riders()) {
      if (other != chaser && other->CarUnit()) colleagues.push_back(other->GetPosition());
    }
    way = FindWayAround(*quarry, rider.GetPosition(), !rider.Brain().IsMoving(), colleagues);
  }
  rider.Brain().ChangeDriverSettings(way ? _settings.surroundDriverSettings : _settings.driverSettings);
  if (way) rider.Brain().SetWaypoints(std::move(*way), false, true);
  return way.has_value();
}

// Two helicopters that fly to the same place touch: one comes to his left and the other to his right, and higher.
Vec3 PoliceRiderController::OwnSideInTheAir(const Rider& helicopter) const {
  constexpr float kAside = 20, kHigher = 8;  // m
  const auto& riders = _unitRegistry.Riders();
  const auto before = std::count_if(riders.begin(), std::ranges::find(riders, helicopter),
                                    [](const Rider& other) { return IsHelicopter(*other); });
  return {before % 2 ? kAside : -kAside, float(before) * kHigher, 0};
}

// The shortest way leads through gardens and alleys, where a car at this speed only crashes. It stays on the middle
// of the streets for as long as they bring it nearer.
bool PoliceRiderController::TryKeepToStreets(const Rider& rider, Vec3 target) {
  constexpr float kOnAStreet = 15, kLastStretch = 25;  // m
  if (IsHelicopter(*rider)) return false;
  const Vec3 position = rider->GetPosition();
  const auto from = _world.paths.GetNearestRoadNode(position), to = _world.paths.GetNearestRoadNode(target);
  if (!from || !to || Vec3::Distance(*from, position) > kOnAStreet) return false;
  if (std::min(Vec3::Distance(position, *to), Vec3::Distance(position, target)) < kLastStretch) return false;

  auto onPath = [rider, mode = rider->TargetMode()](Path road) {
    if (!rider->IsActive() || rider->TargetMode() != mode || road.size() < 2) return;
    road = AlongTheMiddle(road);
    road.erase(road.begin());  // it is there already, or past it
    rider->Brain().SetWaypoints(std::move(road), false, false);
  };
  _world.paths.CreateRoadPath(*from, *to, onPath, true);
  return true;
}

bool PoliceRiderController::TryLetCrewOut(PoliceRider& rider, Vec3 target) const {
  const bool getsOut =
      rider.CanLeft() && rider.CarUnit()->Lifetime() > _settings.vehicleLeftLifeTime &&
      Vec3::Distance(rider.GetPosition(), target) <= _settings.vehicleLeftMaxPlayerDistance &&
      TheRandom().Chance(_settings.vehicleLeftChance);
  if (getsOut) rider.Brain().ExitVehicle();
  return getsOut;
}

// Over whatever a car can drive on. Without a way it keeps its old one.
void PoliceRiderController::DriveStraightTo(PoliceRider& rider, Vec3 target) const {
  const Vec3 position = rider.GetPosition();
  // No way over the ground begins so high up, and it needs none.
  if (IsHelicopter(rider)) return rider.Brain().SetWaypoints({target}, false, false);
  Path path = _world.paths.CreateNavMeshVehiclePath(position, target);
  if (path.empty() &&
      !_world.paths.IsReachableByVehicle(position, target, path, _settings.vehicleMaxSamplePathError)) {
    return;
  }
  rider.Brain().SetWaypoints(WithWideCorners(path), false, false);
}

}  // namespace wanted
