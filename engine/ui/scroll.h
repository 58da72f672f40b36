#pragma once
// A window onto a longer content that a finger, the wheel or a call moves.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace engine {

class Box;

class ScrollView : public Component, public PointerHandler {
 public:
  enum class Movement { Free, Elastic, Clamped };  // past the ends: on and on, with a spring, not at all
  Ref<Box> content;                                // a child of the box that masks it
  bool horizontal = false, vertical = true;
  Movement movement = Movement::Elastic;
  Event<Vec2> OnScrolled;  // the new normalised position

  // 0 is the left and the bottom, 1 the right and the top.
  Vec2 Normalized() const;
  void SetNormalized(Vec2 share);
  void ScrollTo(Box& child, bool atOnce = false);
  // The content position that brings the child to the view's pivot.
  Vec2 SnapPosition(Box& child) const;
  void StopMovement() { _speed = {}; }
  Vec2 ViewSize() const;
  Vec2 ContentSize() const;

  Vec2 DragWays() const override { return {float(horizontal), float(vertical)}; }
  void OnPointerDown(const Pointer&) override;
  void OnDragBegin(const Pointer&) override;
  void OnDrag(const Pointer&) override;
  void OnDragEnd(const Pointer&) override;
  void OnWheel(float steps) override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  Vec2 Overshoot(Vec2 position) const;  // how far past its ends the content would be there
  void MoveTo(Vec2 position);
  Vec2 _speed, _target;
  bool _dragging = false, _gliding = false;
};

}  // namespace engine
