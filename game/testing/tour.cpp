#include "game/testing/tour.h"

#include <fmt/core.h>

#include "engine/base/rng.h"
#include "engine/math/measures.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/ui.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/testing/walker.h"
#include "game/world/city/city.h"

namespace game::test {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double kFrame = engine::test::TestEngine::kFrame;
constexpr double kStuckFor = 10;   // seconds in which he tries everything before he gives up
constexpr double kPatience = 1;    // seconds without progress until he tries another way
constexpr float kProgress = 2;     // metres that count as having come away
constexpr float kGround = 0.5f;    // metres that feet may be below the ground, where it is coarse
constexpr float kWading = 2;       // metres of water in which he would swim, however fast he fell in
constexpr double kAsleepFor = 90;  // seconds until somebody who died should stand in the street again
const world::Area kSights{-240, -215, 210, 215};  // what takes his fancy

class Wanderer {
 public:
  Wanderer(Walker& walker, uint64_t seed)
      : _walker(walker), _city(walker.City()), _random(seed * 2654435761u + 17) {}

  TourReport Run(bool tells) {
    SetOut();
    _report.from = _anchor = _last = _walker.Feet();
    for (int frame = 0; frame < int(kTourLength / kFrame); ++frame) {
      _time = frame * kFrame;
      // A thumb that comes down on the wipe does not find the stick.
      if (_walker.IsWalking() && engine::TheUi().FindElement("Jump") &&
          !scene::GamePlayHandler::Instance->UIGameHandler->IsFaded()) {
        _asleepSince = _time;
        Choose();
        Act();
      } else {
        _walker.LetGo();
        _walker.AnswerScreens();
        _anchor = _walker.Feet(), _anchorTime = _time;
      }
      _walker.Frame();
      Vec3 at = _walker.Feet();
      if (float step = Vec3::Distance(at, _last); step < 1) _report.distance += step;
      _last = at;
      if (tells && frame % 25 == 0) {
        fmt::print("{:5.1f} s  {:7.2f} {:6.2f} {:7.2f}  to {:.0f} {:.0f}{}\n", _time, at.x, at.y, at.z,
                   _goal.x, _goal.y, _walker.IsCrouching() ? "  crouching" : "");
      }
      _report.problem = Problem(at);
      if (!_report.problem.empty()) break;
    }
    _walker.LetGo();
    _walker.Frame();
    if (!_walker.IsWalking() && _report.problem.empty())
      _walker.GetOut();  // the next tour begins in the street
    _report.at = _last, _report.seconds = _time;
    return _report;
  }

 private:
  // From a named place, or from anywhere in the open.
  void SetOut() {
    const auto& places = _city.Plan().places;
    while (_random.Chance(0.5f)) {
      const world::Place& place = places[size_t(_random.Range(0, int(places.size())))];
      bool isOnFoot = place.kind == world::PlaceKind::Tour || place.kind == world::PlaceKind::StoryPoint ||
                      place.kind == world::PlaceKind::MemeCard || place.kind == world::PlaceKind::Door;
      if (isOnFoot && place.name != "card_tunnel") return _walker.PutAt(place);
    }
    Vec2 at;
    do {
      at = {_random.Range(kSights.x0, kSights.x1), _random.Range(kSights.z0, kSights.z1)};
    } while (!_city.IsFree(at, 0.6f) || _city.Plan().terrain.Inland(at) < 2);
    _walker.PutAt({at.x, _city.GroundHeight(at), at.y}, _random.Range(0.0f, 360.0f));
  }

  void Choose() {
    Vec3 at = _walker.Feet();
    if (Vec3::Distance(at, _anchor) > kProgress) _anchor = at, _anchorTime = _time;
    double idle = _time - _anchorTime;
    if (idle > _report.held) _report.held = idle, _report.heldAt = at;
    bool isNear = Vec2::Distance(OnMap(at), _goal) < 2;
    if (isNear || _time > _goalUntil) {
      float reach = _random.Range(10.0f, 120.0f), yaw = _random.Range(0.0f, 360.0f);
      Vec2 goal =
          OnMap(at) + Vec2(std::sin(yaw / engine::kRadToDeg), std::cos(yaw / engine::kRadToDeg)) * reach;
      _goal = {engine::Clamp(goal.x, kSights.x0, kSights.x1), engine::Clamp(goal.y, kSights.z0, kSights.z1)};
      _goalUntil = _time + _random.Range(5.0f, 20.0f);
      _runs = _random.Chance(0.8f);
    }
    // Something is in the way: round it or over it, and more and more wildly.
    if (idle > kPatience && _time > _detourUntil) {
      _detour = _random.Range(35.0f, 180.0f) * (_random.Chance(0.5f) ? 1.0f : -1.0f);
      _detourUntil = _time + _random.Range(0.5f, 1.5f);
      if (_random.Chance(0.5f)) _jumps = true;
      if (_walker.IsCrouching() ? _random.Chance(0.7f) : _random.Chance(0.15f)) _crouches = true;
    }
    if (_time > _detourUntil) _detour = 0;
    if (_random.Chance(0.2f * float(kFrame))) _jumps = true;
    if (_random.Chance((_walker.IsCrouching() ? 0.8f : 0.05f) * float(kFrame))) _crouches = true;
  }

  void Act() {
    float yaw = YawOf(_goal - OnMap(_walker.Feet())) + _detour;
    _walker.LookAlong(yaw);
    _walker.Push({0, _runs ? 1.0f : 0.5f});
    if (_jumps) _walker.Jump();
    if (_crouches && !_walker.Player().IsSwimming()) _walker.Crouch();
    _jumps = _crouches = false;
  }

  std::string Problem(Vec3 at) const {
    const auto& land = _city.Plan().terrain.Land();
    if (!_city.Bounds().Contains(OnMap(at))) return "left the map";
    if (at.y < land.seaSurface - kWading && _walker.IsWalking() && !_walker.Player().IsSwimming())
      return "walks under water";
    if (at.y < _city.GroundHeight(OnMap(at)) - kGround) return "fell through the ground";
    if (_time - _anchorTime > kStuckFor + kPatience) return "is stuck";
    if (_time - _asleepSince > kAsleepFor) return "never woke up";
    return "";
  }

  Walker& _walker;
  const world::City& _city;
  engine::Rng _random;
  TourReport _report;
  Vec2 _goal;
  Vec3 _anchor, _last;
  double _time = 0, _anchorTime = 0, _goalUntil = 0, _detourUntil = 0, _asleepSince = 0;
  float _detour = 0;
  bool _runs = true, _jumps = false, _crouches = false;
};

}  // namespace

TourReport Wander(Walker& walker, uint64_t seed, bool tells) { return Wanderer(walker, seed).Run(tells); }

}  // namespace game::test
