// Where police vehicles go when they have nobody to chase.

#include "engine/base/rng.h"
#include "game/vehicles/features/ai/driver_brain.h"
#include "game/vehicles/physics/boats/boat_navigation.h"
#include "game/wanted/police/police_rider_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Ref;
using engine::TheRandom;
using engine::Vec3;
using npc::PoliceRider;
using vehicles::BoatNavigation;

namespace {

constexpr int kPoliceSearchPathAttempts = 4;
// A share of the sector's width, to either side. With four riders a sector is 90 degrees and the
// deviation at most 31.5, so neighbours stay at least 27 degrees apart.
constexpr float kPoliceSearchSectorDeviationPercent = 0.35f;

}  // namespace

// Decides by the mode the rider arrived in. Chasing riders, and starting ones during a chase or
// manhunt, get their next way from UpdateChasingPath instead.
void PoliceRiderController::OnRiderReachedDestination(const Rider& rider) {
  const PoliceTargetMode mode = rider->TargetMode();
  if (mode == PoliceTargetMode::Chasing) return;
  if (mode == PoliceTargetMode::Starting && (_runtimeState.IsManhunt() || _runtimeState.IsChasing())) return;

  const bool isAtLastKnownPosition =
      !_runtimeState.IsManhunt() &&
      (mode == PoliceTargetMode::Starting || mode == PoliceTargetMode::LastPlayerPosition);
  // Done before the checks below, because they read the phase that this may change.
  if (isAtLastKnownPosition && _runtimeState.IsDisengaging()) _runtimeState.StartSearchAtLastKnownPosition();

  if (!_runtimeState.IsWanted) return Wander(rider);
  if (_runtimeState.IsChasing() || !_unitRegistry.ContainsRider(rider)) return;
  // Outside a manhunt a rider searches once, on arriving at the last known position; after that
  // route it patrols. In a manhunt it searches again after each arrival.
  if (!_runtimeState.IsManhunt() && !isAtLastKnownPosition) return Wander(rider);
  // Set before Search, which may itself fall back to Wander. The change of mode also makes a
  // street route still awaited from TryKeepToStreets drop itself.
  rider->SetTargetMode(_runtimeState.IsManhunt() ? PoliceTargetMode::Wander : PoliceTargetMode::Searching);
  Search(rider);
}

// --- searching ---

void PoliceRiderController::Search(const Rider& rider) {
  const Vec3 lastSeen = _runtimeState.LastKnownPlayerPosition;
  if (rider->IsBoat()) return SailAround(*rider, lastSeen);
  // Another point is drawn only when no road is near the last one. The first node found settles
  // it, and an unusable path is left to OnSearchPath.
  for (int i = 0; i < kPoliceSearchPathAttempts; ++i) {
    const std::optional<Vec3> node = _world.paths.GetNearestRoadNode(DrawSearchPoint(rider));
    if (!node) continue;
    auto onPath = [self = Ref(this), rider, lastSeen](const Path& road) {
      if (self) self->OnSearchPath(rider, lastSeen, road);
    };
    return _world.paths.CreateRoadPath(rider->GetPosition(), *node, onPath, true);
  }
  Wander(rider);
}

Vec3 PoliceRiderController::DrawSearchPoint(const Rider& rider) const {
  const Vec3 lastSeen = _runtimeState.LastKnownPlayerPosition;
  // Outside a manhunt the guess starts from the rider's own position and heading, not from a
  // sector.
  if (!_runtimeState.IsManhunt()) {
    return GuessWhereHeWent(rider->GetPosition(), rider->CarUnit()->Rotation().Forward(), lastSeen);
  }
  // Each has its own sector of the circle round the place.
  const float sector = 2 * engine::kPi / float(_unitRegistry.Riders().size());
  const float deviation =
      TheRandom().Range(-kPoliceSearchSectorDeviationPercent, kPoliceSearchSectorDeviationPercent);
  const float angle = (float(_unitRegistry.GetRiderIndex(rider)) + deviation) * sector;
  // The rule's distance is kept within the wander limits. With a radius of 200 the point lies 100
  // to 200 from the place.
  const float radius = engine::Clamp(_runtimeState.CurrentRule.vanishDistance,
                                     _settings.vehicleMinWanderDistance, _settings.vehicleMaxWanderDistance);
  return lastSeen + Vec3(std::cos(angle), 0, std::sin(angle)) * TheRandom().Range(radius / 2, radius);
}

