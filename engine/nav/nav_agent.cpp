#include "engine/nav/nav_agent.h"

#include <recastnavigation/DetourPathCorridor.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_crowd.h"
#include "engine/nav/nav_mesh.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

constexpr int kLongestCorridor = 256;  // polygons; a longer way is searched piece by piece
constexpr int kMostCorners = 64;
constexpr float kGoalSnap = 12;      // m: a goal in the air or in a house means the ground nearby
constexpr float kSearchReach = 200;  // m: how far along its way an agent needs the mesh
constexpr float kArrived = 0.05f;    // m
constexpr float kSmallMove = 2;      // m: so far a goal or the node may move and keep the path
constexpr float kPushSpeed = 2.5f;   // m/s at which it gets out of what it stands in
constexpr float kStepSpeed = 2;      // m/s at which the feet follow a kerb
constexpr float kMeshError = 0.6f;   // m that the mesh may lie off the true ground
constexpr float kShortcutEvery = 0.5f, kShortcutReach = 25;  // s, m

Vec3 ToVec(const float* v) { return {v[0], v[1], v[2]}; }

}  // namespace

// All in the space of the mesh, which is the world's but for a mesh of one's own.
struct NavAgent::Walk {
  Walk() { corridor.init(kLongestCorridor); }
  Vec3 Position() const { return ToVec(corridor.getPos()); }
  Vec3 ToMesh(Vec3 point) const { return pose.rotation.Inverse() * (point - pose.position); }
  Vec3 ToWorld(Vec3 point) const { return pose.position + pose.rotation * point; }
  void DropPath() {
    Vec3 at = Position();
    corridor.reset(corridor.getFirstPoly(), &at.x);
    state = PathState::None, isPending = goesOn = false;
    desired = {};
  }
  // The next corners, without the agent's own place; `ends` tells whether the last one is the path's end.
  int Corners(const Navigation::Mesh& mesh, Vec3* corners, int most, bool* ends = nullptr) {
    unsigned char flags[kMostCorners];
    dtPolyRef polygons[kMostCorners];
    int count = corridor.findCorners(&corners->x, flags, polygons, most, &mesh.shortQuery, &filter);
    if (ends) *ends = count == 0 || (flags[count - 1] & DT_STRAIGHTPATH_END);
    return count;
  }
  float LengthOver(const Vec3* corners, int count) const {
    float length = 0;
    for (int i = 0; i < count; ++i)
      length += (corners[i] - (i ? corners[i - 1] : Position())).Flat().Length();
    return length;
  }

  dtPathCorridor corridor;
  dtQueryFilter filter;
  std::shared_ptr<const Navigation> ownMesh;
  Pose pose;
  bool isOnMesh = false, isPending = false;
  bool goesOn = false;  // the corridor ends early only because the search gave up
  PathState state = PathState::None;
  Vec3 goal, corner, velocity, desired;
  float lift = 0;              // from the mesh to the true ground
  Vec3 groundAt{0, -1e9f, 0};  // where that was last found
  float sinceShortcut = 0;
  Vec3 written;  // where the node was put last, in the world
};

NavAgent::NavAgent() : _walk(std::make_unique<Walk>()) {}
NavAgent::~NavAgent() = default;

const Navigation& NavAgent::Ways() const { return _walk->ownMesh ? *_walk->ownMesh : TheNavigation(); }

// --- footing -----------------------------------------------------------------------------------------------------

void NavAgent::OnEnabled() {
  TheNavigation().Crowd().Add(*this);
  _walk->written = GetNode().Position();
  if (Place(_walk->ToMesh(_walk->written))) _walk->goal = _walk->Position();
}

void NavAgent::OnDisabled() {
  TheNavigation().Crowd().Remove(*this);
  _walk->DropPath();
  _walk->isOnMesh = false;
  _walk->velocity = {};
}

// Stands on the polygon nearest to where a node at this place has its feet.
bool NavAgent::Place(Vec3 at) {
  Walk& walk = *_walk;
  at.y -= baseOffset * GetNode().Scale().y;
  Ways().Need(Bounds::FromCenter(at, Vec3::One() * (2 * kNavSnap)));
  const Navigation::Mesh* mesh = Ways().MeshOf(agentType);
  walk.filter = NavFilter(Ways().Settings(), agentType, areaMask);
  Vec3 on;
  dtPolyRef polygon = mesh ? PolygonAt(mesh->query, at, kNavSnap, walk.filter, &on) : 0;
  if (!polygon) return false;
  walk.corridor.reset(polygon, &on.x);
  walk.isOnMesh = true;
  return true;
}

