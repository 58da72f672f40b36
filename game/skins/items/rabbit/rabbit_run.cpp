/*
 * Runs one rabbit from its appearance behind the player to its end. It first circles him into the
 * camera's view, goes on across the view for a short time once seen, then flees along the
 * pavements. Both phases plan polylines with PathTo, test them with KeepsClear and advance
 * _pathPosition with TryStep; PlaceOnGround then moves the visible node after it. A touch or a hit
 * ends the run with coins; a spent distance, a dead end, standing still or never being seen ends
 * it without. Either end clears _rabbit, which makes Update return false so that the owner drops
 * the run.
 */
#include "game/skins/items/rabbit/rabbit_run.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/ui.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/player_handler.h"
#include "game/skins/items/gacha/skin_coin_rewards.h"
#include "game/skins/items/rabbit/rabbit_settings.h"
#include "game/skins/items/rabbit/rabbit_view.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace skins {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kSnap = 8;  // m that a way's ends may lie beside the pavement
constexpr float kArcStep = 20, kArcSnap = 1.5f,
                kArcClearance = 0.6f;  // degrees, m, share of the circle's radius
constexpr std::array kArcWidening{1.0f, 1.4f, 1.8f};
constexpr int kLegsAhead = 4;  // more than it runs until the next plan; each costs a search
constexpr float kAvoidDistance = 2.5f, kSqueezeDistance = 0.8f;  // m beyond his reach
constexpr float kBlockedReplanDelay = 0.4f;

// Destroys its node when the effect has ended. The FeedbackPlayer must already be on the node and
// playing, else the first update fails or removes it.
class GoesWithItsEffect : public engine::Component {
 public:
  void OnUpdate() override {
    if (!GetNode().Require<engine::FeedbackPlayer>().IsPlaying()) GetNode().Destroy();
  }
};

float Now() { return float(engine::TheClock().Time()); }
float Delta() { return engine::TheClock().DeltaTime(); }
// Distances and angles here are taken on the level, so slopes and steps don't change them.
Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }
float Apart(Vec3 a, Vec3 b) { return Level(a - b).Length(); }
Vec3 Turned(Vec3 direction, float degrees) { return Quat::Yaw(degrees) * direction; }

// The nearest angle in front of him, a whole turn or none, in this sense.
float ToFront(float angle, int direction) {
  // Brings an angle into 0 to 360: -90 becomes 270. So from 90, the positive sense ends at 360 and
  // the negative one at 0; both are straight ahead, reached by different sides.
  auto within = [](float a) { return a - std::floor(a / 360) * 360; };
  return direction > 0 ? angle + within(-angle) : angle - within(angle);
}

}  // namespace

// --- where he is -------------------------------------------------------------------------------------------

RabbitRun::Threat RabbitRun::Player() const {
  // At the wheel the vehicle's position counts, with a catch radius of its own.
  if (auto* vehicle = _links.player.GetCurrentVehicle())
    return {vehicle->GetVehicleGo()->Position(), _links.settings.rabbitVehicleCatchRadius};
  return {_links.player.GetGroundPosition(), _links.settings.rabbitCatchRadius};
}

Vec3 RabbitRun::CameraForward() const {
  const Node* camera = _links.player.GetCameraTransform();
  // Without a camera, or when it looks almost straight up or down, the result is the zero vector.
  // PlanApproach and TryPlanExitArc take that as no plan.
  const Vec3 forward = camera ? Level(camera->Forward()) : Vec3();
  return forward.Length() > 0.1f ? forward.Normalized() : Vec3();
}

float RabbitRun::Bearing(Vec3 forward) const {
  const Vec3 offset = Level(_pathPosition - Player().position);
  if (offset.Length() <= 0.1f) return 0;
  // From -180 to 180 degrees: with forward along z, an offset along x gives 90. TryPlanArc hands
  // such angles to Turned, so both must count in the same sense.
  return std::atan2(Vec3::Cross(forward, offset).y, Vec3::Dot(forward, offset)) * engine::kRadToDeg;
}

