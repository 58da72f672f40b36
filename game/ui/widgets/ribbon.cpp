/*
 * Makes the gradient strips behind banners and the turning rays behind precious things. Ribbon
 * puts a pair of colours on an image and adds edge and shadow, while Rays adds a graphic that
 * works out its triangles anew in each Draw.
 */
#include "game/ui/widgets/ribbon.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/pictures/painter.h"

namespace ui {
namespace {

using engine::Color;
using engine::Vec2;

class RaysGraphic : public engine::Graphic {
  void Draw(engine::Painter& painter, engine::Rect area) override {
    constexpr int kRays = 12;
    constexpr float kStep = 2 * engine::kPi / kRays, kSpeed = 0.25f;  // radians, and radians a second
    // The tips have no alpha, so a ray fades from the centre outwards. Their distance depends on
    // the width of the area alone.
    auto tip = [&](float angle) {
      return engine::UiPoint{
          area.Center() + Vec2(std::cos(angle), std::sin(angle)) * (area.width / 2), {}, color.WithAlpha(0)};
    };
    std::vector<engine::UiPoint> points;
    for (int i = 0; i < kRays; ++i) {
      // Unscaled time keeps the rays turning while the game's time stands still. A full turn takes
      // about 25 seconds.
      float angle = float(i) * kStep - engine::TheClock().UnscaledTime() * kSpeed;
      // Half a step makes a ray 15 degrees wide, with a gap of 15 degrees before the next.
      points.insert(points.end(), {{area.Center(), {}, color}, tip(angle), tip(angle + kStep / 2)});
    }
    painter.Triangles(points, nullptr);
  }
};

}  // namespace

const RibbonColors RibbonColors::kPolice{Color::Hex(0x1B3796), Color::Hex(0x4E9BFF)};
const RibbonColors RibbonColors::kDanger{Color::Hex(0x9E1B3C), Color::Hex(0xFF6A4D)};
const RibbonColors RibbonColors::kSuccess{Color::Hex(0x1B8F68), Color::Hex(0x86D94F)};
const RibbonColors RibbonColors::kGold{Color::Hex(0xEE7420), Color::Hex(0xFFCE3D)};

void RibbonColors::PutOn(engine::Image& image) const {
  image.hasGradient = true;
  image.color = dark;
  image.gradient = light;
}

engine::make::Element Ribbon(const RibbonColors& colors, float radius, engine::Padding margins) {
  // The colours and radius are captured by copy, so building the element does not depend on the
  // caller's objects.
  return engine::make::Picture("Ribbon", 0, 0).Fill(margins).Do([colors, radius](engine::Node& node) {
    auto& image = node.Require<engine::Image>();
    colors.PutOn(image);
    image.radius = radius;
    image.border = 6;
    image.borderColor = Color::Hex(0xFDFBF4);
    image.shadow = 32;
    image.shadowColor = {0.02f, 0.04f, 0.1f, 0.5f};
  });
}

engine::make::Element Rays(float size, Color color) {
  return engine::make::Element("Rays").Size(size, size).Center().Component<RaysGraphic>().Tint(color);
}

}  // namespace ui
