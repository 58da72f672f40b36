#pragma once
// Poses a figure that has no mind of its own: the player's body, a driver, a passenger, a model in the shop.
// Sits beside the figure's animator. Over what that plays it lays, in this order, the pose of another figure
// and what its rig asks for.

#include "engine/anim/ik.h"
#include "engine/scene/component.h"

namespace npc {
class PersonAnimator;
class Skeleton;
}  // namespace npc

namespace player {

class RigUniversal;

class RiggedActor : public engine::Component {
 public:
  static constexpr int Driving = 0, Falling = 1, Idle = 3, Showcase = 4;  // loops
  static constexpr float VelocitySmooth = 0.2f;                           // seconds

  engine::Ref<engine::Node> character;  // what is moved onto the rig; empty: its own node

  void SetRig(RigUniversal& rig);
  void UnsetRig();
  RigUniversal* Rig() const { return _rig.Get(); }
  void SetRigWeight(float weight) { _rigWeight = weight; }  // how firmly hands and feet hold on, 0 to 1

  // Stands where the figure below `root` stands, and takes its pose from now on.
  void SetPoseRoot(engine::Node& root, float weight);
  void SetPoseWeight(float weight) { _poseWeight = weight; }
  float PoseWeight() const { return _poseWeight; }

  void DrivingLoop() { SetLoopIndex(Driving); }
  void FallingLoop() { SetLoopIndex(Falling); }
  void IdleLoop() { SetLoopIndex(Idle); }
  void ShowcaseLoop() { SetLoopIndex(Showcase); }
  void SetLoopIndex(int index);
  void StopAnimation();
  void PlayAnimation();
  void SetMovementVelocity(float x, float z);  // m/s to the right and forwards; call it every frame

  void OnLateUpdate() override;

 private:
  engine::Node& Character() const { return character ? *character : GetNode(); }
  npc::PersonAnimator* Animator();
  npc::Skeleton* Bones();
  void Follow();

  engine::Ref<npc::PersonAnimator> _animator;
  engine::Ref<npc::Skeleton> _skeleton;
  engine::Ref<RigUniversal> _rig;
  engine::PoseCopy _poser;
  float _rigWeight = 0, _poseWeight = 0;
  float _ducks = 0;  // m, so that his hat fits under the roof
  engine::Vec3 _lastPosition;
  engine::Vec2 _currentVelocity, _velocityRef;
};

}  // namespace player
