/*
 * Runs a shake on a child node and copies that node's world position to the camera late in the
 * frame.
 */
#include "game/player/camera/sway/camera_shake.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/scene/node.h"

namespace player {

void CameraShake::OnCreated() { _offset = engine::Node::Create("Shake", &GetNode()); }

void CameraShake::Shake(float metres, float seconds) {
  const float now = engine::TheClock().Time();
  // Compares what is left of the old shake, multiplied out to avoid a division. If 0.2 m over 1 s
  // has 0.5 s to go, it counts as 0.1: a new shake of 0.05 m is dropped, one of 0.15 m takes over.
  if (metres * (_end - _start) < _metres * (_end - now)) return;
  _metres = metres, _start = now, _end = now + seconds;
  _shaking.Stop();
  _shaking = engine::TweenShake(*_offset, {}, engine::Vec3::One() * metres, {.duration = seconds});
}

void CameraShake::OnLateUpdate() {
  // The child hangs below this node, so the camera must be put back in its place in each frame, or
  // the offsets would add up.
  if (_shaking.IsRunning() && engine::VirtualCamera::Live()) GetNode().SetPosition(_offset->Position());
}

}  // namespace player
