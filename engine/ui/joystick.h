#pragma once
// A stick under the thumb.

#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace engine {

class Box;

class Joystick : public Component, public PointerHandler {
 public:
  Ref<Box> base, knob;    // the ring, and what the thumb moves within it
  float radius = 110;     // units: how far the knob goes
  float deadZone = 0.1f;  // share of the radius
  bool follows = true;    // the ring comes to where the thumb lands
  bool takesKeys = true;  // while no thumb holds it, the keys and the gamepad's left stick move it

  Vec2 Direction() const { return _direction; }  // each side -1 to 1, at most 1 long
  void Recentre();                               // lets go of the thumb
  bool IsHeld() const { return _finger >= 0; }

  Vec2 DragWays() const override { return kAllWays; }
  void OnPointerDown(const Pointer&) override;
  void OnPointerUp(const Pointer&) override;
  void OnDrag(const Pointer&) override;
  void OnUpdate() override;
  void OnDisabled() override;
  int UpdateOrder() const override { return -100; }  // before those who read it

 private:
  void Follow(Vec2 screen);
  Vec2 _direction, _home;
  int _finger = -1;
};

}  // namespace engine
