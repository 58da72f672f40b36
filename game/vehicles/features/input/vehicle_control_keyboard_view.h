#pragma once
// Driving with keys or a gamepad; content/input/keys.json names them. A value is written only while its key is
// held and once more when it is let go, so fingers on the screen work beside it.

#include "engine/scene/component.h"

namespace vehicles {

class VehicleControlKeyboardView : public engine::Component {
 public:
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  struct Held {
    float vertical = 0, horizontal = 0, horizontalAir = 0, verticalSecondary = 0, horizontalSecondary = 0;
    bool secondaryFire = false, braking = false, shifting = false, speedUp = false, speedDown = false;
  };
  static Held ReadHeldKeys(bool isOnPlane);
  void WriteHeld(const Held& now);
  void ReadCommands(bool isOnPlane);

  Held _held;  // what the keys said in the frame before
  int _enabledInFrame = 0;
};

}  // namespace vehicles
