#pragma once

#include "engine/math/vec.h"

namespace engine {
class Box;
class ScrollView;
}  // namespace engine

namespace core {

// Where to put a scrolled content so that the child lies at the view's pivot.
class ScrollRectExtensions {
 public:
  static engine::Vec2 GetSnapPosition(const engine::ScrollView& view, engine::Box& child);
  static engine::Vec2 GetSnapHorizontalPosition(const engine::ScrollView& view, engine::Box& child);
  static engine::Vec2 GetSnapVerticalPosition(const engine::ScrollView& view, engine::Box& child);
};

}  // namespace core
