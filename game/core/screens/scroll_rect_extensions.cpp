#include "game/core/screens/scroll_rect_extensions.h"

#include "engine/engine.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"

namespace core {

using engine::Vec2;

Vec2 ScrollRectExtensions::GetSnapPosition(const engine::ScrollView& view, engine::Box& child) {
  engine::TheUi().ForceLayout();
  return view.SnapPosition(child);
}
Vec2 ScrollRectExtensions::GetSnapHorizontalPosition(const engine::ScrollView& view, engine::Box& child) {
  return {GetSnapPosition(view, child).x, 0};
}
Vec2 ScrollRectExtensions::GetSnapVerticalPosition(const engine::ScrollView& view, engine::Box& child) {
  return {0, GetSnapPosition(view, child).y};
}

}  // namespace core