bool RabbitRun::IsOnScreen(engine::Vec2 share) const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || !_rabbit) return false;
  const Vec3 seen = camera->ToScreen(_rabbit->GetNode().Position() + Vec3::Up() * 0.3f);
  const engine::Vec2 screen = engine::TheUi().ScreenSize();
  // The share is centred: 0.5 across accepts 0.25 to 0.75 of the width. A point behind the camera
  // can also fall within the screen, hence the test of its depth.
  return seen.z > 0 && std::fabs(seen.x / screen.x - 0.5f) < share.x / 2 &&
         std::fabs(seen.y / screen.y - 0.5f) < share.y / 2;
}

bool RabbitRun::PlayerTouches() const {
  constexpr float kReachUp = 3;
  const Threat player = Player();
  const Vec3 offset = player.position - _rabbit->GetNode().Position();
  // The height has a limit of its own, so that he doesn't catch it from a bridge above.
  return Level(offset).Length() <= player.reach && std::fabs(offset.y) < kReachUp;
}

// --- appearing ---------------------------------------------------------------------------------------------

std::unique_ptr<RabbitRun> RabbitRun::TrySpawn(const Links& links, float speed, float scatter) {
  std::unique_ptr<RabbitRun> run(new RabbitRun(links, speed));
  return run->Spawn(scatter) ? std::move(run) : nullptr;
}

std::optional<Vec3> RabbitRun::FindSpawnPoint(Vec3 forward, Vec3 side, float scatter) const {
  constexpr float kLeastDistance = 4, kSearch = 4;
  const Vec3 player = _links.player.GetGroundPosition();
  // Tries both sides at the usual distance before going farther back: with 10 m behind, the order
  // is 10, 10, 16, 16.
  for (float behind : {1.0f, 1.6f}) {
    for (float way : {1.0f, -1.0f}) {
      Vec3 point = player - forward * (_links.settings.rabbitSpawnBehind * behind) +
                   side * (way * _links.settings.rabbitSpawnSide);
      if (scatter > 0) {
        const engine::Vec2 aside = engine::TheRandom().InsideCircle() * scatter;
        point += Vec3(aside.x, 0, aside.y);
      }
      Vec3 found;
      // The snap to the pavement can pull the point towards him, so the distance is measured on
      // the found point.
      if (_links.paths.GetNearestGroundPedestrianPosition(point, found, kSearch) &&
          Apart(found, player) >= kLeastDistance)
        return found;
    }
  }
  return {};
}

bool RabbitRun::Spawn(float scatter) {
  const RabbitSettings& settings = _links.settings;
  const Vec3 player = _links.player.GetGroundPosition(), forward = CameraForward();
  const Vec3 side = Vec3::Cross(Vec3::Up(), forward) * (engine::TheRandom().Chance(0.5f) ? -1.0f : 1.0f);
  const std::optional<Vec3> point = FindSpawnPoint(forward, side, scatter);
  if (!point) return false;
  Vec3 away = Level(*point - player);
  away = away.Length() < 0.1f ? side : away.Normalized();
  // Comes before the rabbit is made, so a place with no way on leaves nothing to clean up. One
  // direction is enough here: this way only gives the first facing, and StartRunning plans anew.
  if (!TryStartRoute(*point, away, true)) return false;
  _pathPosition = *point;
  const Vec3 stands(point->x, GroundAt(*point, point->y).value_or(point->y), point->z);
  _rabbit = RabbitView::Create(*settings.rabbitPrefab, stands,
                               Quat::LookRotation(Level(_route.points[1] - *point), Vec3::Up()));
  // A hit counts as a catch in either phase.
  _rabbit->OnHitEvent.Add(this, &RabbitRun::Catch);
  if (settings.rabbitSpawnEffect)
    _rabbit->GetNode().AddComponent<engine::FeedbackPlayer>(settings.rabbitSpawnEffect).PlayFeedbacks();
  // If he hasn't seen it by then, it vanishes without coins.
  _approachUntil = Now() + settings.rabbitWaitTime;
  constexpr float kSmallestCircle = 6, kLargestCircle = 10;
  // The circle keeps about the distance at which it appeared: 4 m becomes 6, 8 stays, 15 becomes
  // 10.
  _arcRadius = std::clamp(Apart(*point, player), kSmallestCircle, kLargestCircle);
  return true;
}

