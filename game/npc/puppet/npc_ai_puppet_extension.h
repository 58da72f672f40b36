#pragma once
// Beside a brain: ties it to its puppet. Who has fallen does not steer, who has died goes limp, and who lies on a
// moving deck does not lie there for ever. It also lets him hop.

#include "engine/scene/component.h"
#include "game/npc/puppet/puppet.h"

namespace engine {
class CapsuleCollider;
}

namespace npc {

class NpcAiSwimExtension;
class NpcBrain;

class NpcAiPuppetExtension : public engine::Component {
 public:
  static constexpr float LookAtRestoreDelay = 0.5f, MaxSprawlTime = 2;  // s
  static constexpr float PlatformProbeDistance = 1.5f;                  // m
  static constexpr float MinPlatformSpeedSqr = 0.01f;

  // The capsule that keeps others off him shrinks while he lies, and goes with his death.
  NpcAiPuppetExtension(NpcBrain& brain, Puppet& puppet, engine::CapsuleCollider* capsule = nullptr);

  float jumpTime = 0.3f;    // s
  float jumpHeight = 1.5f;  // m

  void SetSwimExtension(NpcAiSwimExtension* swim);
  bool IsSwimming() const;
  void Jump();
  void SetPuppetState(PuppetState state) { _puppet.SetState(state); }
  void SetAgentState(bool on);

  void OnCreated() override;
  void OnFixedUpdate() override;

 private:
  void OnLoseBalance();
  void OnRegainBalance();
  void OnBrainDeath();
  void OnBrainEnabled();
  void OnSwimStateChanged(bool swims);
  void OnFlinch();
  void FitCapsule();
  bool ProbePlatform();
  void EndJump();
  engine::Routine RestoreLookAt();
  engine::Routine Hop();

  NpcBrain& _ai;
  Puppet& _puppet;
  engine::CapsuleCollider* _capsule;
  engine::Ref<NpcAiSwimExtension> _swim;
  PuppetState _defaultPuppetState = PuppetState::Alive;
  engine::RoutineHandle _jump, _lookAtRestore;
  std::optional<float> _jumpFloor;  // the height that he left, while he is in the air
  float _capsuleHeight = 0, _sprawlTime = 0;
  bool _useHeadLook = false, _isBalanced = true;
};

}  // namespace npc
