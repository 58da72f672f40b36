#pragma once
// The driver at a race meeting: he goes through its menu and races by touches.
//
//   Racer racer(game, walker);
//   racer.WalkIn();
//   racer.Start(1, "units/marlin");
//   ASSERT_TRUE(racer.Race(120)) << racer.driver.Where();

#include "game/minigames/races/races_handler.h"
#include "game/testing/driver.h"

namespace game::test {

class Racer {
 public:
  Racer(engine::test::GameRun& game, Walker& walker) : driver(game, walker), _game(game), _walker(walker) {}

  Driver driver;

  minigames::RacesHandler& Races() const;
  minigames::IRaceSession& Session() const { return *Races().Session(); }
  void WaitFor(minigames::RaceSessionPhase phase);

  void UnlockTracks();  // without fingers: a star on each
  void WalkIn();        // he wakes up beside the ring and walks until the menu is open
  void Start(int trackNumber, const std::string& unit);  // until the countdown runs
  // Along the route from where he is, until he has passed so many gates or the finish. False when he doesn't get there.
  bool Race(float kmh, int gates = 1000);
  void Leave();  // a running race

 private:
  engine::test::GameRun& _game;
  Walker& _walker;
};

}  // namespace game::test
