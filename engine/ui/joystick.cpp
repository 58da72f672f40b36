/*
 * Turns the drag of one finger, or the key axes while no finger holds it, into a direction. A
 * press claims the finger and may bring the ring to it, Follow sets knob and direction on press
 * and drag, and Recentre undoes the hold on release or disabling.
 */
#include "engine/ui/joystick.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"

namespace engine {

void Joystick::OnPointerDown(const Pointer& pointer) {
  if (_finger >= 0 || !base) return;
  _finger = pointer.id;
  if (follows) {
    _home = base->Position();
    Box& area = *base->ParentBox();
    Rect frame = area.LocalRect(), ring = base->LocalRect();
    Vec2 at = area.FromScreen(pointer.position);
    // All of the ring stays in its area.
    at.x = Clamp(at.x, frame.x + ring.width / 2,
                 std::max(frame.x + ring.width / 2, frame.Right() - ring.width / 2));
    at.y = Clamp(at.y, frame.y + ring.height / 2,
                 std::max(frame.y + ring.height / 2, frame.Top() - ring.height / 2));
    Vec3 now = base->GetNode().LocalPosition();
    // The ring's middle in its area. The ring moves by the distance from there to the thumb, so
    // its pivot and anchors don't matter.
    Vec2 middle(now.x + ring.Center().x, now.y + ring.Center().y);
    base->SetPosition(_home + at - middle);
  }
  Follow(pointer.position);
}
void Joystick::OnDrag(const Pointer& pointer) {
  if (pointer.id == _finger) Follow(pointer.position);
}
void Joystick::OnPointerUp(const Pointer& pointer) {
  if (pointer.id == _finger) Recentre();
}
void Joystick::OnDisabled() { Recentre(); }

void Joystick::OnUpdate() {
  if (!takesKeys || _finger >= 0) return;
  Vec2 keys(TheInput().Axis("Horizontal"), TheInput().Axis("Vertical"));
  if (float length = keys.Length(); length > 1) keys = keys / length;
  if (keys == _direction) return;
  _direction = keys;
  if (knob) knob->SetPosition(keys * radius);
}

void Joystick::Follow(Vec2 screen) {
  Vec2 way = (base->FromScreen(screen) - base->LocalRect().Center()) / radius;
  float length = way.Length();
  if (length > 1) way = way / length;
  if (knob) knob->SetPosition(way * radius);
  length = std::min(length, 1.0f);
  // Rescaled so that the direction grows from 0 at the edge of the dead zone without a jump: with
  // 0.1, a length of 0.55 gives 0.45 / 0.9 = 0.5.
  _direction = length <= deadZone ? Vec2() : way.Normalized() * ((length - deadZone) / (1 - deadZone));
}

void Joystick::Recentre() {
  // _home is set by a press, so it counts only while a finger is held.
  if (_finger >= 0 && follows && base) base->SetPosition(_home);
  _finger = -1;
  _direction = {};
  if (knob) knob->SetPosition({});
}

}  // namespace engine
