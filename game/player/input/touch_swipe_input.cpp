#include "game/player/input/touch_swipe_input.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/ui.h"
#include "game/player/input/keyboard_input.h"
#include "game/player/input/player_input_manager.h"
#include "game/scene/markers/view.h"

namespace player {

using engine::Touch;
using engine::TouchPhase;

constexpr float kFollow = 25;  // share of the way to the finger's speed a second
// The look counts the pixels of a frame of this length: a slow machine turns as far for the same swipe.
constexpr float kTunedFrame = 1.0f / 60;  // seconds

void TouchSwipeInput::OnCreated() {
  _inputManager = GetNode().GetInParents<InputManager>();
  _inputManager->onResetInput.Add(this, &TouchSwipeInput::OnResetInput);
}

void TouchSwipeInput::OnResetInput() {
  _myTouch = {};
  _cameraControlAreaTouchId = -1;
  _input = {};
}

void TouchSwipeInput::OnUpdate() {
  GetTouchInput();
  _inputManager->CameraInput = _input + StickInput();
}

// Gently pushed it aims finely.
engine::Vec2 TouchSwipeInput::StickInput() const {
  constexpr engine::Vec2 kFull(10, 18);  // as a swipe of so many pixels a frame: up, and to the side
  const engine::Vec2 stick = engine::TheInput().RightStick();
  if (stick == engine::Vec2() || !IsMovedByKeys()) return {};
  return engine::Vec2(stick.y, stick.x) * kFull * stick.Length();
}

void TouchSwipeInput::GetTouchInput() {
  float screenHalf = engine::TheUi().ScreenSize().x / 2;
  for (const Touch& touch : engine::TheInput().Touches()) {
    // The captured mouse takes over from the click that captured it, and goes on after a reset or a finger.
    const Touch* mine = engine::TheInput().FindTouch(_cameraControlAreaTouchId);
    const bool isFree = _cameraControlAreaTouchId < 0, hasBegun = touch.phase == TouchPhase::Began;
    const bool mayBegin = isFree || (hasBegun && mine && mine->isLook);
    const bool begins = touch.isLook
                            ? isFree || hasBegun
                            : mayBegin && touch.start.x >= screenHalf && scene::UIView::ComesToGame(touch);
    if (begins) _cameraControlAreaTouchId = touch.id;
    const bool isMine = touch.id == _cameraControlAreaTouchId;
    switch (touch.phase) {
      case TouchPhase::Began:
      case TouchPhase::Moved:
        if (isMine) _myTouch = touch;
        break;
      case TouchPhase::Stationary:
        if (touch.position.x >= screenHalf) _myTouch = {};
        break;
      case TouchPhase::Ended:
      case TouchPhase::Cancelled:
        if (isMine) {
          _cameraControlAreaTouchId = -1;
          _myTouch = {};
        }
        break;
    }
  }
  float seconds = engine::TheClock().DeltaTime();
  if (seconds <= 0) return;
  engine::Vec2 speed = _myTouch.delta * (kTunedFrame / seconds);
  float share = engine::Clamp01(seconds * kFollow);
  _input.y += (speed.x - _input.y) * share;
  _input.x += (speed.y - _input.x) * share;
}

}  // namespace player