// Follows a node that somebody else has moved, and a mesh that has changed. False without a mesh to stand on.
bool NavAgent::KeepFooting() {
  Walk& walk = *_walk;
  walk.filter = NavFilter(Ways().Settings(), agentType, areaMask);
  const Navigation::Mesh* mesh = Ways().MeshOf(agentType);
  Vec3 node = GetNode().Position();
  float moved = updatesPosition ? Vec3::Distance(node, walk.written) : 0;
  bool stands =
      walk.isOnMesh && mesh && mesh->query.isValidPolyRef(walk.corridor.getFirstPoly(), &walk.filter);
  if (stands && moved <= kSmallMove) {
    Vec3 to = walk.ToMesh(node);
    if (moved > 1e-3f)
      walk.corridor.movePosition(&to.x, &mesh->shortQuery, &walk.filter), walk.written = node;
    constexpr int lookAhead = 10;  // polygons
    if (HasPath() && !walk.corridor.isValid(lookAhead, &mesh->shortQuery, &walk.filter)) RequestSearch();
    return true;
  }
  bool wasGoing = HasPath() || walk.isPending;
  walk.isOnMesh = Place(walk.ToMesh(updatesPosition ? node : NextPosition()));
  walk.written = node;
  if (!walk.isOnMesh) {
    walk.DropPath();
    walk.velocity = {};
  } else if (wasGoing) {
    RequestSearch();
  } else {
    walk.goal = walk.Position();
  }
  return walk.isOnMesh;
}

bool NavAgent::Warp(Vec3 position) {
  Walk& walk = *_walk;
  if (!Place(walk.ToMesh(position))) return false;
  walk.DropPath();
  walk.goal = walk.Position(), walk.velocity = {};
  FindGround(1e9f);
  walk.written = NextPosition();
  GetNode().SetPosition(walk.written);
  walk.isOnMesh = IsActive();
  return true;
}

void NavAgent::Move(Vec3 offset) {
  if (!IsActive() || !KeepFooting()) return;
  Vec3 to = _walk->Position() + _walk->pose.rotation.Inverse() * offset;
  _walk->corridor.movePosition(&to.x, &Ways().MeshOf(agentType)->shortQuery, &_walk->filter);
  MoveNode();
}

void NavAgent::SetVelocity(Vec3 velocity) {
  _walk->velocity = (_walk->pose.rotation.Inverse() * velocity).Flat();
}

void NavAgent::UseMesh(std::shared_ptr<const Navigation> mesh, const Pose& pose) {
  Walk& walk = *_walk;
  bool isSame = mesh == walk.ownMesh;
  walk.ownMesh = std::move(mesh);
  walk.pose = walk.ownMesh ? pose : Pose();
  if (isSame) return MoveNode();
  walk.DropPath();
  walk.lift = 0;
  walk.isOnMesh = IsActive() && Place(walk.ToMesh(GetNode().Position()));
  walk.goal = walk.Position();
}

// --- paths -------------------------------------------------------------------------------------------------------

bool NavAgent::SetDestination(Vec3 goal) {
  if (!IsActive() || !goal.IsFinite() || !KeepFooting()) return false;
  Walk& walk = *_walk;
  goal = walk.ToMesh(goal);
  NavHit near;
  if (!Ways().FindNearest(goal, kNavSnap, agentType, areaMask, &near) &&
      !Ways().FindNearest(goal, kGoalSnap, agentType, areaMask, &near)) {
    return false;
  }
  float moved = Vec3::Distance(near.position, walk.goal);
  if (HasPath() && !walk.isPending && moved < kArrived) return true;
  walk.goal = near.position;
  // Who chases somebody asks every frame: the end of the corridor follows without a search.
  if (walk.state == PathState::Complete && !walk.isPending && moved < kSmallMove) {
    walk.corridor.moveTargetPosition(&walk.goal.x, &Ways().MeshOf(agentType)->shortQuery, &walk.filter);
    Vec3 off = ToVec(walk.corridor.getTarget()) - walk.goal;
    if (off.Flat().Length() < kArrived && std::fabs(off.y) < kMeshError) return true;
  }
  RequestSearch();
  return true;
}

