#pragma once
// One marker of the compass: over its target, or at the screen's edge with a pointer. It glides from one to the other.

#include <limits>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "game/core/screens/screen_utils.h"

namespace engine {
class Box;
class CanvasGroup;
class Label;
}  // namespace engine

namespace map {

// What the markers keep clear of, in the screen's pixels. Made anew for each frame.
struct MarkerRoom {
  MarkerRoom();
  std::vector<engine::Rect> inTheMiddle, atTheSides;  // parts of the display; the former at the lower edge
  std::vector<engine::Vec2> markers;                  // the middles of those with a nearer target
};

class CompassPosition : public engine::Component {
 public:
  // Shares of the gap closed in 1/60 s.
  static constexpr float IconMovingSmooth = 0.05f, PointerRotationSmooth = 0.05f;
  static constexpr float ContainerPositionSmooth = 0.1f, AlphaSmooth = 0.05f;
  static constexpr float PositionSnapDistance = 0.1f, NormalizedSnapDistance = 0.001f;

  engine::Ref<engine::Box> container, icon;
  engine::Ref<engine::Node> pointer;
  engine::Ref<engine::Label> distanceTitle;
  engine::Ref<engine::CanvasGroup> canvasGroup;

  void SetHideCloseup(bool hide, float alphaPercent) {
    _hideCloseup = hide, _hideOnAlphaPercent = alphaPercent;
  }
  // Unseen within the first; whole after the second more. Metres.
  void SetDistance(float minDistance, float falloffDistance) {
    _minDistance = minDistance, _falloffDistance = falloffDistance;
  }
  // Whole up to the last distance; it then shrinks to the size over the middle one.
  void SetSizeParams(float minSize, float minSizeDistance, float maxSizeDistance);
  // Takes its place in the room.
  void SetData(const engine::Camera& camera, const core::FrustumIntersection& record, MarkerRoom& room);
  void SetIconPosition(engine::Vec2 pivot) { _pivot = pivot; }
  void SetPointerAngle(float degrees) { _angle = degrees; }

  void OnEnabled() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1100; }  // after the compass

 private:
  engine::Vec2 _position, _pivot{0.5f, 0.5f};
  float _angle = 0, _shownAngle = 0, _alpha = 0, _size = 1;
  int _displayedDistance = std::numeric_limits<int>::min();
  float _minDistance = 0, _falloffDistance = 1;
  bool _hideCloseup = false;
  float _hideOnAlphaPercent = 0;
  float _minSize = 1, _minSizeDistance = 1, _maxSizeDistance = 0;
  bool _isPlaced = false, _isAtEdge = false;
  float _sideBehind = 1;  // on which it passes the gauges when its target lies behind him: 1 right, -1 left
};

}  // namespace map