bool RabbitRun::Update() {
  // Either phase may end the run and clear _rabbit, so the return below must look at it
  // afterwards.
  if (_rabbit) _approaching ? Approach() : Flee();
  return _rabbit.IsAlive();
}

// --- into his view -----------------------------------------------------------------------------------------

void RabbitRun::Approach() {
  if (PlayerTouches()) return Catch();
  if (_seen) {
    // It runs across his view until the time is up, it leaves the screen or no further arc can be
    // planned; then it flees.
    const bool darts =
        Now() < _turnAwayAt && IsOnScreen({1, 1}) && (!_approachRoute.IsOver() || TryPlanExitArc());
    return darts ? FollowApproachRoute() : StartRunning();
  }
  // The first sight asks for the area from the settings, while the dart above goes on anywhere on
  // the screen.
  if (IsOnScreen(_links.settings.rabbitViewArea)) return OnSeen();
  if (Now() >= _approachUntil) return Despawn(true, false);
  // A finished way brings the next plan at once instead of after the rest of the second. A blocked
  // one has no points left, so its delay stays in force.
  if (!_approachRoute.points.empty() && _approachRoute.IsOver()) {
    _approachRoute = {};
    _nextApproachPlan = std::min(_nextApproachPlan, Now());
  }
  if (Now() >= _nextApproachPlan) PlanApproach();
  FollowApproachRoute();
}

void RabbitRun::FollowApproachRoute() {
  if (_approachRoute.IsOver()) return;
  Vec3 heading;
  float moved = 0;
  const float step = _speed * _links.settings.rabbitApproachSpeedMultiplier * Delta();
  if (TryStep(_approachRoute, step, heading, moved)) return PlaceOnGround(heading);
  // Dropped, since the same step would be refused again; after the delay he may have moved.
  _approachRoute = {};
  _nextApproachPlan = Now() + kBlockedReplanDelay;
}

void RabbitRun::PlanApproach() {
  constexpr float kInterval = 1, kAhead = 8, kSearch = 6, kInFront = 20;
  _nextApproachPlan = Now() + kInterval;
  const Vec3 forward = CameraForward();
  if (forward == Vec3()) return;
  if (const float bearing = Bearing(forward); std::fabs(bearing) > kInFront) {
    // Starts on the shorter side: at a bearing of 120 it turns by -120 to the front. The sense is
    // then kept from plan to plan, so that it doesn't waver when he turns the camera.
    if (_arcDirection == 0) _arcDirection = bearing < 0 ? 1 : -1;
    if (TryPlanArc(forward, ToFront(bearing, _arcDirection)) ||
        TryPlanArc(forward, ToFront(bearing, -_arcDirection)))
      return;
  }
  // Almost in front, or with no arc either way, it makes for the pavement some metres ahead of
  // him. If that fails too, it waits for the next plan.
  _approachRoute = {};
  Vec3 target;
  const Vec3 player = Player().position;
  if (!_links.paths.GetNearestGroundPedestrianPosition(player + forward * kAhead, target, kSearch)) return;
  Path path = PathTo(_pathPosition, target);
  if (path.size() > 1 &&
      (KeepsClear(path, player, StartClearance(player)) || KeepsClear(path, player, SqueezeClearance())))
    _approachRoute = {std::move(path)};
}

