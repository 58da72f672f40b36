/*
 * Drives a vehicle the way a player would, with touches on the interface or with keys. The errands
 * work in a loop: read where the vehicle is, set stick and pedals, let a frame pass, look again.
 * Presses are remembered between frames, so the same call can be repeated each frame, and LetGo
 * has to end an errand or they would stay down. Each errand also notes what it is about in _doing,
 * which Where reports when a test fails.
 */
#include "game/testing/driver.h"

#include <fmt/format.h>

#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/math/measures.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/box.h"
#include "engine/ui/joystick.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace game::test {

using engine::Key;
using engine::Node;
using engine::TheUi;

namespace {

constexpr double kFrame = engine::test::TestEngine::kFrame;
constexpr float kFullLock = 25;   // degrees off the way at which he steers all he can
constexpr float kBendSpeed = 22;  // km/h round a right angle
constexpr float kBraking = 5;     // m/s² that he counts on
constexpr double kStuckTime = 2;  // seconds without moving
constexpr float kSwipeMost = 40;  // pixels a frame

Vec3 DoorOf(Node& vehicle) { return vehicle.Require<vehicles::VehicleEnterableView>().exitPoint->Position(); }

// Straight down may be a little more than 1 long.
float PitchOf(Vec3 way) { return std::asin(engine::Clamp(way.y, -1.0f, 1.0f)) * engine::kRadToDeg; }

void SetKey(Key key, bool isDown) {
  using Kind = engine::InputEvent::Kind;
  // Only changes are fed, so a key held over many frames gives a single KeyDown.
  if (isDown == engine::TheInput().IsDown(key)) return;
  engine::TheInput().Feed({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = key});
}

// The fastest from which he can still slow down for a bend of this angle.
float SpeedBefore(float distance, float angle, float kmh) {
  // Braking from v to u over a distance s obeys v² = u² + 2as. For a bend of 70 degrees 10 m
  // ahead, u is 22 km/h or 6.1 m/s, which allows about 42 km/h now.
  float inBend = engine::Lerp(kmh, std::min(kmh, kBendSpeed), angle / 70) / 3.6f;
  return std::min(kmh, 3.6f * std::sqrt(inBend * inBend + 2 * kBraking * std::max(distance, 0.0f)));
}

}  // namespace

// Each finger has its own number, so steering, pedal, an extra button and looking around can all
// be down at once.
Driver::Driver(engine::test::GameRun& game, Walker& walker)
    : _game(game),
      _walker(walker),
      _stick(game.engine, 21),
      _look(game.engine, 22),
      _pedal{engine::test::Finger(game.engine, 23)},
      _extra{engine::test::Finger(game.engine, 24)} {}

vehicles::IVehicle* Driver::Vehicle() const {
  vehicles::IEnterableVehicle* seat = _walker.Player().GetCurrentVehicle();
  return seat ? seat->GetVehicle() : nullptr;
}
Vec3 Driver::Position() const { return _walker.Player().GetMovingTransform()->Position(); }
float Driver::Yaw() const { return YawOf(OnMap(_walker.Player().GetMovingTransform()->Forward())); }
// Only the part of the velocity along the nose counts, so a sideways slide adds nothing.
float Driver::Speed() const {
  vehicles::IVehicle* vehicle = Vehicle();
  return vehicle ? 3.6f * Vec3::Dot(vehicle->GetRigidBody()->Velocity(), vehicle->GetTransform()->Forward())
                 : 0;
}
std::string Driver::Where() const {
  Vec3 at = Position();
  return fmt::format("He was {}, {} at ({:.1f}, {:.1f}, {:.1f}), facing {:.0f} degrees, at {:.0f} km/h.",
                     _doing, Vehicle() ? "driving" : "on foot", at.x, at.y, at.z, Yaw(), Speed());
}

// --- his fingers ---

void Driver::Thumb::Press(const char* button) {
  // A button already held needs nothing more. A change of button takes two calls, one to lift and
  // one to press, and a button that can't be tapped yet is tried again at the next call; so this
  // is meant to be called every frame.
  if (on == (button ? button : "")) return;
  // From one button to another it is in the air for a frame.
  if (finger.IsDown() || !button) {
    finger.Lift();
    on.clear();
  } else if (CanTap(button)) {
    finger.Rest(TheUi().TapPoint(button));
    on = button;
  }
}

