#pragma once
// Makes the route that the player is shown: along the roads where that is sensible, else over the navigation mesh;
// then tidied, rounded, cut into short pieces and laid on the ground.

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {
class Archive;
}  // namespace engine
namespace npc {
class PathHandler;
}  // namespace npc

namespace map {

// The height of the land at a place east and north, for where nothing is loaded that a ray could hit.
using GroundHeight = std::function<float(engine::Vec2)>;

// Metres. What is 0 or less takes its default.
struct NavigationPathProcessingSettings {
  float duplicatePointDistance = 0.05f;
  float startPointMergeRadius = 10;  // within it, points that a straight walk can skip are dropped
  float straightAngle = 2;           // degrees: a flatter turn is none
  float cornerRadius = 3;
  int cornerSteps = 3;
  float maxSegmentLength = 2;
  float rayHeight = 5, rayDistance = 20;  // of the ray that finds the ground
  float groundOffset = 0.2f;

  NavigationPathProcessingSettings Normalized() const;
  void Fields(engine::Archive& a);
};

class NavigationPathBuilder : public engine::Tracked {
 public:
  using Path = std::vector<engine::Vec3>;
  using Completed = std::function<void(Path)>;  // empty: there is no route
  static constexpr float NavMeshSearchDistance = 10, EndpointMergeDistance = 10,
                         CorridorEndpointBlend = 10;  // metres

  NavigationPathBuilder(npc::PathHandler& pathHandler, const NavigationPathProcessingSettings& settings,
                        GroundHeight groundHeight = nullptr);

  // Answers at once or in a later frame; never after another Build, a Cancel, or the builder's end.
  // With `requireRoads` the route keeps the shape of the roads, or there is none.
  void Build(engine::Vec3 origin, engine::Vec3 destination, bool isDriver, bool preferRoads,
             Completed completed, bool requireRoads = false);
  void Cancel() { ++_version; }

 private:
  struct Request {
    engine::Vec3 origin, destination;
    bool isDriver = false, requireRoads = false;
    Completed completed;
    std::optional<engine::Vec3> leadIn{};  // by which the destination is reached
    engine::Vec3 End() const { return leadIn.value_or(destination); }
  };
  void Search(const Request& request, bool preferRoads);
  std::optional<engine::Vec3> StreetBelow(engine::Vec3 position) const;
  void Finish(const Request& request, Path road, bool preferRoads);
  Path OverTheMesh(const Request& request) const;
  Path Process(const Request& request, const Path& source) const;

  void Add(Path& path, engine::Vec3 point) const;
  void AddWalkingTail(Path& path, engine::Vec3 destination) const;
  Path WalkRoundThings(const Path& path) const;
  Path KeepOffWalls(const Path& path) const;
  Path StraightenInCorridors(const Path& path) const;
  Path RemoveStartPoints(const Path& path) const;
  Path RemoveStraightPoints(const Path& path) const;
  Path RoundCorners(const Path& path) const;
  Path SplitLongSegments(const Path& path) const;
  int PiecesOf(engine::Vec3 from, engine::Vec3 to) const;
  engine::Vec3 OnTheGround(engine::Vec3 point) const;

  engine::Ref<npc::PathHandler> _pathHandler;
  NavigationPathProcessingSettings _settings;
  GroundHeight _groundHeight;
  int _version = 0;
};

}  // namespace map
