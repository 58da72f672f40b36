/*
 * Moves a point towards a spot just below the top of the character's capsule, by a share of the
 * way in each frame or all at once.
 */
#include "game/player/camera/set_camera_reference_position.h"

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace player {

using engine::Vec3;

Vec3 SetCameraReferencePosition::Target() const {
  const engine::CharacterCapsule& capsule = GetNode().Require<engine::CharacterCapsule>();
  return GetNode().Position() + Vec3::Up() * (capsule.Height() / 2 - kBelowTop);
}

void SetCameraReferencePosition::SetPosition() {
  if (!cameraReference) return;
  // A frame of 0.02 s covers half of the way. From 0.04 s on the clamp holds the share at 1, so a
  // slow frame cannot overshoot.
  float share = engine::Clamp01(engine::TheClock().DeltaTime() * kFollow);
  cameraReference->SetPosition(Vec3::Lerp(cameraReference->Position(), Target(), share));
}

void SetCameraReferencePosition::Snap() {
  if (cameraReference) cameraReference->SetPosition(Target());
}

}  // namespace player
