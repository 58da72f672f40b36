/*
 * Moves a simulated player along a list of points, on foot or in a car. Way and WayTo supply the
 * list; WalkAlong and DriveAlong aim a little ahead on it, set the stick or the pedals, run the
 * game on and then ask IsStuck. Both share the anchor and _timesStuck, which grows with each
 * failure and decides how he frees himself.
 */
#include "game/testing/story/wayfinder.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/ui/ui.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/city/city.h"

namespace game::test {

using engine::DeltaAngle;
using Path = Wayfinder::Path;

namespace {

constexpr double kFrame = engine::test::TestEngine::kFrame;
constexpr double kGlanceEvery = 0.5;  // seconds between two looks for a way of his own
constexpr float kFullLock = 25;       // degrees off the way at which he steers all he can
constexpr float kBendSpeed = 24;      // km/h round a right angle
constexpr float kBraking = 5;         // m/s² that he counts on

double Now() { return engine::TheClock().Time(); }

// So many metres along the way, or its end.
Vec3 Along(std::span<const Vec3> way, float metres) {
  // Whole pieces are taken off `metres` until the rest falls inside one: with pieces of 3 m and 5
  // m, 4 m ends 1 m into the second. The way needs at least one point.
  for (size_t i = 1; i < way.size(); ++i) {
    float piece = Vec3::Distance(way[i - 1], way[i]);
    if (piece >= metres) return Vec3::MoveTowards(way[i - 1], way[i], metres);
    metres -= piece;
  }
  return way.back();
}

// What is left of a way for somebody who stands here.
Path From(Vec3 here, const Path& way) {
  // He is projected on each piece, and the rest begins at the nearest spot, not at his feet: with
  // points at 0, 10 and 20 m and him beside 12 m, it is 12, 20. The way must not be empty.
  size_t piece = 0;
  Vec3 nearest = way.front();
  for (size_t i = 0; i + 1 < way.size(); ++i) {
    Vec3 step = way[i + 1] - way[i];
    // Two equal points make a piece of no length, so the divisor is kept above zero.
    Vec3 point =
        Vec3::Lerp(way[i], way[i + 1], Vec3::Dot(here - way[i], step) / std::max(step.SqrLength(), 1e-4f));
    if (Vec3::Distance(point, here) < Vec3::Distance(nearest, here)) piece = i, nearest = point;
  }
  Path rest{nearest};
  rest.insert(rest.end(), way.begin() + long(piece) + 1, way.end());
  return rest;
}

}  // namespace

// Both scene objects are looked up once and dereferenced, so the scene must hold them already.
Wayfinder::Wayfinder(engine::test::GameRun& game, Walker& walker, Driver& driver)
    : _run(game),
      _walker(walker),
      _driver(driver),
      _line(*scene::GameObjects::GetSceneObject<map::NavigationLineRenderer>()),
      _arrow(*scene::GameObjects::GetSceneObject<map::NavigationArrow>()) {}

// --- what he sees ---

engine::Node* Wayfinder::Target() const {
  engine::Node* target = _line.ActiveTarget();
  return target ? target : _arrow.ActiveTarget();
}

float Wayfinder::LengthOf(std::span<const Vec3> way) {
  float length = 0;
  for (size_t i = 1; i < way.size(); ++i) length += Vec3::Distance(way[i - 1], way[i]);
  return length;
}

Path Wayfinder::Way() {
  const Path& line = _line.Path();
  if (line.size() < 2) return Target() ? WayTo(Target()->Position()) : Path();
  // On foot he does not make for the line through whatever stands between.
  bool isBesideIt = !_driver.Vehicle() && FlatDistance(line.front(), _walker.Feet()) > 1.5f;
  if (!isBesideIt) return line;
  Path way = WayTo(Along(line, 4));
  Path rest = From(way.back(), line);
  way.insert(way.end(), rest.begin(), rest.end());
  return way;
}

Path Wayfinder::WayTo(Vec3 goal) {
  Vec3 here = _driver.Vehicle() ? _driver.Position() : _walker.Feet();
  // A new search waits for half a second of game time or a goal that has moved over 1 m; in
  // between the kept way is only cut to where he is.
  if (Now() > _seenTime + kGlanceEvery || Vec3::Distance(goal, _seenGoal) > 1) {
    const npc::PathHandler& paths = *scene::GamePlayHandler::Instance->Find<npc::PathHandler>();
    _seenWay.clear();
    if (!_driver.Vehicle() || !paths.TryCreateLongVehiclePath(here, goal, _seenWay, 3))
      paths.TryCreateLongPedestrianPath(here, goal, _seenWay, 3);
    // Without a path he goes straight, from his own place to the goal.
    if (_seenWay.empty()) _seenWay.push_back(here);
    _seenWay.push_back(goal);
    _seenGoal = goal, _seenTime = Now();
  }
  return From(here, _seenWay);
}

bool Wayfinder::StaysOnStreet(std::span<const Vec3> way, float metres) const {
  // Only this one point is looked up, not the stretch before it.
  Vec3 there = way.empty() ? _driver.Position() : Along(way, metres);
  return _walker.City().StreetAt({there.x, there.z}) != nullptr;
}

// --- on foot ---

void Wayfinder::WalkAlong(std::span<const Vec3> way) {
  if (way.empty() || MustLetACarPass()) return LetGo();
  float yaw = YawOf(Along(way, 0.9f) - _walker.Feet());
  // The stick is pushed relative to his facing: a way 90° off means wholly sideways. His steps
  // follow a point 0.9 m ahead, his eyes one 2.5 m ahead.
  float off = DeltaAngle(_walker.Yaw(), yaw) / engine::kRadToDeg;
  _walker.LookAlong(YawOf(Along(way, 2.5f) - _walker.Feet()));
  float pace = engine::Clamp(LengthOf(way) / 2, 0.4f, 1.0f);
  _walker.Push(Vec2(std::sin(off), std::cos(off)) * pace);
  _walker.Frame();
  if (IsStuck(1.2)) StepAside();
}

// Beside its lane he waits; once he is in it he runs on. One that does not come in a while is not coming.
bool Wayfinder::MustLetACarPass() {
  constexpr double kPatience = 3;  // seconds
  for (const npc::CarUnit* car : scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Car.Spawned()) {
    if (!car->EnterableVehicle() || !car->EnterableVehicle()->HasDriver()) continue;
    Vec3 him = car->Transform()->ToLocal(_walker.Feet());
    float beside = std::fabs(him.x);
    // _lastFreeRoad stands still while such a car is near, so after 3 s this turns false and he
    // goes although it is still there. While he is wanted he does not wait.
    if (him.z > -2 && him.z < 40 && beside > 1.7f && beside < 4.5f && !_walker.Player().IsWanted())
      return Now() < _lastFreeRoad + kPatience;
  }
  _lastFreeRoad = Now();
  return false;
}

// A door is opened; anything else he jumps over or goes round, now left, now right.
void Wayfinder::StepAside() {
  if (_timesStuck % 3 == 1 && engine::TheUi().FindElement("Interact")) {
    LetGo();
    _run.Tap("Interact");
    return _run.Seconds(0.8);
  }
  if (_timesStuck > 2 && CanTap("Jump")) _walker.Jump();
  _walker.Push({_timesStuck % 2 ? 0.9f : -0.9f, _timesStuck > 2 ? -0.4f : 0.4f});
  // Later tries last longer, from 0.2 s at first to 1.2 s from the sixth on.
  _run.Seconds(0.2 * std::min(_timesStuck, 6));
}

// --- at the wheel ---

float Wayfinder::SafeSpeed(std::span<const Vec3> way, float kmh, float kmhAtEnd) const {
  auto from = [](float metres, float kmhThere) {
    // The speed from which steady braking leaves kmhThere after so many metres, with 12.96 = 3.6²
    // for km/h. To stop within 20 m it is √200 = 14.1 m/s, about 51 km/h.
    return 3.6f * std::sqrt(kmhThere * kmhThere / 12.96f + 2 * kBraking * std::max(metres, 0.0f));
  };
  float length = LengthOf(way), safe = std::min(kmh, from(length - 2, kmhAtEnd));
  for (float metres = 0; metres < std::min(length - 4, 60.0f); metres += 4) {
    // Each piece is compared with the car's present heading, not with the piece before. At 60 km/h
    // one that is 30° off allows 42, to be reached 6 m before it.
    float bend = std::fabs(DeltaAngle(_driver.Yaw(), YawOf(Along(way, metres + 4) - Along(way, metres))));
    safe = std::min(safe, from(metres - 6, engine::Lerp(kmh, kBendSpeed, bend / 60)));
  }
  return safe;
}

// He brakes for people, and steers round cars on the side where there is more room.
float Wayfinder::EvadeWhatIsAhead(Vec3& aim, float kmh) const {
  constexpr float kCarRoom = 2.7f, kPersonRoom = 2.2f;  // metres from his car's middle
  Vec3 here = _driver.Position(), ahead = (aim - here).Flat().Normalized(), right(ahead.z, 0, -ahead.x);
  float sight = 8 + std::fabs(_driver.Speed()) * 0.4f, nearest = sight, swerve = 0;
  auto seen = [&](Vec3 at) { return Vec2(Vec3::Dot(at - here, right), Vec3::Dot(at - here, ahead)); };
  npc::SpawnManager& units = *scene::GamePlayHandler::Instance->Find<npc::SpawnManager>();
  for (const npc::CarUnit* car : units.Car.Spawned()) {
    Vec2 at = seen(car->Position());
    if (car->Vehicle() == _driver.Vehicle() || at.y < 1 || at.y > nearest ||
        std::fabs(at.x) > kCarRoom - 0.6f)
      continue;
    if (car->Position().y > here.y + 4) continue;
    // Sight shrinks to this car, so the nearest one decides the swerve in whatever order they
    // come.
    nearest = at.y;
    // A car 1 m to the right gives 1 - 2.7 = -1.7, which moves the aim 2.55 m to the left.
    swerve = at.x - std::copysign(kCarRoom, at.x);
    kmh = std::min(kmh, 15 + at.y * 1.5f);
  }
  aim += right * swerve * 1.5f;
  for (const npc::HumanBotUnit* person : units.Npc.Spawned()) {
    Vec2 at = seen(person->Position());
    // For somebody 10 m ahead he slows to 12 km/h, and within 6 m to 4.
    if (person->IsVisible() && !person->IsDead() && at.y > 1 && at.y < sight && std::fabs(at.x) < kPersonRoom)
      kmh = std::min(kmh, std::max(at.y * 2 - 8, 4.0f));
  }
  return kmh;
}

void Wayfinder::PullOver() {
  Vec3 here = _driver.Position();
  const world::City& city = _walker.City();
  if (!city.StreetAt({here.x, here.z}) || _driver.Speed() < 10) return;
  // Rounding to a quarter turn measures the kerb square to the street though the car is askew; it
  // counts on streets that run along the axes.
  engine::Quat heading = engine::Quat::Yaw(std::round(_driver.Yaw() / 90) * 90);
  Vec3 middle = *scene::GamePlayHandler::Instance->Find<npc::PathHandler>()->GetNearestRoadNode(here);
  Vec3 kerb = here + heading.Right() * (Vec3::Dot(middle - here, heading.Right()) + 6.5f);
  Path way{here, kerb + heading.Forward() * 10, kerb + heading.Forward() * 18};
  // A window that opens meanwhile stops the game's time.
  auto now = [] { return engine::TheClock().UnscaledTime(); };
  for (double end = now() + 4;
       now() < end && _driver.Vehicle() && LengthOf(From(_driver.Position(), way)) > 4;)
    DriveAlong(From(_driver.Position(), way), 30, 0);
}

void Wayfinder::DriveAlong(std::span<const Vec3> way, float kmh, float kmhAtEnd) {
  if (way.empty()) return LetGo();
  float speed = _driver.Speed();
  Vec3 aim = Along(way, 4 + std::fabs(speed) / 7);
  // The call may shift `aim`, so the steering has to be worked out after it.
  float wanted = EvadeWhatIsAhead(aim, SafeSpeed(way, kmh, kmhAtEnd));
  float off = DeltaAngle(_driver.Yaw(), YawOf(aim - _driver.Position()));
  float steering = engine::Clamp(off / kFullLock, -1.0f, 1.0f);
  wanted = std::min(wanted, engine::Lerp(kmh, 14, std::fabs(off) / 50));
  _driver.Steer(steering);
  // Up to 4 km/h above the wanted speed he rolls without a pedal, so that gas and brake do not
  // alternate.
  _driver.Pedal(speed < wanted ? "Gas" : speed > wanted + 4 ? "Reverse" : nullptr);
  _walker.Frame();
  if (IsStuck(2)) BackOff(std::fabs(steering) > 0.3f ? steering : _timesStuck % 2 ? 1.0f : -1.0f);
}

void Wayfinder::BackOff(float steering) {
  for (double passed = 0; passed < 1.2 + 0.3 * (_timesStuck % 4) && _driver.Vehicle(); passed += kFrame) {
    _driver.Pedal("Reverse");
    // In reverse, the opposite lock turns the nose to the side he was steering for.
    _driver.Steer(-steering);
    _walker.Frame();
  }
}

// --- both ---

void Wayfinder::LetGo() {
  _walker.LetGo();
  _driver.LetGo();
  _walker.Frame();
}

bool Wayfinder::IsStuck(double patience) {
  Vec3 here = _driver.Position();
  // A gap of over 0.2 s between calls starts the clock anew, so waiting or backing off does not
  // count as being stuck.
  bool hasRested = Now() > std::exchange(_lastMove, Now()) + 0.2;
  if (hasRested || FlatDistance(here, _anchor) > 0.8f) _anchor = here, _anchorTime = Now();
  // The count lasts until he is 15 m from the last trouble, so wriggling on the spot leads on to
  // the next kind of try.
  if (FlatDistance(here, _stuckAt) > 15) _timesStuck = 0;
  if (Now() < _anchorTime + patience) return false;
  _stuckAt = here, _anchorTime = Now();
  ++_timesStuck;
  return true;
}

}  // namespace game::test
