// How long the police keep up with a driver, for those who tune them:
//   getaways STARS straight|hide [SEED [CAR [KMH]]]
//
// On empty streets he drives along the main roads. To hide he soon turns off, takes side streets at 60 km/h, and stops
// behind a house as soon as nobody sees him. Nobody harms, stops or arrests him.

#include <fmt/core.h>

#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/driver.h"
#include "game/wanted/pursuit_fixture.h"
#include "game/wanted/wanted_runtime_state.h"

namespace {

using core::TagsLayers;
using engine::Vec2;
using engine::Vec3;
using wanted::test::Pursuit;

constexpr float kLongest = 240, kUntilHeTurnsOff = 12;  // s
// Round the west of the island, on the right.
const std::vector<Vec2> kMainRoads{{-102, -1002}, {702, -1002}, {702, -198}, {-102, -198}};

struct Passenger : engine::Component {
  explicit Passenger(Pursuit& chase) : chase(chase) {}
  float Passed() const { return Pursuit::Now() - start; }
  bool IsOver() const { return chase.Stars() == 0 || Passed() > kLongest; }
  void OnUpdate() override {
    if (IsOver()) return;
    const float step = engine::TheClock().DeltaTime();
    const bool isSeen = chase.police.State().IsPlayerVisible;
    unseenFor = isSeen ? 0 : unseenFor + step;
    seen += isSeen ? step : 0;
    if (Passed() < nextLine) return;
    nextLine += 5;
    std::string police;
    for (const auto& rider : chase.units.Riders()) {
      if (!rider->IsDead())
        police += fmt::format(" {} {:.0f} m", rider->GetTemplate()->Key().substr(6),
                              Vec3::Distance(rider->GetPosition(), GetNode().Position()));
    }
    fmt::print("{:3.0f} s ({:.0f}, {:.0f}) {}, escape {:.0f} %:{}\n", Passed(), GetNode().Position().x,
               GetNode().Position().z, isSeen ? "seen" : "unseen", chase.stars.VanishPercent() * 100, police);
  }

  Pursuit& chase;
  const float start = Pursuit::Now();
  float nextLine = 0, unseenFor = 0, seen = 0;
};

class Fugitive {
 public:
  Fugitive(Pursuit& chase, const std::string& kind)
      : _chase(chase),
        _driver(chase.run, chase.walker),
        _car(_driver.Park("units/" + kind, {-102, 0, 60}, 180)),
        _paths(*chase.game.Find<npc::PathHandler>()) {
    _driver.PutBeside(_car);
    if (!_driver.GetIn(_car)) throw engine::InvalidOperation(_driver.Where());
    _car.Require<scene::IDamage>().SetImmortal(true);
    _car.GetBelow<engine::RigidBody>().at(0)->SetExcludedLayers(
        engine::LayerMask(TagsLayers::MaskOf({"Vehicles", "AICharacter", "AIRagdoll"})));
  }

  const Passenger& Flee(bool hides, float kmh) {
    const auto& passenger = _car.AddComponent<Passenger>(_chase);
    for (size_t next = 0; !passenger.IsOver();) {
      // He looks round the corner already, so as to slow down for it.
      const Vec2 corner = kMainRoads[next], then = kMainRoads[(next + 1) % kMainRoads.size()];
      _driver.Follow({corner, then}, kmh, 0.5, 9);
      if (Vec2::Distance({_car.Position().x, _car.Position().z}, corner) < 9)
        next = (next + 1) % kMainRoads.size();
      if (!hides || passenger.Passed() < kUntilHeTurnsOff) continue;
      GoTo(SideStreet(), 60, 25);
      if (passenger.unseenFor < 1) continue;
      GoTo(HidingPlace(), 40, 15);
      _driver.Stop(4);
      fmt::print("He hides at ({:.0f}, {:.0f}).\n", _car.Position().x, _car.Position().z);
      while (!passenger.IsOver() && passenger.unseenFor > 0) _chase.run.Seconds(0.5);
    }
    return passenger;
  }

 private:
  void GoTo(Vec3 place, float kmh, float seconds) {
    std::vector<Vec2> way;
    for (Vec3 point : _paths.CreateNavMeshVehiclePath(_car.Position(), place))
      way.push_back({point.x, point.z});
    _driver.Follow(way, kmh, seconds);
  }
  Vec3 SideStreet() const {
    const Vec3 here = _car.Position();
    Vec3 farthest = here;
    for (float side : {220.0f, -220.0f}) {
      const auto node = _paths.GetNearestRoadNode(here + _car.Forward() * 120 + _car.Right() * side);
      if (node && Vec3::Distance(*node, here) > Vec3::Distance(farthest, here)) farthest = *node;
    }
    return farthest;
  }
  // Where walls stand on most sides.
  Vec3 HidingPlace() const {
    constexpr int kPlaces = 150, kSides = 32;
    const Vec3 here = _car.Position();
    Vec3 best = here;
    int fewest = kSides;
    for (int i = 0; i < kPlaces; ++i) {
      const Vec3 place = here + engine::Quat::Yaw(float(i) * 137.5f).Forward() * (12 + float(i) * 0.4f);
      const auto way = _paths.CreateNavMeshVehiclePath(here, place);
      if (way.size() < 2 || Vec3::Distance(way.back(), place) > 2) continue;
      int open = 0;
      for (int side = 0; side < kSides; ++side) {
        const Vec3 eyes = place + Vec3::Up() * 1.2f;
        const Vec3 far = eyes + engine::Quat::Yaw(float(side) * 360 / kSides).Forward() * 30;
        open += !engine::ThePhysics().Linecast(eyes, far, engine::LayerMask(TagsLayers::WorldLayers));
      }
      if (open < fewest) fewest = open, best = place;
    }
    return best;
  }

  Pursuit& _chase;
  game::test::Driver _driver;
  engine::Node& _car;
  npc::PathHandler& _paths;
};

}  // namespace

int main(int count, char** words) {
  auto word = [&](int index, const char* otherwise) {
    return std::string(index < count ? words[index] : otherwise);
  };
  Pursuit chase([&](engine::EngineOptions& options) { options.seed = uint64_t(std::stoi(word(3, "1"))); });
  chase.NeverHarmOrArrestHim();
  Fugitive fugitive(chase, word(4, "marlin"));
  chase.SetStars(std::stoi(word(1, "5")));
  const Passenger& passenger = fugitive.Flee(word(2, "straight") == "hide", std::stof(word(5, "130")));
  fmt::print("{} after {:.0f} s; seen for {:.0f} s\n", chase.Stars() > 0 ? "still wanted" : "escaped",
             passenger.Passed(), passenger.seen);
}
