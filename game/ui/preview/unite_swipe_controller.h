#pragma once
// An area that tells how a finger or the mouse moves on it. What a drag means is up to those who listen.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace ui {

class UniteSwipeController : public engine::Component, public engine::PointerHandler {
 public:
  engine::Event<> OnPointerDownEvent, OnPointerUpEvent;
  engine::Event<engine::Vec2> OnPointerDeltaEvent;  // pixels of the screen; (0, 0) at a press and a release

  engine::Vec2 DragWays() const override { return kAllWays; }
  void OnPointerDown(const engine::Pointer&) override;
  void OnDrag(const engine::Pointer& pointer) override;
  void OnPointerUp(const engine::Pointer&) override;
  void OnEnabled() override { _isPointerDown = false; }

 private:
  bool _isPointerDown = false;
};

}  // namespace ui
