#pragma once
// A person without mind, legs of his own or ragdoll: a figure that a rig holds in a driver's or passenger's seat.

#include "engine/base/event.h"
#include "game/npc/units/i_unit.h"

namespace player {
class RiggedActor;
class RigUniversal;
}  // namespace player

namespace npc {

class HumanActorUnit final : public IUnit {
 public:
  engine::Event<HumanActorUnit&> OnReleaseEvent;  // he is still on his seat

  int ID() const override { return _id; }
  bool IsSpawned() const override { return _isSpawned; }
  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  core::UnitSettings* Template() const override { return _template; }
  void Init(engine::Node& gameObject) override;
  engine::Node* GetGameObject() const override { return _transform.Get(); }
  void SetTemplate(core::UnitSettings* settings) override { _template = settings; }
  void LockRelease() override { _isReleaseLocked = true; }
  void UnlockRelease() override { _isReleaseLocked = false; }
  bool IsReleaseLocked() const override { return _isReleaseLocked; }
  void Respawn(engine::Vec3 position, const engine::Quat& rotation) override;
  void Release() override;

  engine::Node* Transform() const { return _transform.Get(); }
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
  int _id = 0;
  core::UnitSettings* _template = nullptr;
  engine::Ref<engine::Node> _transform;
  engine::Ref<player::RiggedActor> _riggedActor;
  bool _isSpawned = false, _isReleaseLocked = false;
};

}  // namespace npc