void NavAgent::RequestSearch() {
  _walk->isPending = true;
  TheNavigation().Crowd().RequestSearch(*this);
}

void NavAgent::Search() {
  if (!KeepFooting()) return;
  Walk& walk = *_walk;
  Vec3 from = walk.Position(), end;
  Ways().NeedWay(from, Vec3::MoveTowards(from, walk.goal, kSearchReach));
  const Navigation::Mesh& mesh = *Ways().MeshOf(agentType);
  dtPolyRef last = PolygonAt(mesh.query, walk.goal, kNavSnap, walk.filter, &end);
  int length = 0;
  dtStatus status = mesh.shortQuery.findPath(walk.corridor.getFirstPoly(), last, &from.x, &end.x,
                                             &walk.filter, mesh.path.data(), &length, kLongestCorridor - 1);
  if (dtStatusFailed(status) || length == 0) return walk.DropPath();
  bool isComplete = mesh.path[size_t(length - 1)] == last;
  if (!isComplete)
    mesh.query.closestPointOnPoly(mesh.path[size_t(length - 1)], &walk.goal.x, &end.x, nullptr);
  walk.corridor.setCorridor(&end.x, mesh.path.data(), length);
  walk.state = isComplete ? PathState::Complete : PathState::Partial;
  walk.isPending = false;
  walk.goesOn = !isComplete && Vec3::Distance(from, end) > kSearchReach / 4;
}

bool NavAgent::CalculatePath(Vec3 goal, NavPath& path) const {
  const Walk& walk = *_walk;
  path = {};
  if (!walk.isOnMesh) return false;
  path.state = Ways().FindPath(walk.Position(), walk.ToMesh(goal), agentType, areaMask, path.corners);
  for (Vec3& corner : path.corners) corner = walk.ToWorld(corner);
  return path.state != PathState::None;
}

NavPath NavAgent::GetPath() const {
  const Navigation::Mesh* mesh = Ways().MeshOf(agentType);
  if (!HasPath() || !mesh) return {};
  Vec3 corners[kMostCorners];
  int count = _walk->Corners(*mesh, corners, kMostCorners);
  NavPath path{_walk->state, {_walk->ToWorld(_walk->Position())}};
  for (int i = 0; i < count; ++i) path.corners.push_back(_walk->ToWorld(corners[i]));
  return path;
}

bool NavAgent::SetPath(const NavPath& path) {
  if (path.corners.empty() || !SetDestination(path.corners.back())) return false;
  if (_walk->isPending) Search();
  return HasPath();
}

void NavAgent::ResetPath() {
  _walk->DropPath();
  _walk->goal = _walk->Position();
}

bool NavAgent::CanWalkStraightTo(Vec3 point) const {
  return !Ways().Raycast(_walk->Position(), _walk->ToMesh(point), agentType, areaMask);
}

// --- walking -----------------------------------------------------------------------------------------------------

void NavAgent::OnUpdate() {
  TheNavigation().Crowd().BeginFrame(TheClock().FrameCount());
  float seconds = TheClock().DeltaTime();
  if (seconds <= 0 || !KeepFooting()) return;
  Advance(seconds);
  FindGround(kStepSpeed * seconds);
  MoveNode();
  Vec3 heading = Velocity().Flat();
  if (updatesRotation && heading.SqrLength() > 0.01f) {
    GetNode().SetRotation(
        Quat::RotateTowards(GetNode().Rotation(), Quat::LookRotation(heading), angularSpeed * seconds));
  }
}

