#pragma once
// Shapes of the interface that are more than a plain panel.

#include <vector>

#include "engine/ui/graphic.h"

namespace ui {

// A plate of which only some corners are round. `border` and `borderColor` are its edge.
class RoundedRectGraphic : public engine::Image {
 public:
  RoundedRectGraphic();
  void SetCorners(bool topLeft, bool topRight, bool bottomRight, bool bottomLeft);
};

// A ring that empties as the progress grows, and turns from one colour to the other through the hues between.
class RadialProgressView : public engine::Component {
 public:
  explicit RadialProgressView(engine::Image& fill);
  engine::Color startColor{1, 0, 0}, endColor{0, 1, 0};

  void SetProgress(float progress);  // 0 to 1
  void SetVisible(bool visible);

 private:
  engine::Ref<engine::Image> _fill;
};

// Lets its box be touched only inside an outline, given in units around the box's pivot.
class Collider2DRaycastFilter : public engine::Component {
 public:
  explicit Collider2DRaycastFilter(std::vector<engine::Vec2> outline)
      : receiverCollider(std::move(outline)) {}
  std::vector<engine::Vec2> receiverCollider;

  bool IsRaycastLocationValid(engine::Vec2 screenPoint) const;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool Contains(engine::Vec2 point) const;
};

struct GradientDesign {
  float direction = 90;  // degrees, as Image::gradientAngle: 90 runs from left to right
  engine::Color leftColor, rightColor;
  float offset = 0;
};

struct UIGradientExtensions {
  static void SetGradient(engine::Image& image, const GradientDesign& design);
};

}  // namespace ui