void Driver::Pedal(const char* button) {
  // Both keys are set each time, so going from one pedal to the other releases the first, and null
  // releases both.
  if (!usesKeys) return _pedal.Press(button);
  const std::string_view pedal = button ? button : "";
  SetKey(Key::W, pedal == "Gas");
  SetKey(Key::S, pedal == "Reverse");
}

void Driver::Hold(const char* button) { _extra.Press(button); }

void Driver::Steer(float toTheRight) {
  constexpr float kWorthAKey = 0.2f;
  if (!usesKeys) return Push("Steer", {toTheRight, 0});
  // Keys know only full lock, so small corrections up to 0.2 either way are left out; otherwise he
  // would weave.
  SetKey(Key::A, toTheRight < -kWorthAKey);
  SetKey(Key::D, toTheRight > kWorthAKey);
}

void Driver::Push(const char* name, Vec2 to) {
  Node* element = TheUi().FindElement(name);
  // Only the first touch needs a free spot. Once the thumb is down, it stays down even if
  // something covers the stick.
  if (!element || (!_stick.IsDown() && !CanTap(name))) return _stick.Lift();
  // The stick stands where the thumb comes down.
  if (!_stick.IsDown()) return _stick.Rest(_stickMiddle = TheUi().TapPoint(name));
  auto& stick = element->Require<engine::Joystick>();
  // Measured between two points on the screen, so the interface's scale is included.
  float radius = Vec2::Distance(stick.base->ToScreen({stick.radius, 0}), stick.base->ToScreen({}));
  // Starts at the edge of the dead zone so that small pushes count: with a dead zone of 0.1, a
  // push of 0.5 goes to 0.55 of the radius.
  _stick.Rest(_stickMiddle + to.Normalized() * (engine::Lerp(stick.deadZone, 1, to.Length()) * radius));
}

void Driver::TapOrType(const char* button, Key key) {
  if (usesKeys) {
    SetKey(key, true);
    // The key must be down for a whole frame to be noticed; the frame at the end lets the game act
    // before the caller checks the result.
    _walker.Frame();
    SetKey(key, false);
  } else {
    _game.finger.Tap(button);
  }
  _walker.Frame();
}

void Driver::LetGo() {
  // With touch, Steer(0) would put the thumb down on the stick, so there lifting it is enough.
  if (usesKeys) Steer(0);
  _stick.Lift();
  _look.Lift();
  Pedal(nullptr);
  Hold(nullptr);
}

void Driver::LookAt(Vec3 point) {
  Vec3 look = _walker.Player().GetDirection(), way = (point - _walker.Player().GetPosition()).Normalized();
  Vec2 off(engine::DeltaAngle(YawOf(OnMap(look)), YawOf(OnMap(way))), PitchOf(way) - PitchOf(look));
  // Two pixels for each degree off, at most 40: 5 degrees give 10 pixels, and from 20 degrees on
  // it is the full swipe.
  Vec2 next = _look.At() + off.Normalized() * std::min(off.Length() * 2, kSwipeMost);
  if (!_look.IsDown()) {
    _lookFrom = Walker::FreeSpot({0.62f, 0.55f});
    _look.Rest(_lookFrom);
  } else if (Vec2::Distance(next, _lookFrom) > TheUi().ScreenSize().y * 0.2f) {
    // After a fifth of the screen's height the thumb lifts, and the next call sets it down at a
    // free spot to swipe on. A large turn therefore takes several swipes.
    _look.Lift();
  } else {
    _look.Rest(next);
  }
}

// --- errands ---

bool Driver::GetIn(Node& vehicle, double seconds) {
  _doing = "on his way to the door of " + vehicle.name;
  if (!_walker.WalkTo(OnMap(DoorOf(vehicle)), seconds, 0.6f)) return false;
  _doing = "looking at " + vehicle.name + " for the button to get in";
  bool isOffered = _game.engine.RunUntil(
      [&] {
        LookAt(vehicle.Position() + Vec3::Up() * 0.2f);
        return TheUi().FindElement("Enter") != nullptr;
      },
      5);
  LetGo();
  if (!isOffered) return false;
  TapOrType("Enter", Key::F);
  // Another vehicle close by could have offered the button, so it must be this one he sits in.
  return Vehicle() && Vehicle()->GetTransform() == &vehicle;
}

