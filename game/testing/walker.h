#pragma once
// A player in a test who sees the street and knows nothing but his fingers: a thumb on the stick, one that looks
// around, and taps on the buttons.
//
//   GameRun game;
//   Walker walker(game);                       // in the street, through the menu if the game opens there
//   EXPECT_TRUE(walker.WalkTo({-140, 50}));
//   walker.Jump();

#include "engine/testing/game_run.h"
#include "game/core/base/forward.h"

namespace player {
class PlayerHandler;
}
namespace world {
class City;
class CityView;
struct Place;
}  // namespace world

namespace game::test {

using engine::Vec2;
using engine::Vec3;

bool CanTap(const std::string& element);  // it shows, and nothing lies over it

class Walker {
 public:
  explicit Walker(engine::test::GameRun& game);

  // --- where he is ---
  Vec3 Feet() const;
  float Yaw() const;  // degrees
  bool IsCrouching() const;
  bool IsWalking() const;  // neither dead nor in a cut scene
  player::PlayerHandler& Player() const;
  const world::City& City() const;

  // --- his fingers: what they do counts from the next frame on ---
  void Push(Vec2 stick);                          // x to the right, y forward, at most 1 long; {} lets go
  void LookAlong(float yaw, float strength = 1);  // swipes a little towards it; call it before each frame
  void Jump() { Tap("Jump"); }
  void Crouch() { Tap("Crouch"); }
  void LetGo();
  void Frame() { _game.engine.Frames(1); }

  // Turns to this point and runs there in a straight line. False when he doesn't get within `reach` in time.
  bool WalkTo(Vec2 at, double seconds = 30, float reach = 0.3f);

  // In the cell or the ward he pays, or runs away if he can't, and he closes a shop whose ring he has stepped into.
  // Call it before each frame; elsewhere it does nothing.
  void AnswerScreens();
  void GetOut();  // after a death or an arrest: until he stands in the street again

  // Without fingers: he wakes up somewhere else.
  void PutAt(Vec3 feet, float yaw);
  void PutAt(const world::Place& place);

  // Where a thumb can come down to turn the view: a board or a strip may lie over its usual place (parts of the screen).
  static Vec2 FreeSpot(Vec2 usual);

 private:
  void Tap(const char* button);

  engine::test::GameRun& _game;
  engine::test::Finger _thumb, _look, _button;
  Vec2 _stickMiddle, _lookMiddle;  // pixels
  float _stickRadius = 0;
  const char* _held = nullptr;
};

}  // namespace game::test
