#pragma once
// The line on the ground from the player towards his target, and the marker that stands there. It finds a new way
// when he strays or changes between walking and driving.

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/map/routes/navigation_path_builder.h"

namespace engine {
class LineRenderer;
class Template;
}  // namespace engine
namespace player {
class PlayerHandler;
}  // namespace player

namespace map {

struct NavigationLineSettings {
  NavigationPathProcessingSettings processing;
  float recalculationInterval = 10;  // seconds at least between two ways for one who strays
  float deviationDistance = 30;      // metres from the route at which a driver has strayed
  float walkingDeviationDistance = 5;
  float destinationDistance = 8;         // metres from the target at which the line goes before a driver
  float walkingDestinationDistance = 3;  // ... and before somebody on foot, who has to find the door
  float previewDistance = 80;            // metres that are drawn
  int maxVisiblePoints = 32;
  float followSpeed = 12;  // how fast the drawn points follow, a second
  bool isRoadNavigation = true;
  engine::Template* destinationMarkerTemplate = nullptr;

  void ApplyDefaults();  // in place of what is 0 or less
  void Fields(engine::Archive& a);
};

class NavigationLineRenderer : public engine::Component {
 public:
  static constexpr float MarkerRayHeight = 2, MarkerRayDistance = 200;  // metres

  NavigationLineRenderer(engine::LineRenderer& line, NavigationLineSettings settings,
                         GroundHeight groundHeight);
  void Init(player::PlayerHandler& playerHandler, npc::PathHandler& pathHandler);

  void SetTarget(engine::Node* target);
  engine::Node* ActiveTarget() const { return _target.Get(); }
  engine::LineRenderer& LineRenderer() const;
  const std::vector<engine::Vec3>& Path() const { return _remainingPath; }  // from the player on

  void LateUpdateFrame();
  void OnDisabled() override { CancelBuild(); }

 private:
  void ShowDestinationMarker(engine::Vec3 position);
  void Recalculate();
  void CancelBuild();
  void OnPathBuilt(std::vector<engine::Vec3> points);
  void ClearPath();
  float RefreshRemainingPath(engine::Vec3 position);  // returns the metres from there to the route
  void RefreshVisiblePath();
  void SmoothRenderedPath();

  engine::Ref<engine::LineRenderer> _line;  // its points are what is drawn
  NavigationLineSettings _settings;
  GroundHeight _groundHeight;
  player::PlayerHandler* _playerHandler = nullptr;
  std::unique_ptr<NavigationPathBuilder> _builder;

  std::vector<engine::Vec3> _path, _remainingPath, _visiblePath;
  engine::Ref<engine::Node> _target, _destinationMarker;
  bool _isDriver = false, _isCalculating = false;
  float _recalculationTime = 0;  // seconds; counts down
};

}  // namespace map
