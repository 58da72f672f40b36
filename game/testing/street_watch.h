#pragma once
// Looks on while the city lives, and keeps count.
//
//   StreetWatch watch(walker);
//   watch.For(game, 120);
//   EXPECT_GE(watch.carsNearby.size(), 5u);

#include <map>
#include <set>

#include "game/testing/walker.h"

namespace npc {
class PedestriansHandler;
class RidersHandler;
class SpawnManager;
}  // namespace npc

namespace game::test {

// For a test that must have the streets to itself: no walkers, no traffic, no proactive people, and nobody on the
// spots until the player is teleported. Call it right after the GameRun is made.
void KeepStreetsEmpty();

class StreetWatch {
 public:
  static constexpr float kNearby = 30;  // m

  explicit StreetWatch(Walker& walker);
  void Look();  // after every frame
  void For(engine::test::GameRun& game, double seconds);

  npc::SpawnManager& pools;
  npc::PedestriansHandler& pedestrians;
  npc::RidersHandler& riders;

  // Each life of a unit that has come near the player.
  std::set<std::pair<int, float>> peopleNearby, carsNearby;
  size_t mostPedestrians = 0, mostRiders = 0, mostParked = 0;
  int peopleInWalls = 0;      // one for each person and frame
  int crashes = 0;            // of cars in traffic
  float longestStanding = 0;  // seconds, of a car with a driver
  Vec3 stoodAt;
  float GlidingShare() const { return float(_gliding) / float(std::max(_driven, 1)); }  // once under way

 private:
  struct Trip {
    Vec3 place;
    float since = 0, lastImpact = 0;
  };
  Walker& _walker;
  std::map<std::pair<int, float>, Trip> _trips;
  int _driven = 0, _gliding = 0;
};

}  // namespace game::test
