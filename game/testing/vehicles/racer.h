#pragma once
// The driver at a race meeting: he goes through its menu and races by touches, on the road or in the air.
//
//   Racer racer(game, walker);
//   racer.WalkIn();
//   racer.Start(1, "units/marlin");
//   ASSERT_TRUE(racer.Race(120)) << racer.driver.Where();

#include "game/minigames/races/races_handler.h"
#include "game/testing/vehicles/pilot.h"

namespace game::test {

class Racer {
 public:
  Racer(engine::test::GameRun& game, Walker& walker)
      : driver(game, walker), pilot(game, driver), _game(game), _walker(walker) {}

  Driver driver;
  Pilot pilot;

  minigames::RacesHandler& Races() const;
  minigames::IRaceSession& Session() const { return *Races().Session(); }
  void WaitFor(minigames::RaceSessionPhase phase);

  void WaitForResults();  // until they take touches

  void UnlockTracks();  // without fingers: a star on each, and both aircraft
  // He wakes up beside the ring and walks until the menu is open.
  void WalkIn(minigames::RacingMeetingTransport meeting = minigames::RacingMeetingTransport::Cars);
  void Start(int trackNumber, const std::string& unit);  // until the countdown runs
  // Along the route from where he is, until he has passed so many gates or the finish. False when he doesn't get there.
  bool Race(float kmh, int gates = 1000);
  void Leave();         // a running race
  void LeaveVehicle();  // without fingers, also in flight: it is gone, and he wakes up at home

 private:
  Vec3 PointAhead(float metres) const;  // on the route
  float FreeLane() const;               // metres to the right of the route
  void DriveOn(float kmh);

  engine::test::GameRun& _game;
  Walker& _walker;
};

}  // namespace game::test
