#include "game/ui/world/keeps_arrow_off.h"

#include <algorithm>

#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/text/label.h"

namespace ui {

float KeepsArrowOff::DistanceFrom(engine::Vec2 pixels, const engine::Camera& camera) {
  float nearest = 1e9f;
  for (const KeepsArrowOff* each : _active) {
    engine::Node& node = each->GetNode();
    if (camera.ToScreen(node.Position()).z <= 0) continue;  // behind him
    auto& box = node.Require<engine::Box>();
    const engine::Rect written = node.Require<engine::Label>().WrittenArea();
    const engine::Vec2 one = box.ToScreen({written.x, written.y}),
                       other = box.ToScreen({written.Right(), written.Top()});
    const auto [left, right] = std::minmax(one.x, other.x);
    const auto [bottom, top] = std::minmax(one.y, other.y);
    const engine::Vec2 inside(std::clamp(pixels.x, left, right), std::clamp(pixels.y, bottom, top));
    nearest = std::min(nearest, engine::Vec2::Distance(pixels, inside));
  }
  return nearest;
}

}  // namespace ui
