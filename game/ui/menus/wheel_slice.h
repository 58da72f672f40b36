#pragma once
// One slice of a wheel of buttons. Its box stands in the slice's middle, and only the slice itself is touched.

#include "engine/ui/make.h"

namespace ui {

class WheelSlice : public engine::Graphic {
 public:
  static constexpr float kInner = 80, kOuter = 288;  // units from the wheel's middle
  // For the middle of the wheel's box; the first of `count` is at the top, the others follow clockwise. It
  // comes with a Button, and what is put into it stands in a column.
  static engine::make::Element Make(std::string name, int index, int count);

  WheelSlice(float angle, float span) : _angle(angle), _span(span) {}
  float cooldown = 0;  // 0 to 1: so much of it is lit again while its button rests

 private:
  void Draw(engine::Painter& painter, engine::Rect area) override;
  std::vector<engine::Vec2> Arc(float radius) const;  // around the box's middle
  float _angle, _span;                                // radians, clockwise from the top
};

}  // namespace ui
