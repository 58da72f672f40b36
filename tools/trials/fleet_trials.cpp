// The player tries the vehicles in the running game, by touches. (How the cars handle is measured by car_trials.)
//   fleet_trials kinds [UNIT...]   every vehicle of the content: 200 m and round a corner; aircraft also land again
//   fleet_trials figures           what the speedboat, the helicopter and the plane are meant to reach

#include <fmt/core.h>

#include "engine/content/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/pilot.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/world/city/city.h"

namespace {

using core::UnitCategory;
using engine::kRadToDeg;
using engine::Node;
using engine::Vec2;
using engine::Vec3;

constexpr float kKmh = 3.6f;  // in one m/s
// Seconds that one frame of the test engine lasts; SecondsUntil turns its count into time with it.
constexpr double kFrame = engine::test::TestEngine::kFrame;

// Rides along, and keeps the log.
struct Logbook : engine::Component {
  // The first update has no earlier position and adds nothing. Positions are flattened before they
  // are compared, so height gained or lost does not count as way.
  void OnUpdate() override {
    const Node& node = GetNode();
    metres += last ? Vec3::Distance(node.Position().Flat(), *last) : 0;
    last = node.Position().Flat();
    mostTilt = std::max(mostTilt, Vec3::Angle(node.Up(), Vec3::Up()));
  }
  std::optional<Vec3> last;
  float metres = 0, mostTilt = 0;  // degrees
};

// The airport is his, and nobody else is about.
class Trials {
 public:
  // The members are built before this body runs, so _run has the game going by the time its
  // handler is asked for.
  Trials() {
    game::test::KeepStreetsEmpty();
    scene::GamePlayHandler::Instance->InventoryMachine->AddItem(
        engine::TheContent().Find<state::ItemObject>("items/zone_airport"), 1);
  }

  // Missed figures, failed rides and vehicles he could not board add up here, and main makes the
  // exit code of it.
  int problems = 0;

  void TryKind(const core::UnitSettings& unit);
  void MeasureBoat();
  void MeasureHelicopter();
  void MeasurePlane();

 private:
  // When this returns false, the problem is counted and the place cleared already, so callers just
  // return.
  bool Board(const std::string& unit, bool floats);
  bool StepOut();
  void Leave();
  bool RoundACorner(UnitCategory category);
  bool MarchRoundACorner();
  void Tell(const char* what, float measured, float least, float most);
  // Infinite when it takes too long.
  float SecondsUntil(const std::function<bool()>& step, double most = 60);
  // The step never reports that it is done, so it is repeated for the whole time.
  void For(double seconds, const std::function<void()>& step) {
    SecondsUntil([&] { return step(), false; }, seconds);
  }
  // Only valid between a successful Board and Leave, which destroys the vehicle.
  engine::RigidBody& Body() const { return _vehicle->Require<engine::RigidBody>(); }
  float Kmh() const { return Body().Velocity().Length() * kKmh; }

