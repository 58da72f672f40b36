#include "game/map/radar/radar_map_view.h"

#include "engine/app/window.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"

namespace map {
namespace {

std::vector<const engine::Touch*> FingersDown() {
  std::vector<const engine::Touch*> fingers;
  for (const engine::Touch& touch : engine::TheInput().Touches()) {
    if (!touch.isLook && !touch.IsOver()) fingers.push_back(&touch);
  }
  return fingers;
}

}  // namespace

// From where the finger came down, so that the way it took to count as a drag is not lost.
void RadarMapView::OnDragBegin(const engine::Pointer& pointer) { _draggedTo = pointer.start; }

void RadarMapView::OnDrag(const engine::Pointer& pointer) {
  engine::Vec2 from = std::exchange(_draggedTo, pointer.position);
  if (_isPanBlockedByZoom || FingersDown().size() > 1) return;
  auto& box = GetNode().Require<engine::Box>();
  PanRequestedEvent(box.FromScreen(pointer.position) - box.FromScreen(from));
}

// A tap that wobbled.
void RadarMapView::OnDragEnd(const engine::Pointer& pointer) {
  constexpr float kWobble = 20;  // units
  auto& box = GetNode().Require<engine::Box>();
  float way = engine::Vec2::Distance(box.FromScreen(pointer.position), box.FromScreen(pointer.start));
  if (way < kWobble && !_isPanBlockedByZoom) OnPointerClick(pointer);
}

void RadarMapView::OnUpdate() {
  std::vector<const engine::Touch*> fingers = FingersDown();
  if (fingers.empty()) _isPanBlockedByZoom = false;
  if (fingers.size() != 2) return;
  _isPanBlockedByZoom = true;
  const engine::Touch &a = *fingers[0], &b = *fingers[1];
  float spread = engine::Vec2::Distance(a.position, b.position) -
                 engine::Vec2::Distance(a.position - a.delta, b.position - b.delta);
  float dpi = engine::TheWindow().Dpi();
  ZoomRequestedEvent(spread / (dpi > 0 ? dpi : DefaultDpi) * ZoomPerInch);
}

}  // namespace map
