#pragma once
// All input of the walking player comes together here: fingers, HUD buttons, keys and the mouse write into it, the
// movement, the camera, the weapons and the phone read it or listen to it.

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace player {

class InputManager : public engine::Component {
 public:
  engine::Event<> onTriggerPhoneDown, onTriggerPhoneUp, onJumpInputDown, onJumpInputUp, onCrouchInputDown,
      onCrouchInputUp, onInteractInputDown, onInteractInputUp, onVehicleEnterInputDown, onVehicleEnterInputUp,
      onFireInputDown, onFireInputUp, onADSInputDown, onADSInputUp, onThrowInputDown, onThrowInputUp,
      toggleInventoryUI, onReloadInputDown, onReloadInputUp, onResetInput;

  // True while held.
  bool TriggerPhone = false, Jump = false, Crouch = false, Interact = false, ThrowBody = false, Fire = false,
       Aim = false, Reload = false, EnterVehicle = false;

  // Of this frame: x looks up (above 0) and down, y turns.
  engine::Vec2 CameraInput;

  // Each raises its event first and sets its flag then: a listener still sees the state before.
  void TriggerPhoneDown() { Set(onTriggerPhoneDown, TriggerPhone, true); }
  void TriggerPhoneUp() { Set(onTriggerPhoneUp, TriggerPhone, false); }
  void JumpInputDown() { Set(onJumpInputDown, Jump, true); }
  void JumpInputUp() { Set(onJumpInputUp, Jump, false); }
  void CrouchInputDown() { Set(onCrouchInputDown, Crouch, true); }
  void CrouchInputUp() { Set(onCrouchInputUp, Crouch, false); }
  void InteractInputDown() { Set(onInteractInputDown, Interact, true); }
  void InteracInputUp() { Set(onInteractInputUp, Interact, false); }
  void EnterVehicleInputDown() { Set(onVehicleEnterInputDown, EnterVehicle, true); }
  void EnterVehicleInputUp() { Set(onVehicleEnterInputUp, EnterVehicle, false); }
  void FireInputDown() { Set(onFireInputDown, Fire, true); }
  void FireInputUp() { Set(onFireInputUp, Fire, false); }
  void ADSInputDown() { Set(onADSInputDown, Aim, true); }
  void ADSInputUp() { Set(onADSInputUp, Aim, false); }
  void ReloadInputDown() { Set(onReloadInputDown, Reload, true); }
  void ReloadInputUp() { Set(onReloadInputUp, Reload, false); }
  void ThrowBodyInputDown();
  void ThrowBodyInputUp();
  void ToggleInventoryUI() { toggleInventoryUI(); }

  // x to the right, y forward; turned round while the movement is inverted.
  engine::Vec2 MoveInput() const { return _invertedMovement ? _movementInput * -1 : _movementInput; }
  void SetMoveInput(engine::Vec2 input) { _movementInput = input; }
  void SetMovementInversion(bool inverted) { _invertedMovement = inverted; }
  float ThrowBodyDownDuration() const { return _throwDownDuration; }  // seconds that it was held last

  // Lets go of everything. Also whenever the game loses or gets the focus, and in every pause of the application.
  void ResetInput();

  void OnCreated() override;

 private:
  void Set(engine::Event<>& event, bool& flag, bool held) {
    event();
    flag = held;
  }
  void OnFocusOrPause(bool) { ResetInput(); }

  float _throwDownStartTime = 0, _throwDownDuration = 0;
  engine::Vec2 _movementInput;
  bool _invertedMovement = false;
};

}  // namespace player
