#pragma once
// The walker behind the wheel. He too knows nothing but his fingers: a thumb on the stick, one on the pedals, and
// taps on the buttons.
//
//   GameRun game;
//   Walker walker(game);
//   Driver driver(game, walker);
//   engine::Node& car = driver.Park("units/pico", {-120, 0, 20}, 0);
//   ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
//   ASSERT_TRUE(driver.Follow({{-120, 80}, {-40, 80}}, 50)) << driver.Where();
//   ASSERT_TRUE(driver.GetOut()) << driver.Where();

#include <string>
#include <vector>

#include "engine/input/keys.h"
#include "game/testing/walker.h"

namespace vehicles {
class IVehicle;
}

namespace game::test {

class Driver {
 public:
  Driver(engine::test::GameRun& game, Walker& walker);

  bool usesKeys = false;  // in place of the stick, the pedals and the buttons to get in and out

  // --- where he is ---
  vehicles::IVehicle* Vehicle() const;  // null on foot
  Vec3 Position() const;
  float Yaw() const;          // degrees
  float Speed() const;        // km/h; below 0 backwards
  std::string Where() const;  // for a test that fails: what he was doing, and where

  // --- whole errands; false when they don't come off in time ---
  // Walks to the left door in a straight line, looks at the vehicle and taps the button.
  bool GetIn(engine::Node& vehicle, double seconds = 20);
  // From point to point at up to this speed, slower before bends; he backs off when he is stuck. He doesn't stop at
  // the end, and knows nothing of other traffic.
  bool Follow(const std::vector<Vec2>& route, float kmh = 50, double seconds = 120, float reach = 5);
  bool DriveTo(Vec2 at, float kmh = 50, double seconds = 60) { return Follow({at}, kmh, seconds); }
  bool Stop(double seconds = 10);
  bool GetOut();  // stops first

  // --- his fingers: what they do counts from the next frame on ---
  void Push(const char* stick, Vec2 to);  // x to the right, y forward, at most 1 long
  void Steer(float toTheRight);
  void Pedal(const char* button);  // "Gas" or "Reverse"; null lets go
  void Hold(const char* button);   // "Nitro" or "HandBrake" beside that; null lets go
  void LookAt(Vec3 point);         // swipes a little towards it; call it before each frame
  void LetGo();

  // Without fingers: such a unit stands there from now on, wheels on the ground.
  engine::Node& Park(const std::string& unit, Vec3 ground, float yaw);
  // Without fingers: he wakes up at its door.
  void PutBeside(engine::Node& vehicle);

 private:
  struct Thumb {
    engine::test::Finger finger;
    std::string on;
    void Press(const char* button);
  };
  void TapOrType(const char* button, engine::Key key);
  void KeepSpeed(float kmh);
  void BackOff(float steering);

  engine::test::GameRun& _game;
  Walker& _walker;
  engine::test::Finger _stick, _look;
  Thumb _pedal, _extra;
  Vec2 _stickMiddle, _lookFrom;  // pixels
  std::string _doing = "nothing";
};

}  // namespace game::test
