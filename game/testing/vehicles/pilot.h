#pragma once
// The driver in a helicopter or a plane: one thumb on the stick, one on the lever, and a finger on the rudder.
//
//   Pilot pilot(game, driver);
//   ASSERT_TRUE(driver.GetIn(helicopter)) << driver.Where();
//   ASSERT_TRUE(pilot.Follow({{-140, 50, 60}, {100, 60, 60}})) << pilot.Where();
//   ASSERT_TRUE(pilot.Land({100, 0, 100})) << pilot.Where();
//   ASSERT_TRUE(driver.GetOut());

#include "game/testing/driver.h"

namespace game::test {

class Pilot {
 public:
  Pilot(engine::test::GameRun& game, Driver& driver)
      : _game(game), _driver(driver), _lever(game.engine, 25) {}

  // --- whole errands; false when they don't come off in time. He knows nothing of houses and hills. ---
  // From point to point. Off the ground a helicopter first rises straight to the first point's height, and a plane
  // runs straight ahead. He doesn't stop at the end, and the lever stays where it is.
  bool Follow(const std::vector<Vec3>& route, float kmh = 110, double seconds = 300, float reach = 12);
  // Until it stands. A helicopter comes down within a few metres. A plane glides straight at it, so bring him in line with the
  // runway first; it rolls out for some 50 m.
  bool Land(Vec3 ground, double seconds = 120);

  // --- his fingers: what they do counts from the next frame on ---
  void FlyTowards(Vec3 aim, float kmh);          // call it before each frame
  void SetLever(const char* name, float value);  // "Lift" or "Throttle"; likewise
  void LetGo();

  std::string Where() const;  // for a test that fails

 private:
  bool IsInHelicopter() const;
  void FlyHelicopter(Vec3 velocity);
  void FlyPlane(Vec3 direction, float speed);
  bool Until(double seconds, const std::function<bool()>& step);

  engine::test::GameRun& _game;
  Driver& _driver;
  engine::test::Finger _lever;
  std::string _doing = "nothing";
};

}  // namespace game::test
