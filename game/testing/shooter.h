#pragma once
// A walker who chooses weapons, aims and shoots, by touches alone.
//
//   GameRun game;
//   SavedGame::Armed().Store();
//   Shooter shooter(game);
//   shooter.Pick("items/rifle");
//   EXPECT_TRUE(shooter.AimAt(target.Position()));
//   shooter.Fire();

#include <string>

#include "game/testing/walker.h"

namespace weapons {
class ItemManager;
}

namespace game::test {

class Shooter : public Walker {
 public:
  explicit Shooter(engine::test::GameRun& game);  // once he holds what his save says

  weapons::ItemManager& Items() const;
  int Rounds() const;  // of the weapon in hand, in its magazine and in the inventory

  // Through the picker, by the item's key; returns when it is ready to fire.
  void Pick(const std::string& item);
  // Swipes until the crosshair rests on the point. False when it doesn't in time.
  bool AimAt(Vec3 point, double seconds = 5);
  // The same for what moves: until the crosshair is within so many degrees of it.
  bool Track(const std::function<Vec3()>& point, float degrees, double seconds = 5);
  void Fire(double seconds = 0);  // holds the button for so long, at least for a frame
  void Reload();

 private:
  void SwipeBy(Vec2 angles, float eagerness);  // for one frame
  Vec2 AnglesTo(Vec3 point) const;             // to the right and upwards, in degrees

  engine::test::GameRun& _run;
  engine::test::Finger _aiming, _trigger;
  Vec2 _aimingFrom;  // pixels
};

}  // namespace game::test