void Driver::KeepSpeed(float kmh) {
  float speed = Speed();
  // Between the wanted speed and 5 km/h above it he rolls without a pedal, which keeps him from
  // switching between gas and brake.
  Pedal(speed < kmh ? "Gas" : speed > kmh + 5 ? "Reverse" : nullptr);
}

void Driver::BackOff(float steering) {
  for (double passed = 0; passed < 1.5; passed += kFrame) {
    Pedal("Reverse");
    // Going backwards, opposite lock swings the nose towards the way he wanted to go.
    Steer(-steering);
    _walker.Frame();
  }
}

bool Driver::Follow(const std::vector<Vec2>& route, float kmh, double seconds, float reach) {
  double stuck = 0;
  size_t next = 0;
  for (double passed = 0; passed < seconds && Vehicle(); passed += kFrame) {
    Vec2 here = OnMap(Position());
    while (next < route.size() && Vec2::Distance(here, route[next]) < reach) ++next;
    // Points already within reach are skipped in one go, so an empty route succeeds at once.
    if (next == route.size()) break;
    Vec2 way = route[next] - here;
    _doing = fmt::format("on his way to point {} at ({:.0f}, {:.0f})", next, route[next].x, route[next].y);
    // Full lock from 25 degrees off; at 10 degrees it is 0.4.
    float off = engine::DeltaAngle(Yaw(), YawOf(way)), steering = engine::Clamp(off / kFullLock, -1.0f, 1.0f);
    // The angle between this leg and the next. The last point has none, so he doesn't slow down
    // for it.
    float bend =
        next + 1 < route.size() ? engine::DeltaAngle(YawOf(way), YawOf(route[next + 1] - route[next])) : 0;
    Steer(steering);
    // The first limit looks ahead to the bend, the second to how far he points off the way right
    // now, with no distance left to brake.
    KeepSpeed(std::min(SpeedBefore(way.Length() - reach, std::fabs(bend), kmh),
                       SpeedBefore(0, std::fabs(off), kmh)));
    _walker.Frame();
    // Only an unbroken two seconds below 2 km/h count as stuck; one faster frame starts the count
    // again.
    stuck = std::fabs(Speed()) < 2 ? stuck + kFrame : 0;
    if (stuck < kStuckTime) continue;
    BackOff(steering);
    stuck = 0;
  }
  LetGo();
  _walker.Frame();
  // False when time ran out or he was no longer in a vehicle.
  return next == route.size();
}

bool Driver::Stop(double seconds) {
  _doing = "braking";
  LetGo();
  bool stands = _game.engine.RunUntil(
      [&] {
        // Each pedal brakes the opposite motion, so one rolling backwards is stopped with gas.
        // Below 2 km/h it must be let go, or he would set off the other way.
        Pedal(Speed() > 0 ? "Reverse" : "Gas");
        return std::fabs(Speed()) < 2;
      },
      seconds);
  LetGo();
  _walker.Frame();
  return stands;
}

bool Driver::GetOut() {
  if (!Vehicle() || !Stop()) return false;
  _doing = "getting out";
  TapOrType("Exit", Key::F);
  return !Vehicle() && _walker.Player().IsWalker();
}

// --- without fingers ---

Node& Driver::Park(const std::string& unit, Vec3 ground, float yaw) {
  // The unit's settings name the template under which the vehicle is found; a gap in either step
  // ends in the same exception.
  auto* settings = engine::TheContent().Find<core::UnitSettings>(unit);
  auto* data =
      settings ? engine::TheContent().Find<vehicles::VehicleData>(settings->unitTemplate.key) : nullptr;
  if (!data) throw engine::KeyNotFound("There is no vehicle \"" + unit + "\".");
  Node& vehicle = data->Instantiate({ground, engine::Quat::Yaw(yaw)});
  vehicle.AddComponent<npc::UnitData>(settings);
  return vehicle;
}

void Driver::PutBeside(Node& vehicle) {
  Vec3 standing = vehicle.Require<vehicles::IEnterableVehicle>().GetExitPosition();
  // The exit position is lowered by the offset before he is put there, and he is turned to face
  // the vehicle.
  _walker.PutAt(standing - Vec3::Up() * vehicles::VehicleEnterableView::GroundFinalOffset,
                YawOf(OnMap(vehicle.Position() - standing)));
}

}  // namespace game::test
