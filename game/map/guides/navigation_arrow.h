#pragma once
// The arrow that floats before the camera and points at the target.

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace player {
class PlayerHandler;
}  // namespace player

namespace map {

class NavigationArrow : public engine::Component {
 public:
  static constexpr float UpScaleDuration = 0.3f, DownScaleDuration = 0.2f;  // seconds

  engine::Vec3 walkingModeOffset, drivingModeOffset;  // metres to the camera's right, up and forward
  // Made for a distance of 1 m, and scaled so that it looks the same at any offset.
  engine::Ref<engine::Node> model;

  void Init(player::PlayerHandler& playerHandler) { _playerHandler = &playerHandler; }
  engine::Node* ActiveTarget() const { return _activeTarget.Get(); }
  // Grows in for a target, and shrinks away for none.
  void Animate(engine::Node* target);
  void SetTarget(engine::Node* target) { Animate(target); }
  void LateUpdateFrame();

  // Right ahead of him it would hide the very person to whom it leads, or the name over the gate that he drives at: it
  // makes room where those are near enough. 1 is its full size. Both ways are the eye's.
  static float SizeBefore(engine::Vec3 toTarget, engine::Vec3 toArrow, bool drives);
  // It hangs above the eye: tipped towards it, it reads like a sign, with "ahead" upwards. How high the target lies
  // doesn't matter: an arrow to a roof behind him would be seen end-on.
  static engine::Quat Lean(engine::Vec3 way, engine::Vec3 right);

 private:
  player::PlayerHandler* _playerHandler = nullptr;
  engine::Ref<engine::Node> _activeTarget;
  engine::Ref<engine::Node> _followed;  // until it has shrunk away
  engine::Tween _scaling;
};

}  // namespace map
