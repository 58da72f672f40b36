#pragma once
// A player who works at a dumpster by touches alone.

#include "game/minigames/jobs/dumpsters/dumpsters_system_controller.h"
#include "game/testing/shooter.h"

namespace game::test {

class Binman : public Shooter {
 public:
  explicit Binman(engine::test::GameRun& run);  // once the dumpsters have started

  minigames::DumpstersSystemController& system;

  // Without fingers: he wakes up in front of it, and it shows.
  void Visit(minigames::Dumpster& dumpster);

  // Each is false when it did not come off.
  bool PickUp(const minigames::Dumpster& near, engine::Node& garbage);
  bool ThrowInto(const minigames::Dumpster& dumpster);
  bool ClimbInto(const minigames::Dumpster& dumpster);
  bool Press(const minigames::Dumpster& dumpster);  // whichever button shows
  // The nearest piece that lies outside, as soon as there is one.
  bool BringOnePiece(const minigames::Dumpster& dumpster);

 private:
  bool WalkRound(const minigames::Dumpster& dumpster, Vec3 goal, float reach);

  engine::test::GameRun& _run;
};

}  // namespace game::test
