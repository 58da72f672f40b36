#include "game/ui/preview/unite_swipe_controller.h"

namespace ui {

void UniteSwipeController::OnPointerDown(const engine::Pointer&) {
  _isPointerDown = true;
  OnPointerDownEvent();
  OnPointerDeltaEvent({});
}

void UniteSwipeController::OnDrag(const engine::Pointer& pointer) {
  if (_isPointerDown) OnPointerDeltaEvent(pointer.delta);
}

void UniteSwipeController::OnPointerUp(const engine::Pointer&) {
  _isPointerDown = false;
  OnPointerDeltaEvent({});
  OnPointerUpEvent();
}

}  // namespace ui
