#pragma once
// The road of a car race: what is parked along it makes way, and nothing appears there until the race is over.

#include "game/minigames/races/tracks/race_route.h"
#include "game/npc/spawning/spawn_area_reservations.h"

namespace engine {
class Node;
}
namespace npc {
class SpawnManager;
}

namespace minigames {

struct RaceCourse {
  static constexpr float kHalfWidth = 7.8f;  // metres, between the kerbs of a street

  // One box for each straight piece.
  static std::vector<core::SpawnVolume> Boxes(const RaceRoute::Path& points);
  // It stays clear while the answer is held. `kept`: the vehicle that the player has come in; may be null.
  static npc::SpawnAreaReservations::Reservation Clear(const RaceRoute::Path& points,
                                                       npc::SpawnManager& spawns, const engine::Node* kept);
};

}  // namespace minigames
