#pragma once
// A new player who does what the tutorial's tips and arrow say, by touches alone.
//
//   GameRun game;
//   BeginAsNewPlayer();
//   Pupil::SkipIntro(game);
//   Pupil pupil(game);
//   pupil.LearnUntil("welcome/fight");

#include <string>

#include "game/testing/shooter.h"
#include "game/testing/story/wayfinder.h"

namespace game::test {

class Pupil : public Shooter {
 public:
  static void SkipIntro(engine::test::GameRun& game);
  static std::string Step();  // the key of the tutorial's present step; empty once it is over

  explicit Pupil(engine::test::GameRun& game)
      : Shooter(game), driver(game, *this), way(game, *this, driver), _run(game) {}

  void DoStep();                                  // until the next one begins
  void LearnUntil(const std::string& step = {});  // without one: to the end
  void FollowArrow(float reach);

  Driver driver;
  Wayfinder way;

 protected:
  bool TryTap(const char* button);

 private:
  void LookAround();
  void OpenShed();
  void Fight();

  engine::test::GameRun& _run;
};

}  // namespace game::test
