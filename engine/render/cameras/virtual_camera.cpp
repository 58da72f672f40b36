#include "engine/render/cameras/virtual_camera.h"

#include <algorithm>
#include <vector>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"

namespace engine {
namespace {
// In the order in which they were switched on.
std::vector<VirtualCamera*>& Active() {
  static std::vector<VirtualCamera*> active;
  return active;
}
}  // namespace

Pose VirtualCamera::GetPose() const { return {GetNode().Position(), GetNode().Rotation()}; }
VirtualCamera* VirtualCamera::Live() { return Active().empty() ? nullptr : Active().back(); }
void VirtualCamera::OnEnabled() { Active().push_back(this); }
void VirtualCamera::OnDisabled() { std::erase(Active(), this); }

Camera& CameraBrain::OutputCamera() const { return GetNode().Require<Camera>(); }

void CameraBrain::ManualUpdate() {
  VirtualCamera* live = VirtualCamera::Live();
  if (!live) return;
  live->Advance(TheClock().DeltaTime());
  Pose pose = live->GetPose();
  GetNode().SetPose(pose.position, pose.rotation);
  Camera& camera = OutputCamera();
  camera.fieldOfView = live->fieldOfView;
  camera.subject = live->subject, camera.subjectRadius = live->subjectRadius;
}

}  // namespace engine