// Round him on a circle, leg by leg, as far as it comes before it plans again.
bool RabbitRun::TryPlanArc(Vec3 forward, float toAngle) {
  const Vec3 center = Player().position;
  // Standing on the centre it has no bearing, so the turn is 0 and a single leg leads out towards
  // the wanted angle.
  const float from = Apart(_pathPosition, center) < 0.1f ? toAngle : Bearing(forward), turn = toAngle - from;
  // Set even if no way comes of it: when both senses fail, the next plan begins with the one tried
  // last.
  if (std::fabs(turn) > 1e-3f) _arcDirection = turn > 0 ? 1 : -1;
  // From 120 to 0 makes six legs of 20 degrees. The loop ends after four found ones, here at 40 if
  // none fails; a later plan does the rest.
  const int legs = std::max(1, int(std::ceil(std::fabs(turn) / kArcStep)));
  Path route{_pathPosition};
  Vec3 last = _pathPosition;
  int found = 0;
  for (int leg = 1; leg <= legs && found < kLegsAhead; ++leg) {
    const Vec3 direction = Turned(forward, from + turn * float(leg) / float(legs));
    float clearance = kArcClearance * _arcRadius;
    // The first leg can't keep farther off than where it starts: with a radius of 10 the clearance
    // is 6, but from 5 m away it falls to 4.5.
    if (route.size() == 1) clearance = std::min(clearance, StartClearance(center));
    // Where the circle has no pavement it tries farther out: 10, 14, then 18 m. A leg that fails
    // at all three is skipped, and the next one starts from the last point found.
    for (float widening : kArcWidening) {
      Vec3 point;
      if (!_links.paths.GetNearestGroundPedestrianPosition(center + direction * (_arcRadius * widening),
                                                           point, kArcSnap) ||
          Apart(point, center) < clearance)
        continue;
      const Path path = PathTo(last, point);
      // PathTo may stop short at an obstacle or a shore, so the end is compared with the point
      // that was asked for.
      if (path.size() < 2 || Apart(path.back(), point) > kArcSnap || !KeepsClear(path, center, clearance))
        continue;
      route.insert(route.end(), path.begin() + 1, path.end());
      last = point;
      ++found;
      break;
    }
  }
  // A way that ends within a metre of here brings it no farther round.
  if (route.size() < 2 || Apart(last, _pathPosition) < 1) return false;
  _approachRoute = {std::move(route)};
  return true;
}

void RabbitRun::OnSeen() {
  // A time of zero or less turns the dart off: it flees at first sight.
  const float longest = _links.settings.rabbitSeenArcMaxTime;
  if (longest <= 0 || Apart(_pathPosition, Player().position) < 0.1f || !TryPlanExitArc())
    return StartRunning();
  _seen = true;
  _turnAwayAt = Now() + longest;
}

bool RabbitRun::TryPlanExitArc() {
  constexpr float kAside = 90;
  const Vec3 forward = CameraForward();
  if (forward == Vec3()) return false;
  const float bearing = Bearing(forward);
  const float way = _arcDirection ? float(_arcDirection) : bearing >= 0 ? 1.0f : -1.0f;
  // Goes on in the sense in which it came: from a bearing of 10 it aims at 100, across and out of
  // his view. Only when that fails does it turn back.
  return TryPlanArc(forward, bearing + kAside * way) || TryPlanArc(forward, bearing - kAside * way);
}

// --- and away ----------------------------------------------------------------------------------------------

void RabbitRun::StartRunning() {
  _approaching = _seen = false;
  _approachRoute = {};
  _travelled = 0;
  // First fixed angles away from him, then wider ones with chance in them. If both fail, its own
  // place becomes the whole way; Flee finds that finished, searches once more and otherwise ends
  // the run.
  if (!TryStartFleeRoute() && !TryContinueRoute()) _route = {{_pathPosition}};
  _stuckCheckTime = Now() + _links.settings.rabbitStuckTime;
  _stuckCheckPosition = _pathPosition;
}

