#pragma once
// The one place to ask where a person or a car can stand or go: on the navigation meshes, and on the graph of road
// and pavement nodes. Distances in metres.

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/nav/navigation.h"

namespace world {
class City;
struct RoadRules;
}  // namespace world

namespace npc {

class PathSettings;

// How a path over the middle of the road becomes a lane.
struct WaypointSettings {
  float WaypointDeviationChance = 0;  // of each point lying further to the right, 0 to 1
  float WaypointDeviation = 0;        // by at most so much
  float SimpleRoadHalfWidth = 0;      // from the middle of the road to that of the lane
};

class PathHandler : public engine::Tracked {
 public:
  using Path = std::vector<engine::Vec3>;
  using OnPath = std::function<void(Path)>;  // an empty one: there is no way

  static constexpr float TargetErrorMultiplier = 3;  // a goal may lie so many times further from the mesh
  static constexpr int MaxLongPathSegments = 8;
  static constexpr float MinLongPathProgress = 5;

  PathHandler(const world::City& city, const PathSettings& settings) : _city(city), _settings(settings) {}
  void Init();

  // --- on the meshes; at once. `maxErrorDistance` is how far from a point the mesh is looked for. ---
  static engine::AreaMask GroundAreaMask();  // neither water nor a boat's deck
  bool GetNearestPedestrianPosition(engine::Vec3 position, engine::Vec3& nearest,
                                    float maxErrorDistance) const;
  bool GetNearestGroundPedestrianPosition(engine::Vec3 position, engine::Vec3& nearest,
                                          float maxErrorDistance) const;
  bool GetNearestVehiclePosition(engine::Vec3 position, engine::Vec3& nearest, float maxErrorDistance) const;
  // A path that only gets near counts too.
  bool IsReachableByPedestrian(engine::Vec3 position, engine::Vec3 target, Path& path,
                               float maxErrorDistance) const;
  bool IsReachableByVehicle(engine::Vec3 position, engine::Vec3 target, Path& path,
                            float maxErrorDistance) const;
  // For further than one search reaches.
  bool TryCreateLongPedestrianPath(engine::Vec3 position, engine::Vec3 target, Path& path,
                                   float maxErrorDistance) const;
  bool TryCreateLongGroundPedestrianPath(engine::Vec3 position, engine::Vec3 target, Path& path,
                                         float maxErrorDistance) const;
  bool TryCreateLongVehiclePath(engine::Vec3 position, engine::Vec3 target, Path& path,
                                float maxErrorDistance) const;
  Path CreateNavMeshVehiclePath(engine::Vec3 position, engine::Vec3 target) const;

  // --- on the graph. Searches answer in a later frame, and not at all once the scene has ended. ---
  std::optional<engine::Vec3> GetNearestRoadNode(engine::Vec3 position) const;
  std::optional<engine::Vec3> GetNearestPavementNode(engine::Vec3 position) const;
  // Where a car can stand at the side of a road within `reach`, so far from its middle and headed as the traffic there.
  std::vector<engine::Pose> GetKerbs(engine::Vec3 position, float reach, float besideMiddle) const;
  void CreateRoadPath(engine::Vec3 position, engine::Vec3 target, OnPath onComplete,
                      bool roadNodesOnly = false);
  // A road path that the next one can be joined to: it neither begins nor ends at a junction, where the lane depends
  // on the turn. With a heading it sets out that way, unless that is a dead end.
  void CreateTrafficPath(engine::Vec3 position, engine::Vec3 heading, engine::Vec3 target, OnPath onComplete);
  Path Junctions() const;  // the road nodes at which streets meet or turn a corner
  // Never answers where there is no pavement at all. One that is shown to the player has few turns.
  void CreatePavementPath(engine::Vec3 position, engine::Vec3 target, OnPath onComplete,
                          bool isShown = false);
  // Onto the right-hand lane, without needless points, and with sharp corners rounded.
  static Path ProcessRoadPath(std::span<const engine::Vec3> waypoints, const WaypointSettings& lane);

 private:
  struct Filter {
    int agent = 0;
    engine::AreaMask areas = engine::kAllAreas;
  };
  static bool Snap(const Filter& filter, engine::Vec3 position, engine::Vec3& nearest, float distance);
  static bool SnapEnds(const Filter& filter, engine::Vec3& position, engine::Vec3& target, float distance);
  static bool IsReachable(const Filter& filter, engine::Vec3 position, engine::Vec3 target, Path& path,
                          float error);
  static bool TryCreateLongPath(const Filter& filter, engine::Vec3 position, engine::Vec3 target, Path& path,
                                float error);
  bool IsJunction(engine::Vec3 roadNode) const;
  std::optional<engine::Vec3> GetNearestNode(engine::Vec3 position, bool road) const;
  engine::Task<> Search(engine::Vec3 position, engine::Vec3 target, const world::RoadRules& rules,
                        OnPath onComplete);

  const world::City& _city;
  const PathSettings& _settings;
  Filter _humanoidFilter, _humanoidGroundFilter, _vehicleFilter;
};

}  // namespace npc
