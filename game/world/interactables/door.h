#pragma once
// What the player opens and shuts by hand: doors that turn on their hinge and drawers that slide. The
// component sits on the part that moves, which is shut at first; with a kinematic body it pushes what stands
// in its way.

#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/player/i_interactable.h"

namespace world {

class MovingPart : public engine::Component, public player::IInteractable {
 public:
  float duration = 0.5f;  // seconds from shut to open
  core::EffectName openSound = core::EffectName::WoodDoorOpen, closeSound = core::EffectName::WoodDoorClose;

  void Interact() override;
  bool IsOpen() const { return _isOpen; }  // or on its way there

  void OnCreated() override;
  void OnFixedUpdate() override;

 protected:
  // Where it is at this share of its way, seen from where it is when shut.
  virtual engine::Pose PoseAt(float share) const = 0;

 private:
  engine::Pose _shut;  // in its parent
  float _share = 0;
  bool _isOpen = false;
};

class Door : public MovingPart {
 public:
  float openAngle = 95;  // degrees about the hinge, which is the node's upright axis

 protected:
  engine::Pose PoseAt(float share) const override;
};

class Drawer : public MovingPart {
 public:
  float openLength = 0.4f;  // metres forward

 protected:
  engine::Pose PoseAt(float share) const override;
};

}  // namespace world