void PoliceRiderController::OnSearchPath(const Rider& rider, Vec3 searchedAround, const Path& road) {
  // The path may arrive late; by then it must not overwrite the waypoints of a chase.
  if (!_runtimeState.IsWanted || _runtimeState.IsChasing() || !rider->IsActive()) return;
  // The place is the one from when the path was ordered. If it has moved since, the route is
  // useless, and the new mode is one that KeepsItsRoute does not hold on to.
  if (!IsSamePlace(searchedAround, _runtimeState.LastKnownPlayerPosition)) {
    rider->SetTargetMode(PoliceTargetMode::LastPlayerPosition);  // the next repath sends it there
  } else if (!TryFollowRoad(*rider, road)) {
    Wander(rider);
  }
}

// --- patrolling ---

void PoliceRiderController::Wander(const Rider& rider) {
  rider->SetTargetMode(PoliceTargetMode::Wander);
  AssignWanderPath(rider);
}

// Leaves the mode alone, so that SetNeutralSettings can use it for riders that stay Neutral.
void PoliceRiderController::AssignWanderPath(const Rider& rider) {
  const Vec3 position = rider->GetPosition();
  if (rider->IsBoat()) return SailAround(*rider, position);
  const std::optional<Vec3> road = _world.paths.GetNearestRoadNode(position);
  if (!road) return;
  // Measured without height. A rider too far from a road first heads for it, and gets a patrol
  // route on a later arrival.
  if ((*road - position).Flat().Length() > _settings.vehicleWanderRoadDistance)
    return DriveStraightTo(*rider, *road);

  // Straight on where there is a road, and back only where there is no other.
  const Vec3 forward = rider->CarUnit()->Rotation().Forward();
  // Guards against a node that lies almost where the rider is. With a minimum of 100 and a share
  // of 0.5, nodes nearer than 50 are passed over.
  const float nearest = _settings.vehicleMinWanderDistance * _settings.vehicleMinWanderErrorPercent;
  // The first turn with a node far enough away wins. If none has one, the rider keeps its present
  // waypoints.
  for (float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f}) {
    const float distance =
        TheRandom().Range(_settings.vehicleMinWanderDistance, _settings.vehicleMaxWanderDistance);
    const auto node =
        _world.paths.GetNearestRoadNode(position + engine::Quat::Yaw(turn) * forward * distance);
    if (!node || Vec3::Distance(*node, position) < nearest) continue;
    auto onPath = [self = Ref(this), rider](const Path& path) {
      if (self && rider->IsActive()) self->TryFollowRoad(*rider, path);
    };
    return _world.paths.CreateRoadPath(position, *node, onPath, true);
  }
}

// On false the waypoints are untouched, so the caller can choose something else, as OnSearchPath
// does.
bool PoliceRiderController::TryFollowRoad(PoliceRider& rider, const Path& road) const {
  Path lane = npc::PathHandler::ProcessRoadPath(road, LaneOf(_settings));
  if (lane.empty()) return false;
  rider.Brain().SetWaypoints(std::move(lane), false, false);
  return true;
}

// --- on the water ---

// As near to the target as open water gets. Without a way it keeps its old one.
void PoliceRiderController::SailTo(PoliceRider& boat, Vec3 target) const {
  Vec3 water;
  if (!BoatNavigation::TryFindNearbyOpenWater(target, _settings.boats.playerWaterDistance, water)) return;
  Path path = BoatNavigation::CreatePath(boat.GetPosition(), water, _settings.boats.sampleDistance);
  // A single point leads nowhere, so it counts as no way.
  if (path.size() > 1) boat.Brain().SetWaypoints(std::move(path), false, false);
}

// Serves both uses: round the last known position on a search, round the boat itself on patrol. If
// no point is found, the boat keeps its course.
void PoliceRiderController::SailAround(PoliceRider& boat, Vec3 center) const {
  Vec3 point;
  if (BoatNavigation::TryGetRandomPoint(center, _settings.vehicleMinWanderDistance,
                                        _settings.vehicleMaxWanderDistance, _settings.boats.sampleDistance,
                                        point)) {
    SailTo(boat, point);
  }
}

}  // namespace wanted