// True when the way there keeps clear of him; else it may be the second or third best.
bool RabbitRun::TryTake(Vec3 from, Vec3 target, float clearance, Path& second, Path& third) {
  const Vec3 player = Player().position;
  Path path = PathTo(from, target);
  if (path.size() < 2) return false;
  if (KeepsClear(path, player, clearance)) {
    _route = {std::move(path)};
    return true;
  }
  // The first way of each rank stays, so the earlier angles win. The third rank may lead close
  // past him; TryStep still stops it before his reach.
  if (second.empty() && KeepsClear(path, player, SqueezeClearance())) {
    second = std::move(path);
  } else if (third.empty()) {
    third = std::move(path);
  }
  return false;
}

// Without any it keeps the way that it is on.
bool RabbitRun::TakeBest(Path& second, Path& third) {
  Path& best = second.empty() ? third : second;
  if (best.empty()) return false;
  _route = {std::move(best)};
  return true;
}

bool RabbitRun::TryStartFleeRoute() {
  const Threat player = Player();
  const Vec3 offset = Level(_pathPosition - player.position);
  const float distance = offset.Length();
  if (distance < 0.1f) return false;
  Path second, third;
  for (float angle : {0.0f, 30.0f, -30.0f, 60.0f, -60.0f, 90.0f, -90.0f}) {
    // The goal lies on the line from him through the rabbit: at 5 m, with a route length of 60, it
    // is 65 m from him. The fan then opens to both sides in turn.
    const Vec3 target =
        player.position + Turned(offset / distance, angle) * (distance + _links.settings.rabbitRouteLength);
    // A way can't be clearer than its own start: with a reach of 1.5 it asks for 4 m, but from 3 m
    // away for 2.5.
    const float clearance = std::min(player.reach + kAvoidDistance, distance - 0.5f);
    if (TryTake(_pathPosition, target, clearance, second, third)) return true;
  }
  return TakeBest(second, third);
}

bool RabbitRun::TryStartRoute(Vec3 from, Vec3 away, bool onlyStraight) {
  constexpr float kLeast = 10, kStray = 35;  // m, degrees
  constexpr std::array kAngles{0.0f, 60.0f, -60.0f, 120.0f, -120.0f, 180.0f};
  const Threat player = Player();
  // Only what is left to run, yet at least 10 m: after 55 of 60 it still asks for 10, as a goal
  // too near may give no way at all.
  const float distance = std::max(_links.settings.rabbitRouteLength - _travelled, kLeast);
  const float clearance = std::min(player.reach + kAvoidDistance, Apart(from, player.position) - 0.5f);
  Path second, third;
  for (size_t i = 0; i < (onlyStraight ? 1 : kAngles.size()); ++i) {
    // The stray makes each continuation differ, so that he can't foresee it; the wide angles get
    // it out of a dead end.
    const Vec3 direction = Turned(away, kAngles[i] + engine::TheRandom().Range(-kStray, kStray));
    if (TryTake(from, from + direction * distance, clearance, second, third)) return true;
  }
  return TakeBest(second, third);
}

bool RabbitRun::TryContinueRoute() {
  Vec3 away = Level(_pathPosition - Player().position);
  // Right on top of him there is no direction away, so it takes the one that it faces.
  if (away.Length() < 0.1f) away = Level(_rabbit->GetNode().Forward());
  return TryStartRoute(_pathPosition, away.Normalized(), false);
}

void RabbitRun::Flee() {
  if (PlayerTouches()) return Catch();
  Vec3 heading;
  float moved = 0;
  // A refused step keeps the way and tries it again in the next frame; the delay spares a search
  // in each of them.
  if (!TryStep(_route, _speed * Delta(), heading, moved) && Now() >= _replanAt) {
    _replanAt = Now() + kBlockedReplanDelay;
    TryContinueRoute();
  }
  _travelled += moved;
  PlaceOnGround(heading);
  // The distance is tested first, so a rabbit that is done costs no further search.
  if (_travelled >= _links.settings.rabbitRouteLength || (_route.IsOver() && !TryContinueRoute()))
    return Despawn(true, false);
  if (Now() < _stuckCheckTime) return;
  constexpr float kStuck = 0.5f;
  // Compares the places at two checks, not the metres run, so going to and fro on one spot also
  // counts as stuck.
  if ((_pathPosition - _stuckCheckPosition).Length() < kStuck) return Despawn(true, false);
  _stuckCheckTime = Now() + _links.settings.rabbitStuckTime;
  _stuckCheckPosition = _pathPosition;
}

