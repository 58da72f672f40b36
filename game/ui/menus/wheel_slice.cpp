/*
 * Builds one button of a wheel and draws it as a piece of a ring. Make turns the index into an
 * angle and puts the slice, a touch filter and the button on one node. Arc gives the points along
 * one radius, relative to the box's middle, and both the filter's outline and the bands in Draw
 * come from it, so the touched shape follows the drawn one.
 */
#include "game/ui/menus/wheel_slice.h"

#include "engine/ui/pictures/painter.h"
#include "game/ui/widgets/plates.h"

namespace ui {
namespace {

using engine::Vec2;

constexpr float kMiddle = 188;  // units from the wheel's middle to the slice's
constexpr float kHalfGap = 4;

Vec2 Way(float angle) { return {std::sin(angle), std::cos(angle)}; }

}  // namespace

engine::make::Element WheelSlice::Make(std::string name, int index, int count) {
  // With a count of 8, index 2 gets the angle kPi / 2, and its box stands at (188, 0), to the
  // right of the middle.
  float span = 2 * engine::kPi / float(count), angle = span * float(index);
  Vec2 at = Way(angle) * kMiddle;
  return engine::make::Column(0)
      .Named(std::move(name))
      .Size(2 * kOuter, 2 * kOuter)
      .Center(at.x, at.y)
      .Along(engine::LayoutGroup::Align::Center)
      .Across(engine::LayoutGroup::Align::Center)
      .Do([=](engine::Node& node) {
        auto& slice = node.AddComponent<WheelSlice>(angle, span);
        slice.blocksTouches = true;
        std::vector<Vec2> outline = slice.Arc(kOuter), inner = slice.Arc(kInner);
        // Out along the outer arc and back along the inner one: unreversed, the outline would
        // cross itself.
        outline.insert(outline.end(), inner.rbegin(), inner.rend());
        node.AddComponent<Collider2DRaycastFilter>(std::move(outline));
        node.AddComponent<engine::Button>().SetStyle(engine::TheLook().Button("card"));
      });
}

std::vector<Vec2> WheelSlice::Arc(float radius) const {
  constexpr int kSteps = 16;
  // An angle of kHalfGap / radius is the same 4 units on either arc (0.05 at 80, about 0.014 at
  // 288), so the gap between slices is as wide inside as outside.
  float half = _span / 2 - kHalfGap / radius;
  std::vector<Vec2> points;
  for (int i = 0; i <= kSteps; ++i) {
    points.push_back(Way(_angle + engine::Lerp(-half, half, float(i) / kSteps)) * radius -
                     Way(_angle) * kMiddle);
  }
  return points;
}

void WheelSlice::Draw(engine::Painter& painter, engine::Rect) {
  std::vector<engine::UiPoint> points;
  auto band = [&](float from, float to, engine::Color within, engine::Color without) {
    std::vector<Vec2> inner = Arc(from), outer = Arc(to);
    for (size_t i = 1; i < inner.size(); ++i) {
      engine::UiPoint a{inner[i - 1], {}, within}, b{outer[i - 1], {}, without};
      engine::UiPoint c{outer[i], {}, without}, d{inner[i], {}, within};
      points.insert(points.end(), {a, b, c, a, c, d});
    }
  };
  auto& button = GetNode().Require<engine::Button>();
  engine::Color lit = button.Style().over, face = button.IsInteractable() ? lit : lit * 0.5f;
  band(kInner, kOuter, face * 0.75f, face);
  band(kOuter, kOuter + 2, face, face.WithAlpha(0));
  // Drawn last, over the face: at a cooldown of 0.5 it reaches from 80 to 184.
  if (cooldown > 0) band(kInner, engine::Lerp(kInner, kOuter, cooldown), lit * 0.75f, lit);
  painter.Triangles(points, nullptr);
}

}  // namespace ui
