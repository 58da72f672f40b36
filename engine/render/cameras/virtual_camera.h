#pragma once
// Places to look from, and the one camera that goes where it is told. The virtual camera switched on last is live; when
// it is switched off, the one before it takes over.
//
//   node.AddComponent<VirtualCamera>().fieldOfView = 70;
//   cameraNode.AddComponent<CameraBrain>();     // beside a Camera
//   brain.ManualUpdate();                       // once a frame, after everything has moved

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class Camera;

class VirtualCamera : public Component {
 public:
  float fieldOfView = 60;  // degrees from bottom to top
  // What it is there to show; radius 0: nothing. Trees and posts that hide it are drawn see-through.
  Vec3 subject;
  float subjectRadius = 0;  // m

  // Once a frame while it is live, right before its pose is read. Seconds of game time.
  virtual void Advance(float /*seconds*/) {}
  // Where it looks from now.
  virtual Pose GetPose() const;

  static VirtualCamera* Live();  // null when there is none

  void OnEnabled() override;
  void OnDisabled() override;
};

class CameraBrain : public Component {
 public:
  Camera& OutputCamera() const;
  void ManualUpdate();
};

}  // namespace engine