// Towards the next corner, as fast as the rest of the way allows.
Vec3 NavAgent::WantedVelocity(float seconds) {
  Walk& walk = *_walk;
  if (!HasPath()) return {};
  const Navigation::Mesh& mesh = *Ways().MeshOf(agentType);
  Vec3 corners[4];
  bool ends = false;
  int count = walk.Corners(mesh, corners, 4, &ends);
  float left = walk.LengthOver(corners, count);
  if (ends && walk.goesOn && left < kSearchReach / 10) RequestSearch();
  if (ends && left < std::max(kArrived, walk.velocity.Length() * seconds)) {
    if (walk.isPending) return {};
    if (autoBraking) walk.velocity = {};
    walk.DropPath();
    return {};
  }
  walk.corner = corners[0];
  if ((walk.sinceShortcut += seconds) > kShortcutEvery) {
    walk.sinceShortcut = 0;
    walk.corridor.optimizePathVisibility(&corners[std::min(1, count - 1)].x, kShortcutReach, &mesh.shortQuery,
                                         &walk.filter);
  }
  if (_isStopped || (ends && left <= stoppingDistance)) return {};
  Vec3 way = (corners[0] - walk.Position()).Flat().Normalized();
  // It brakes more gently than it could, and aims a little inside the stopping distance, so that it does get there.
  bool brakes = ends && (autoBraking || Vec3::Dot(way, walk.velocity.Normalized()) < 0.7f);
  float most = brakes ? std::sqrt(acceleration * (left - stoppingDistance + kArrived)) : speed;
  return way * std::min(speed, most);
}

void NavAgent::Advance(float seconds) {
  Walk& walk = *_walk;
  const NavCrowd& crowd = TheNavigation().Crowd();
  walk.desired = WantedVelocity(seconds);
  Vec3 push;
  if (!walk.ownMesh) {
    walk.desired = crowd.Steer(*this, walk.desired, walk.corner);
    push = Vec3::ClampLength(crowd.Overlap(*this), std::max(kPushSpeed, speed * 1.2f) * seconds);
  }
  walk.velocity = Vec3::MoveTowards(walk.velocity, walk.desired, acceleration * seconds);
  Vec3 step = walk.velocity * seconds + push;
  if (step == Vec3()) return;
  Vec3 to = walk.Position() + step;
  walk.corridor.movePosition(&to.x, &Ways().MeshOf(agentType)->shortQuery, &walk.filter);
}

// The mesh knows the ground's height only roughly; feet must not float.
void NavAgent::FindGround(float mostChange) {
  Walk& walk = *_walk;
  if (!Ways().groundLayers || (walk.groundAt == walk.Position() && mostChange < kMeshError)) return;
  Hit hit;
  Vec3 at = walk.Position();
  bool found = ThePhysics().Raycast(at + Vec3::Up() * kMeshError, -Vec3::Up(), 2 * kMeshError,
                                    LayerMask(Ways().groundLayers), &hit);
  float lift = found ? hit.point.y - at.y : 0;
  walk.lift = MoveTowards(walk.lift, lift, mostChange);
  if (found && walk.lift == lift) walk.groundAt = at;
}

void NavAgent::MoveNode() {
  if (!updatesPosition || !_walk->isOnMesh) return;
  _walk->written = NextPosition();
  if (GetNode().Position() != _walk->written) GetNode().SetPosition(_walk->written);
}

// --- how it stands -----------------------------------------------------------------------------------------------

bool NavAgent::IsOnMesh() const { return _walk->isOnMesh; }
bool NavAgent::HasPath() const { return _walk->state != PathState::None; }
bool NavAgent::IsPathPending() const { return _walk->isPending; }
Vec3 NavAgent::Destination() const { return _walk->ToWorld(_walk->goal); }
Vec3 NavAgent::SteeringTarget() const { return HasPath() ? _walk->ToWorld(_walk->corner) : NextPosition(); }
Vec3 NavAgent::Velocity() const { return _walk->pose.rotation * _walk->velocity; }
Vec3 NavAgent::DesiredVelocity() const { return _walk->pose.rotation * _walk->desired; }

Vec3 NavAgent::NextPosition() const {
  if (!_walk->isOnMesh) return GetNode().Position();
  return _walk->ToWorld(_walk->Position() + Vec3::Up() * (_walk->lift + baseOffset * GetNode().Scale().y));
}

float NavAgent::RemainingDistance() const {
  Walk& walk = *_walk;
  if (walk.isPending) return Vec3::Distance(walk.Position(), walk.goal);
  const Navigation::Mesh* mesh = Ways().MeshOf(agentType);
  if (!HasPath() || !mesh) return 0;
  Vec3 corners[kMostCorners];
  int count = walk.Corners(*mesh, corners, kMostCorners);
  float length = walk.LengthOver(corners, count);
  return walk.goesOn && count > 0 ? length + Vec3::Distance(corners[count - 1], walk.goal) : length;
}

}  // namespace engine