  // The order of these matters: the walker, driver and pilot are each built from members above
  // them.
  engine::test::GameRun _run;
  game::test::WithoutStory _withoutStory;
  game::test::Walker _walker{_run};
  game::test::Driver _driver{_run, _walker};
  game::test::Pilot _pilot{_run, _driver};
  engine::Ref<Node> _vehicle;
};

// Boats start in the open sea and look south; all else starts at the runway's west end.
bool Trials::Board(const std::string& unit, bool floats) {
  const Vec3 start = floats ? Vec3(-400, -1, -120) : Vec3(830, 0.15f, -1450);
  _walker.PutAt(start + (floats ? Vec3(5, -1, 0) : Vec3(0, 0.1f, 10)), 0);
  _run.Seconds(1);
  // Yaw 90 looks along the runway towards greater x, and 180 towards smaller z.
  _vehicle = _driver.Park(unit, start, floats ? 180 : 90);
  _run.Seconds(1);
  _driver.PutBeside(*_vehicle);
  if (_driver.GetIn(*_vehicle)) return true;
  fmt::print("{}: {}\n", unit, _driver.Where());
  ++problems;
  Leave();
  return false;
}

// A job asks whether he really wants to.
bool Trials::StepOut() {
  // Getting out at once is enough. Otherwise the question must be on screen, and after the answer
  // it only counts whether he still has a vehicle.
  if (_driver.GetOut()) return true;
  _run.Seconds(0.5);
  if (!game::test::CanTap("Yes")) return false;
  _run.Tap("Yes");
  _run.Seconds(12);  // until it has given him up
  return !_driver.Vehicle();
}

// Clears up after success and failure alike, so it presumes neither that he is aboard nor that
// there is a vehicle. The next one starts from the same spot, so this one has to go.
void Trials::Leave() {
  _pilot.LetGo();
  if (_driver.Vehicle()) _run.Tap("Exit");
  _run.Seconds(1);
  _walker.GetOut();
  if (_vehicle) _vehicle->Destroy();
}

// Counts the calls in which the step did not hold yet: one that holds at the first call took 0 s.
// Running out of time gives infinity, which no range in Tell admits.
float Trials::SecondsUntil(const std::function<bool()>& step, double most) {
  int frames = 0;
  return _run.engine.RunUntil([&] { return step() || (++frames, false); }, most) ? float(frames * kFrame)
                                                                                 : INFINITY;
}

// Both bounds belong to the range. Infinity or a NaN fails the comparison too, so something that
// never happened is reported as missed.
void Trials::Tell(const char* what, float measured, float least, float most) {
  const bool holds = measured >= least && measured <= most;
  fmt::print("  {}: {:.2f} ({} to {}){}\n", what, measured, least, most, holds ? "" : "  MISSED");
  problems += !holds;
}

// --- every kind ---

// The robot walks where he looks.
bool Trials::MarchRoundACorner() {
  auto march = [&](float yaw, const std::function<bool(Vec3)>& isThere) {
    return std::isfinite(SecondsUntil([&] {
      // The point is set anew from where he stands, always 100 m ahead, so he keeps his direction
      // and never reaches it.
      _driver.LookAt(_driver.Position() + engine::Quat::Yaw(yaw).Forward() * 100);
      _driver.Push("Walk", {0, 1});
      return isThere(_driver.Position());
    }));
  };
  // From x 830 to 1100 and then from z -1450 to -1410 makes about 310 m, enough for the 200 m that
  // TryKind asks for. The second leg is only tried if the first arrived in time.
  return march(90, [](Vec3 at) { return at.x > 1100; }) && march(0, [](Vec3 at) { return at.z > -1410; });
}

// Says whether the whole ride worked. Except for the robot, that includes getting out at the end.
bool Trials::RoundACorner(UnitCategory category) {
  switch (category) {
    case UnitCategory::Robot:
      return MarchRoundACorner();
    case UnitCategory::Boat:
      // Points are x and z: 230 m straight on from the start at z -120, then 100 m to the side.
      return _driver.Follow({{-400, -350}, {-500, -350}}, 60, 60, 12) && StepOut();
    case UnitCategory::Helicopter:
    case UnitCategory::Plane:
      // Over the sea and back to the runway.
      return _pilot.Follow(
                 {{1200, 50, -1450}, {1250, 50, -1700}, {500, 50, -1650}, {520, 40, -1450}, {700, 25, -1450}},
                 160, 200, 25) &&
             _pilot.Land({900, 0.15f, -1450}) && StepOut();
    default:
      return _driver.Follow({{1100, -1450}, {1100, -1405}}, 60, 60, 7) && StepOut();
  }
}

void Trials::TryKind(const core::UnitSettings& unit) {
  constexpr float kLeastWay = 200, kFallen = 45;  // m; degrees
  if (!Board(unit.Key(), unit.unitCategory == UnitCategory::Boat)) return;
  // Added once he is aboard, so waiting and getting in are not logged. The log belongs to the
  // vehicle and must be read before Leave.
  const Logbook& log = _vehicle->AddComponent<Logbook>();
  const bool arrives = RoundACorner(unit.unitCategory);
  const bool holds = arrives && log.metres > kLeastWay && log.mostTilt < kFallen;
  fmt::print("{:28} {:5.0f} m, tilted {:2.0f} degrees at most{}\n", unit.Key(), log.metres, log.mostTilt,
             holds ? "" : "  FAILED: " + _driver.Where());
  // Each line is out before the next ride begins, even if that one should end the program.
  std::fflush(stdout);
  problems += !holds;
  Leave();
}

// --- figures ---

void Trials::MeasureBoat() {
  fmt::print("gull\n");
  if (!Board("units/gull", true)) return;
  _run.Seconds(6);
  // Measured before any gas is given, with the boat left to settle for six seconds.
  Tell("m above its water line", Body().Position().y - _walker.City().Plan().terrain.Land().seaSurface,
       -0.05f, 0.05f);
  Tell("s to 50 km/h", SecondsUntil([&] { return _driver.Pedal("Gas"), Kmh() >= 50; }), 1.7f, 2.3f);
  _run.Seconds(10);
  Tell("km/h", Kmh(), 88, 90.5f);
  For(10, [&] { _driver.Steer(1); });
  // Speed divided by turning rate in radians: 20 m/s at 0.8 a second is a circle of 25 m. A turn
  // to the other side would give a negative radius and miss.
  Tell("m radius", Body().Velocity().Length() / Body().AngularVelocity().y, 21, 29);
  // Waits for a heading within 3 degrees of 150, then runs straight for six seconds, so that
  // braking does not start in the curve.
  SecondsUntil([&] { return std::fabs(engine::DeltaAngle(_driver.Yaw(), 150)) < 3; });
  For(6, [&] { _driver.Steer(0); });
  const Vec3 from = Body().Position();
  For(4, [&] { _driver.Pedal(nullptr), _driver.Hold("HandBrake"); });
  Tell("m to stop", Vec3::Distance(from, Body().Position()), 0, 15);
  Leave();
}

void Trials::MeasureHelicopter() {
  fmt::print("dragonfly\n");
  if (!Board("units/dragonfly", false)) return;
  // Heights below are taken from where the body rests, not from zero.
  const float ground = Body().Position().y;
  Tell("s to climb 30 m",
       SecondsUntil([&] { return _pilot.SetLever("Lift", 1), Body().Position().y > ground + 30; }), 3, 4);
  _run.Seconds(25);
  Tell("m above the runway at its ceiling", Body().Position().y - ground, 120, 122);
  For(12, [&] { _driver.Push("Fly", {0, 1}); });
  Tell("km/h", Kmh(), 170, 185);
  For(12, [&] { _driver.Push("Fly", {1, 0}); });
  // The body turns in radians: 1.33 a second are about 76 degrees.
  Tell("degrees a second", Body().AngularVelocity().y * kRadToDeg, 73, 79);
  const bool lands = _pilot.Follow({{1250, 30, -1450}}) && _pilot.Land({1200, 0.15f, -1450});
  // If it fails to arrive or land, the tilt is given as infinite and so counts as a miss.
  Tell("degrees of tilt once landed", lands ? Vec3::Angle(_vehicle->Up(), Vec3::Up()) : INFINITY, 0, 5);
  Leave();
}

void Trials::MeasurePlane() {
  constexpr float kClimb = 15;  // degrees
  fmt::print("pelican\n");
  if (!Board("units/pelican", false)) return;
  const Vec3 start = Body().Position();
  float run = 0;
  For(7, [&] {
    _pilot.SetLever("Throttle", 1);
    // The height part of a forward vector of length 1 is the sine of the pitch.
    const float pitch = std::asin(_vehicle->Forward().y) * kRadToDeg;
    // Holds the nose near 15 degrees: at 10 the stick is at its full -1, at 15 in the middle, at
    // 15.5 at 0.5.
    _driver.Push("Fly", {0, engine::Clamp(pitch - kClimb, -1.0f, 1.0f)});
    // Overwritten in each step on the ground, so what remains is the way to the last touch. The
    // runway lies along x.
    if (_driver.Vehicle()->IsGrounded()) run = Body().Position().x - start.x;
  });
  Tell("m to lift off", run, 0, 20);
  Tell("m up after 7 s", Body().Position().y - start.y, 50, 65);
  Tell("km/h", Kmh(), 236, 240);

  // Nothing counts before the first touch. From then on it keeps the greatest height above the
  // lowest point so far: 0.20, 0.15 and 0.22 m make a bounce of 0.07. The lowest is updated first,
  // so infinity never enters the difference.
  struct Bounces : engine::Component {
    void OnUpdate() override {
      isDown = isDown || GetNode().Require<vehicles::IVehicle>().IsGrounded();
      if (!isDown) return;
      lowest = std::min(lowest, GetNode().Position().y);
      highest = std::max(highest, GetNode().Position().y - lowest);
    }
    bool isDown = false;
    float lowest = INFINITY, highest = 0;
  };
  // Added in the air, since on the runway the start itself would pass for the first touch.
  const Bounces& bounces = _vehicle->AddComponent<Bounces>();
  const bool lands = _pilot.Follow({{1250, 50, -1700}, {500, 50, -1650}, {520, 40, -1450}, {700, 25, -1450}},
                                   160, 200, 25) &&
                     _pilot.Land({900, 0.15f, -1450});
  Tell("m of bounce", lands ? bounces.highest : INFINITY, 0, 0.1f);
  Leave();
}

// A unit counts as a vehicle when its template's key also finds vehicle data.
bool IsVehicle(const core::UnitSettings& unit) {
  return unit.unitTemplate.IsValid() &&
         engine::TheContent().Find<vehicles::VehicleData>(unit.unitTemplate.key);
}

}  // namespace

int main(int count, char** arguments) {
  const std::string what = count > 1 ? arguments[1] : "";
  // Wrong use ends with 2, before the game is started; problems found end with 1.
  if (what != "kinds" && what != "figures") return fmt::print("fleet_trials kinds [UNIT...] | figures\n"), 2;
  Trials trials;
  if (what == "figures") {
    trials.MeasureBoat();
    trials.MeasureHelicopter();
    trials.MeasurePlane();
  } else {
    // Empty when no unit is given, which stands for all of them.
    const std::vector<std::string> chosen(arguments + 2, arguments + count);
    int tried = 0;
    for (const core::UnitSettings* unit : engine::TheContent().FindAll<core::UnitSettings>()) {
      if (!IsVehicle(*unit) || !(chosen.empty() || std::ranges::count(chosen, unit->Key()))) continue;
      trials.TryKind(*unit);
      ++tried;
    }
    fmt::print("{} kinds tried\n", tried);
    // A given name that matched no vehicle is a problem as well: three given and two tried add 1.
    // With none given the difference is negative, hence the 0.
    trials.problems += std::max(int(chosen.size()) - tried, 0);
  }
  fmt::print("{} problems\n", trials.problems);
  return trials.problems > 0;
}
