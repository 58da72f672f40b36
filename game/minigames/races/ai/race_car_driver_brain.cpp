/*
 * Drives a car through the gates of a race along a path that is planned anew every RepathInterval
 * and after each passed gate. The path runs from the car, by way of the last gate's exit while
 * that is still ahead, to the target gate, out of it and on through the next. What lies beyond the
 * target gate is cached in _gatePath, which has to be emptied whenever the target changes.
 * GetDesiredSpeed then caps the speed by the corners of that same path.
 */
#include "game/minigames/races/ai/race_car_driver_brain.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/npc/traffic/path_handler.h"
#include "game/vehicles/features/driving/driver_settings.h"

namespace minigames {

using engine::Vec3;

namespace {

constexpr float kRevving = 0.75f;

// A planned path may end short of its goal. It counts as reaching the point only if its last
// waypoint lies within GatePathTolerance of it; an empty path never does.
bool Reaches(const std::vector<Vec3>& path, Vec3 point) {
  return !path.empty() && Vec3::Distance(path.back(), point) <= RaceCarDriverBrain::GatePathTolerance;
}

// Leaves out the first point of the addition when the path already ends there, because a doubled
// waypoint would make a stretch with no usable direction.
void Append(std::vector<Vec3>& path, const std::vector<Vec3>& more) {
  if (!more.empty()) path.insert(path.end(), more.begin() + Reaches(path, more.front()), more.end());
}

}  // namespace

RaceCarDriverBrain::RaceCarDriverBrain(const vehicles::DriverSettings* settings,
                                       const npc::PathHandler& pathHandler, RaceProgress& progress,
                                       const RaceCarDrivingSettings& driving)
    : CarDriverBrain(settings), _pathHandler(pathHandler), _progress(progress), _driving(driving) {
  StopRace();
}

void RaceCarDriverBrain::PrepareRace() {
  StopRace();
  // Has to follow StopRace, which sets the throttle to zero. The brake it put on stays on.
  Input.SetAcceleration(kRevving);
}

void RaceCarDriverBrain::StartRace() {
  if (!HasVehicle() || _progress.IsFinished()) return;
  _isRacing = true;
  // Released before planning: if no path is found, UpdateGatePath ends in HoldPosition, which must
  // be able to put the brake on again.
  Input.SetBraking(false);
  _gatePath = {};
  UpdateGatePath();
}

void RaceCarDriverBrain::StopRace() {
  _passedTurn.reset();
  _isRacing = false;
  _gatePath = {};
  HoldPosition();
}

void RaceCarDriverBrain::HoldPosition() {
  _isMoving = false;
  Input.SetSteering(0);
  Input.SetAcceleration(0);
  Input.SetBraking(true);
}

bool RaceCarDriverBrain::TryPassGate(int lapIndex, int checkpointIndex, bool isFinish) {
  // TryPass comes last because it advances the progress; it must not run for a driver who is not
  // racing or has no vehicle.
  if (!_isRacing || !HasVehicle() || !_progress.TryPass(lapIndex, checkpointIndex, isFinish)) return false;
  if (_progress.IsFinished()) {
    StopRace();
    return true;
  }
  // A turn without an exit is not kept, since PlanPath reads the exit of _passedTurn without
  // asking whether there is one.
  _passedTurn = _targetTurn && _targetTurn->ExitPosition ? _targetTurn : std::nullopt;
  _gatePath = {};
  UpdateGatePath();
  return true;
}

void RaceCarDriverBrain::Update(float deltaTime) {
  // Outside a race the base update is skipped too, so the inputs set by HoldPosition or
  // PrepareRace stay as they are.
  if (!_isRacing) return;
  if ((_repathTimer -= deltaTime) <= 0) UpdateGatePath();
  CarDriverBrain::Update(deltaTime);
}

float RaceCarDriverBrain::GetDesiredSpeed(float maxSpeed, float desiredSpeed) {
  using Planner = RaceCarSpeedPlanner;
  const Path& points = Waypointer.Waypoints();
  const int index = Waypointer.Index();
  // Covers the bends between the waypoints that are left, starting with the one from the car's
  // present heading.
  float cap =
      Planner::GetRouteSpeed(points, index, CurrentPosition, VehicleTransform->Forward(), maxSpeed, _driving);
  // The turn at the gate is checked separately because the path may end there when no exit was
  // found, and then shows no bend. Once the gate's waypoint is behind, it no longer matters.
  if (_targetTurn && _targetTurn->PathIndex >= index) {
    const float distance = Planner::GetDistance(points, index, _targetTurn->PathIndex, CurrentPosition);
    cap = std::min(cap, Planner::GetAllowedSpeed(maxSpeed, _targetTurn->Angle, distance, _driving));
  }
  // He is in this corner already, so no braking distance is granted: its speed holds until
  // PlanPath drops the passed turn.
  if (_passedTurn) cap = std::min(cap, Planner::GetCornerSpeed(maxSpeed, _passedTurn->Angle, _driving));
  return std::min(desiredSpeed, cap);
}

// Swerving from a car that he would pass anyway, or does not gain on, only takes him to the kerb.
bool RaceCarDriverBrain::ShouldAvoidObstacle(engine::Collider& obstacle) {
  constexpr float kOwnHalfWidth = 1.4f;             // metres, with some room to spare
  constexpr float kTooClose = 7, kWarningTime = 2;  // metres between the middles; seconds
  const engine::Bounds box = obstacle.GetBounds();
  const Vec3 apart = box.Center() - CurrentPosition;
  // Speed in m/s at which the gap closes; negative when the other car pulls away.
  const float gain =
      Vec3::Dot(VehicleRigidbody->Velocity() - obstacle.AttachedBody()->Velocity(), apart.Normalized());
  // Closing at 10 m/s he reacts within 7 + 10 * 2 = 27 m; when he does not gain, within 7 m only.
  if (apart.Length() > kTooClose + std::max(gain, 0.0f) * kWarningTime) return false;
  const Vec3 right = VehicleTransform->Right(), half = box.Extents();
  // Half the width of the box as seen across his own direction. With right = (0.6, 0, 0.8) and
  // half extents of 1 and 2 m it is 0.6 + 1.6 = 2.2 m, so he swerves if the middles are less than
  // 3.6 m apart sideways.
  const float halfWidth = std::fabs(right.x) * half.x + std::fabs(right.z) * half.z;
  return std::fabs(Vec3::Dot(apart, right)) < halfWidth + kOwnHalfWidth;
}

void RaceCarDriverBrain::UpdateGatePath() {
  _repathTimer = RepathInterval;
  _path.clear();
  _targetTurn.reset();
  PlanPath();
  // Without any path he stands on the brake until the next attempt, one interval later.
  _path.empty() ? HoldPosition() : SetWaypoints(_path, false, false);
}

// Fills _path and _targetTurn. Where a part falls short of its goal it returns early: he drives
// what there is, and _targetTurn stays empty.
void RaceCarDriverBrain::PlanPath() {
  const Vec3 position = VehicleTransform->Position();
  const RaceTrackPose gate = _progress.Target();
  if (_passedTurn) {
    const Vec3 toExit = (*_passedTurn->ExitPosition - position).Flat();
    // The exit is done with when he is close to it or has overshot it. With the gate facing +z and
    // the exit 1 m behind him, the dot product is negative, and he does not turn back for it.
    if (toExit.Length() <= Settings->waypointSwitchDistance || Vec3::Dot(toExit, _passedTurn->Direction) <= 0)
      _passedTurn.reset();
  }
  if (_passedTurn) {
    const Vec3 exit = *_passedTurn->ExitPosition;
    _path = CreateVehiclePath(position, exit);
    if (!Reaches(_path, exit)) return;
    // Both ends stay put while this gate is the target, so this part is planned once; only the way
    // from the car to the exit is new each time.
    if (!_gatePath.PassedApproach) _gatePath.PassedApproach = CreateVehiclePath(exit, gate.Position);
    Append(_path, *_gatePath.PassedApproach);
  } else {
    _path = CreateVehiclePath(position, gate.Position);
  }
  if (!Reaches(_path, gate.Position)) return;

  if (_gatePath.Points.empty()) BuildGatePath(gate);
  // A copy of the cached turn. Its index and angle depend on today's way in, so they are set on
  // each plan, and before the points beyond the gate are appended, while the path still ends at
  // the gate.
  _targetTurn = _gatePath.Turn;
  _targetTurn->PathIndex = int(_path.size()) - 1;
  _targetTurn->Angle = Vec3::Angle(HeadingAtEnd(_path), _targetTurn->Direction);
  Append(_path, _gatePath.Points);
}

// Out of this gate, on to the next and out of that: enough to brake in time for either.
void RaceCarDriverBrain::BuildGatePath(const RaceTrackPose& gate) {
  Path& points = _gatePath.Points;
  // With this point in it the cache is not empty, even if no exit is found, so it is not built
  // again for the same gate.
  points.push_back(_path.back());
  _gatePath.Turn = AppendGateExit(points, gate);
  const auto next = _progress.TryGetNextTarget();
  if (!_gatePath.Turn.ExitPosition || !next) return;
  Append(points, CreateVehiclePath(*_gatePath.Turn.ExitPosition, next->Position));
  // The turn returned for the next gate is dropped; only its points are wanted, for GetRouteSpeed
  // to see that corner early.
  if (Reaches(points, next->Position)) AppendGateExit(points, *next);
}

RaceCarDriverBrain::GateTurn RaceCarDriverBrain::AppendGateExit(Path& path, const RaceTrackPose& gate) const {
  GateTurn turn;
  turn.Direction = gate.Rotation.Forward().Flat().Normalized();
  // Any nearer, and he would count as arrived while he is still in the gate.
  const float shortest = std::max(Settings->reachRadius + Settings->waypointSwitchDistance, 4.0f) + 2;
  const Vec3 from = path.back();
  // Halves the run until a path reaches the exit, but never goes below the shortest. From 30 m
  // with a shortest of 6 it tries 30, 15, 7.5 and 6, then returns a turn without an exit.
  for (float run = std::max(_driving.ExitDistance, shortest);; run = std::max(shortest, run / 2)) {
    const Vec3 exit = from + turn.Direction * run;
    if (Path way = CreateVehiclePath(from, exit); Reaches(way, exit)) {
      Append(path, way);
      turn.ExitPosition = way.back();
    }
    if (turn.ExitPosition || run <= shortest) return turn;
  }
}

// Direction of the last stretch, or the car's own when there are too few points to make one.
Vec3 RaceCarDriverBrain::HeadingAtEnd(const Path& path) const {
  return (path.size() < 2 ? VehicleTransform->Forward() : path.back() - path[path.size() - 2]).Flat();
}

RaceCarDriverBrain::Path RaceCarDriverBrain::CreateVehiclePath(Vec3 from, Vec3 to) const {
  Path path = _pathHandler.CreateNavMeshVehiclePath(from, to);
  // The second query runs only if the first found nothing. If it fails as well, whatever it left
  // in the path is thrown away, so callers get an empty path.
  if (path.empty() && !_pathHandler.IsReachableByVehicle(from, to, path, MaxSamplePathError)) path.clear();
  // The mesh's way down a wide street strays to the kerb and its lamp posts even where the straight one is free.
  engine::Navigation& mesh = engine::TheNavigation();
  if (path.size() > 2 &&
      !mesh.Raycast(path.front(), path.back(), mesh.FindAgentType("Vehicle"), engine::kAllAreas)) {
    // Both ends remain, so Reaches gives the same answer as before.
    path.erase(path.begin() + 1, path.end() - 1);
  }
  return path;
}

}  // namespace minigames