// --- moving ------------------------------------------------------------------------------------------------

// Over land all the way; towards a goal in the sea as far as the shore.
RabbitRun::Path RabbitRun::PathTo(Vec3 from, Vec3 to) const {
  Path path;
  for (float share : {1.0f, 0.6f, 0.3f}) {
    // For a goal 50 m off it tries 50, 30 and 15 m and takes the first that succeeds.
    if (_links.paths.TryCreateLongGroundPedestrianPath(from, Vec3::Lerp(from, to, share), path, kSnap)) break;
  }
  EndAtObstacle(path);
  return path;
}

// Searches know nothing of fences, which a car can break, nor of an island's ruins.
void RabbitRun::EndAtObstacle(Path& path) {
  constexpr float kHeight = 0.5f, kRoom = 0.6f, kShortest = 1;  // m
  // The ground is left out, else a rising pavement would stop the ray like a wall.
  const engine::LayerMask solids = core::TagsLayers::WorldLayers & ~core::TagsLayers::GroundLayers;
  const Vec3 up = Vec3::Up() * kHeight;
  for (size_t i = 1; i < path.size(); ++i) {
    const Vec3 way = path[i] - path[i - 1];
    engine::Hit hit;
    if (way.Length() < 0.01f ||
        !engine::ThePhysics().Raycast(path[i - 1] + up, way.Normalized(), way.Length(), solids, &hit))
      continue;
    // Ends the way in front of the first obstacle: a hit after 3 m leaves 2.4 m of this leg, one
    // after 0.4 m leaves none. The resize also ends the loop.
    path[i] = path[i - 1] + way.Normalized() * std::max(hit.distance - kRoom, 0.0f);
    path.resize(i + 1);
  }
  // A stub of less than a metre counts as no way, so callers that ask for two points try
  // elsewhere.
  if (path.size() == 2 && Apart(path[0], path[1]) < kShortest) path.clear();
}

bool RabbitRun::KeepsClear(const Path& path, Vec3 center, float clearance) {
  for (size_t i = 1; i < path.size(); ++i) {
    const Vec3 from = Level(path[i - 1] - center), along = Level(path[i] - path[i - 1]);
    const float square = Vec3::Dot(along, along);
    // The point of the leg nearest to the centre, held between its ends: from (-3, 4) to (3, 4)
    // round the origin the share is 18 / 36, and the distance 4. A leg of no length uses its
    // start.
    const float share = square < 1e-4f ? 0 : engine::Clamp01(-Vec3::Dot(from, along) / square);
    if ((from + along * share).Length() < clearance) return false;
  }
  // A path without a leg is never clear.
  return path.size() > 1;
}
float RabbitRun::StartClearance(Vec3 center) const {
  return std::min(kArcClearance * _arcRadius, Apart(_pathPosition, center) - 0.5f);
}
float RabbitRun::SqueezeClearance() const {
  const Threat player = Player();
  // The least that it accepts: a reach of 1.5 gives 2.3 m, but from 2 m away it asks for 1.9, else
  // no way could start there.
  return std::min(player.reach + kSqueezeDistance, Apart(_pathPosition, player.position) - 0.1f);
}

