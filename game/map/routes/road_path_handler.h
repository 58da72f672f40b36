#pragma once
// Finds one route along the roads: over the mesh to a road, along the graph, and over the mesh to the target. People on
// foot keep to the pavements where these lead there.

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace npc {
class PathHandler;
}  // namespace npc

namespace map {

// Made for one request; it keeps itself alive until it has answered.
class RoadPathHandler : public std::enable_shared_from_this<RoadPathHandler> {
 public:
  using Path = std::vector<engine::Vec3>;
  static constexpr float MaxSearchDistanceOnNavmesh = 10;  // metres
  static constexpr float MultiplierDistancePlayerToTarget = 0.85f, MultiplierRoadPath = 0.5f;

  explicit RoadPathHandler(npc::PathHandler& pathHandler) : _pathHandler(pathHandler) {}

  bool IsNotWalkable(engine::Vec3 position, bool isDriver);
  bool IsNotWalkableArea(engine::Vec3 position) const;  // no mesh of his kind is near
  // Answers at once or in a later frame; with nothing when there is no such route, or the roads are not worth it.
  // With `roadNodesOnly` it is neither trimmed nor judged.
  void GetPath(engine::Vec3 player, engine::Vec3 target, bool isDriver, std::function<void(Path)> onCompleted,
               bool roadNodesOnly);
  // False when one of the two is farther from a road than from the other.
  bool TryFindNearestRoadPositions(engine::Vec3 player, engine::Vec3 target, engine::Vec3& nearPlayer,
                                   engine::Vec3& nearTarget) const;

 private:
  void Search(std::function<void(Path)> onCompleted, bool roadNodesOnly);
  std::optional<engine::Vec3> PavementBeside(std::optional<engine::Vec3> road, engine::Vec3 position) const;
  Path Stretch(engine::Vec3 from, engine::Vec3 to) const;  // over the mesh; empty when it has none
  Path Optimize(Path road);
  void JoinLater(Path& road);
  void LeaveEarlier(Path& road);
  void KeepRight(Path& road);
  Path Joined(const Path& road) const;

  npc::PathHandler& _pathHandler;
  engine::Vec3 _player, _target;
  bool _isDriver = false, _isOnPavement = false;
  Path _playerToRoad, _roadToTarget;
};

}  // namespace map
