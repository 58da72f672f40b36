#pragma once
// A control that steps aside to make room for another. Stands beside its Box.

#include "engine/scene/node.h"
#include "engine/ui/box.h"

namespace ui {

class ShiftableControl : public engine::Component {
 public:
  explicit ShiftableControl(engine::Vec2 shiftOffset) : _shiftOffset(shiftOffset) {}

  void SetShifted(bool shifted) {
    if (std::exchange(_isShifted, shifted) == shifted) return;
    auto& box = GetNode().Require<engine::Box>();
    box.SetPosition(box.Position() + (shifted ? _shiftOffset : -_shiftOffset));
  }

 private:
  engine::Vec2 _shiftOffset;
  bool _isShifted = false;
};

}  // namespace ui