// False when it would run into his arms: then it stays.
bool RabbitRun::TryStep(Way& way, float step, Vec3& heading, float& moved) {
  // Works on copies and writes them back at the end, so a refused step leaves both its place and
  // its way as they were.
  Vec3 position = _pathPosition;
  size_t next = way.next;
  float left = step;
  // One step may pass several points: with 1 m to go and the next point after 0.4, it spends the
  // other 0.6 on the following leg.
  while (left > 0 && next < way.points.size()) {
    const Vec3 rest = way.points[next] - position;
    const float distance = rest.Length();
    if (distance > left) {
      heading = rest / distance;
      position += heading * left;
      left = 0;
    } else {
      position = way.points[next++];
      left -= distance;
    }
  }
  const Threat player = Player();
  const float before = Apart(_pathPosition, player.position), after = Apart(position, player.position);
  // Refused only if it would come nearer within the margin. A step away from him is allowed there,
  // or it would freeze beside him.
  if (after < player.reach + kSqueezeDistance && after < before) {
    heading = {};
    return false;
  }
  // Less than the step where the way ends, so that Flee counts only metres really run.
  moved = step - left;
  _pathPosition = position;
  way.next = next;
  return true;
}

// The highest ground that it can climb to, else the lowest above that.
std::optional<float> RabbitRun::GroundAt(Vec3 position, float height) {
  constexpr float kUp = 40, kDown = 6, kClimb = 1.5f;
  std::array<engine::Hit, 16> hits;
  const int count = engine::ThePhysics().RaycastAll(position + Vec3::Up() * kUp, -Vec3::Up(), kUp + kDown,
                                                    core::TagsLayers::GetGroundLayers(), hits);
  std::optional<float> below, above;
  for (int i = 0; i < count; ++i) {
    const float ground = hits[size_t(i)].point.y;
    // At height 0, grounds at -0.2, 1 and 5 give 1; with 5 and 8 alone it is 5. The result is
    // empty when the ray meets no ground.
    if (ground <= height + kClimb) {
      below = std::max(below.value_or(ground), ground);
    } else {
      above = std::min(above.value_or(ground), ground);
    }
  }
  return below ? below : above;
}

void RabbitRun::PlaceOnGround(Vec3 heading) {
  constexpr float kFollows = 20, kTurns = 10;  // a second
  Node& node = _rabbit->GetNode();
  const float now = node.Position().y;
  const std::optional<float> ground = GroundAt(_pathPosition, now);
  // Rises at once, so that it never sinks into a slope, but comes down smoothly: from 1 to 0 in a
  // frame of 0.02 s it reaches 0.6. Frames of 0.05 s or more land it directly.
  const float height = ground ? std::max(*ground, now + (*ground - now) * engine::Clamp01(Delta() * kFollows))
                              : _pathPosition.y;
  node.SetPosition({_pathPosition.x, height, _pathPosition.z});
  // A refused step gives no heading, and then it keeps its rotation.
  if (Level(heading).Length() > 0.01f) {
    const Quat wanted = Quat::LookRotation(Level(heading), Vec3::Up());
    node.SetRotation(Quat::Slerp(node.Rotation(), wanted, engine::Clamp01(Delta() * kTurns)));
  }
}

// --- the end -----------------------------------------------------------------------------------------------

void RabbitRun::Catch() {
  // A hit and a touch may both report the same catch; the first one clears _rabbit, so the coins
  // are granted once.
  if (!_rabbit) return;
  Despawn(true, true);
  _links.coins.Grant(_links.settings.rabbitCoins, SkinCoinRewards::SourceRabbit);
}

void RabbitRun::Despawn(bool puff, bool caught) {
  if (!_rabbit) return;
  const RabbitSettings& settings = _links.settings;
  // Without an effect for the catch the usual one plays; with neither there is no puff.
  const engine::Feedback* effect =
      caught && settings.rabbitCatchEffect ? settings.rabbitCatchEffect : settings.rabbitPoofEffect;
  if (puff && effect) {
    constexpr float kHeight = 0.3f;
    // On a node of its own, because the rabbit's node is destroyed below and would take the effect
    // with it.
    Node& node = Node::Create("Rabbit's puff");
    node.SetPosition(_rabbit->GetNode().Position() + Vec3::Up() * kHeight);
    node.AddComponent<engine::FeedbackPlayer>(effect).PlayFeedbacks();
    node.AddComponent<GoesWithItsEffect>();
  }
  _rabbit->GetNode().Destroy();
  _rabbit.Clear();
}

}  // namespace skins
