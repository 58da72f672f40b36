#pragma once
// Keeps a marker on the screen for each thing that it tracks.

#include <unordered_map>

#include "game/map/guides/compass_position.h"
#include "game/scene/objects/pool_handler.h"
#include "game/scene/objects/updatable.h"

namespace player {
class PlayerHandler;
}  // namespace player

namespace map {

class NavigationCompass : public engine::Component, public scene::ILateUpdatable {
 public:
  using Target = engine::Ref<engine::Node>;

  float positionMinDistance = 3, positionAlphaFalloffDistance = 20;  // metres
  float positionAlphaHidingPercent = 0.15f;
  float positionMinSize = 0.85f;
  float positionMinSizeDistance = 500, positionMaxSizeDistance = 300;  // metres
  std::string positionTemplate;
  engine::Ref<engine::Node> compassContainer;

  void Init(player::PlayerHandler& playerHandler);
  void AddListeners();
  void RemoveListeners();

  // The marker stops `radius` metres before the target. Null when that is tracked already.
  CompassPosition* CreatePosition(Target target, bool autoHide, float radius);
  void HidePosition(Target target) { SetHidden(target, true); }
  void ShowPosition(Target target) { SetHidden(target, false); }
  void RemovePosition(Target target);
  // While there is one, only its marker shows.
  void SetFocus(engine::Node* focus);
  const core::ScreenUtils::Tracked& GetIntersections() const { return _intersections; }
  void LateUpdateFrame() override;

 private:
  struct Marker {
    engine::Ref<scene::PooledItem<CompassPosition>> item;
    bool isHidden = false;
  };
  void SetHidden(Target target, bool hidden);
  void ApplyVisibility();
  void OnCameraChanged(engine::Camera* camera);

  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<engine::Camera> _camera;
  core::ScreenUtils::Tracked _intersections;
  std::unordered_map<Target, Marker> _positions;
  scene::PoolHandler<CompassPosition> _positionsPool;
  Target _focus;
};

}  // namespace map
