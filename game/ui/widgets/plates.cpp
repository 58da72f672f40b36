/*
 * Sets up plates with chosen round corners, a ring that shows progress, an outline that limits
 * touches, and image gradients. The ring takes its two colours through hue, saturation and value,
 * mixes them there and converts back for the image. The touch filter is put on the box while its
 * component is enabled, and asks the same polygon test as the direct screen query.
 */
#include "game/ui/widgets/plates.h"

#include "engine/scene/node.h"
#include "engine/ui/box.h"

namespace ui {
namespace {

using engine::Color;
using engine::Vec2;
using engine::Vec3;

// Hue (0 to 6), saturation, value.
Vec3 ToHsv(Color c) {
  float high = std::max({c.r, c.g, c.b}), span = high - std::min({c.r, c.g, c.b});
  // A grey has no hue, and its span of zero must not reach the divisions below. Black leaves here
  // too.
  if (span <= 0) return {0, 0, high};
  float hue = high == c.r   ? (c.g - c.b) / span
              : high == c.g ? 2 + (c.b - c.r) / span
                            : 4 + (c.r - c.g) / span;
  // Red with some blue gives a hue below zero: (1, 0, 0.5) gives -0.5, which wraps to 5.5.
  return {engine::Repeat(hue, 6), span / high, high};
}

Color FromHsv(Vec3 hsv) {
  // For a full yellow, (1, 1, 1), red gets k = 0 and green k = 4, so both stay at 1; blue gets k =
  // 2 and falls to 0.
  auto channel = [&](float start) {
    float k = engine::Repeat(start + hsv.x, 6);
    return hsv.z * (1 - hsv.y * engine::Clamp01(std::min(k, 4 - k)));
  };
  return {channel(5), channel(3), channel(1)};
}

}  // namespace

RoundedRectGraphic::RoundedRectGraphic() {
  radius = 6;
  borderColor = {1, 1, 1, 0.2f};
}

void RoundedRectGraphic::SetCorners(bool topLeft, bool topRight, bool bottomRight, bool bottomLeft) {
  roundCorners[0] = topLeft;
  roundCorners[1] = topRight;
  roundCorners[2] = bottomRight;
  roundCorners[3] = bottomLeft;
}

RadialProgressView::RadialProgressView(engine::Image& fill) : _fill(fill) {
  fill.filling = engine::Image::Filling::Radial;
}

void RadialProgressView::SetProgress(float progress) {
  _fill->fill = 1 - progress;
  // The hue is mixed as a plain number: red is 0 and green is 2, so halfway gives 1, yellow. Alpha
  // is not carried through.
  _fill->color = FromHsv(Vec3::Lerp(ToHsv(startColor), ToHsv(endColor), progress));
}

void RadialProgressView::SetVisible(bool visible) { GetNode().SetActive(visible); }

bool Collider2DRaycastFilter::IsRaycastLocationValid(Vec2 screenPoint) const {
  return Contains(GetNode().Require<engine::Box>().FromScreen(screenPoint));
}

void Collider2DRaycastFilter::OnEnabled() {
  // The filter holds this, so OnDisabled has to take it off the box again.
  GetNode().Require<engine::Box>().touchFilter = [this](Vec2 point) { return Contains(point); };
}
void Collider2DRaycastFilter::OnDisabled() {
  if (auto* box = GetNode().GetComponent<engine::Box>()) box->touchFilter = nullptr;
}

// Inside, a line to the right crosses the outline an odd number of times.
bool Collider2DRaycastFilter::Contains(Vec2 point) const {
  bool inside = false;
  for (size_t i = 0; i < receiverCollider.size(); ++i) {
    Vec2 a = receiverCollider[i], b = receiverCollider[(i + 1) % receiverCollider.size()];
    // Counting just one end as above lets a corner shared by two edges count once, and skips level
    // edges, whose height would be a zero divisor.
    if ((a.y > point.y) == (b.y > point.y)) continue;
    if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) inside = !inside;
  }
  return inside;
}

void UIGradientExtensions::SetGradient(engine::Image& image, const GradientDesign& design) {
  image.hasGradient = true;
  image.color = design.leftColor;
  image.gradient = design.rightColor;
  image.gradientAngle = design.direction;
  image.gradientOffset = design.offset;
}

}  // namespace ui
