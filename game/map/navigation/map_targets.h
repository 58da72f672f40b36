#pragma once
// The markers of the navigator's targets, on the map and on the compass: at most one for each.

#include <memory>
#include <unordered_map>

#include "game/map/navigation/map_markers.h"
#include "game/map/navigation/target_options.h"

namespace map {

class NavigationCompass;

class MapTargets {
 public:
  struct Templates {  // their keys
    std::string searchingZoneWorld, searchingZoneUi, missionTargetUi;
  };
  MapTargets(NavigationCompass* compass, Templates templates);

  void Create(engine::Node& target, const TargetOptions& options);  // in place of one that it has
  void Release();
  void Release(engine::Ref<engine::Node> target);  // also of one that has been destroyed
  // False when it has no marker.
  bool Hide(engine::Node* target);
  bool Show(engine::Node* target);

 private:
  std::unique_ptr<IMapTarget> MakeSearchingZone(const engine::Node& target, const TargetOptions& options);
  std::unique_ptr<IMapTarget> MakeMarker(const engine::Node& target, const TargetOptions& options);
  MarkerIcon IconFor(const TargetOptions& options, const std::string& templateKey);

  scene::PoolHandler<WorldZone> _zones;
  scene::PoolHandler<RadarTargetBehaviour> _icons;
  std::unordered_map<engine::Ref<engine::Node>, std::unique_ptr<IMapTarget>> _markers;
  Templates _templates;
  engine::Ref<NavigationCompass> _compass;
};

}  // namespace map
