#pragma once
// A person without mind, legs of his own or ragdoll: a figure that a rig holds in a driver's or passenger's seat.

#include "engine/base/event.h"
#include "game/npc/units/unit_base.h"

namespace player {
class RiggedActor;
class RigUniversal;
}  // namespace player

namespace npc {

class HumanActorUnit final : public UnitBase {
 public:
  engine::Event<HumanActorUnit&> OnReleaseEvent;  // he is still on his seat

  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  void Init(engine::Node& gameObject) override;
  void Respawn(engine::Vec3 position, const engine::Quat& rotation) override;
  void Release() override;

  engine::Node* Transform() const { return _root.Get(); }
  void Hide();
  void Show();
  bool IsVisible() const;

  // As in RiggedActor.
  void Play();
  void Stop();
  void SetRig(player::RigUniversal& rig);
  void UnsetRig();
  player::RigUniversal* Rig() const;
  void SetRigWeight(float weight);
  void SetPose(engine::Node& target, float weight = 1);
  void SetPoseWeight(float weight);
  void SetDrivingLoop();
  void SetFallingLoop();

 private:
  engine::Ref<player::RiggedActor> _riggedActor;
};

}  // namespace npc
