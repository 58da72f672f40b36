#pragma once
// Finds the route of a track along the city's roads, once for each track.

#include <map>

#include "engine/async/task.h"
#include "game/map/routes/navigation_path_builder.h"
#include "game/minigames/races/tracks/race_route.h"

namespace minigames {

class RaceAirTrackData;

struct RaceAirRouteBuilder {
  static RaceRouteRef Build(const RaceAirTrackData& track);  // null without a curve
};

class RaceRouteBuilder : public engine::Tracked {
 public:
  static constexpr float EndpointSearchDistance = 20;  // metres
  // On a bend the route's straight pieces pass a gate so far from it.
  static constexpr float EndpointTolerance = 1.2f;

  RaceRouteBuilder(npc::PathHandler& paths, map::GroundHeight groundHeight)
      : _paths(paths), _groundHeight(std::move(groundHeight)) {}

  // Null when one of its gates cannot be reached; the next call then tries again.
  engine::Task<RaceRouteRef> BuildAsync(const RaceTrackData& track);
  void Dispose();  // what is being built ends as null

  // Where a path first runs to a road node behind one of its ends and comes back, that stretch is cut.
  static RaceRoute::Path RemoveEndpointDetours(RaceRoute::Path path);

 private:
  engine::Task<RaceRouteRef> BuildRouteAsync(const RaceTrackData* track);

  npc::PathHandler& _paths;
  map::GroundHeight _groundHeight;
  std::map<const RaceTrackData*, engine::Task<RaceRouteRef>> _routes;
  engine::CancellationSource _lifetime;
};

}  // namespace minigames
