/*
 * Keeps a brain, its navigation agent and its capsule in step with the balance of the puppet. A
 * lost balance ends a hop, makes the brain helpless and switches the agent off; a regained one
 * reverses that, and the brain's death and enabling set the puppet's state in turn. Beside these
 * events run a fixed update that raises him from a moving platform and a coroutine that hops him
 * along an arc while his limbs are disabled. OnCreated makes the subscriptions, so nothing reacts
 * before it has run.
 */
#include "game/npc/puppet/npc_ai_puppet_extension.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/swim/npc_ai_swim_extension.h"

namespace npc {

using engine::Vec3;
using engine::Wait;

NpcAiPuppetExtension::NpcAiPuppetExtension(NpcBrain& brain, Puppet& puppet, engine::CapsuleCollider* capsule)
    : _ai(brain), _puppet(puppet), _capsule(capsule), _capsuleHeight(capsule ? capsule->Height() : 0) {}

void NpcAiPuppetExtension::OnCreated() {
  _defaultPuppetState = _puppet.State();
  // Remembered here because OnLoseBalance overwrites the brain's flag with false; RestoreLookAt
  // puts this copy back.
  _useHeadLook = _ai.show.useHeadLook;
  _puppet.OnLoseBalance.Add(this, &NpcAiPuppetExtension::OnLoseBalance);
  _puppet.OnRegainBalance.Add(this, &NpcAiPuppetExtension::OnRegainBalance);
  _puppet.OnFlinch.Add(this, &NpcAiPuppetExtension::OnFlinch);
  _ai.OnDeath.Add(this, &NpcAiPuppetExtension::OnBrainDeath);
  _ai.OnEnabledEvent.Add(this, &NpcAiPuppetExtension::OnBrainEnabled);
}

void NpcAiPuppetExtension::SetSwimExtension(NpcAiSwimExtension* swim) {
  // The old extension is unsubscribed first, so a swap or a null leaves no handler behind on it.
  if (_swim) _swim->OnSwimStateChanged.Remove(this, &NpcAiPuppetExtension::OnSwimStateChanged);
  _swim = swim;
  if (swim) swim->OnSwimStateChanged.Add(this, &NpcAiPuppetExtension::OnSwimStateChanged);
}

bool NpcAiPuppetExtension::IsSwimming() const { return _swim && _swim->IsSwimming(); }
void NpcAiPuppetExtension::SetAgentState(bool on) { _ai.Agent().SetEnabled(on); }

void NpcAiPuppetExtension::FitCapsule() {
  if (!_capsule) return;
  // Twice the radius leaves a plain sphere. With a radius of 0.3 the height is 0.6 and the centre
  // 0.3, so the lower end stays at the node's origin.
  float height = _isBalanced ? _capsuleHeight : 2 * _capsule->Radius();
  if (height != _capsule->Height()) _capsule->Set(_capsule->Radius(), height, {0, height / 2, 0});
  _capsule->SetEnabled(_isBalanced || !_ai.IsDead());
}

void NpcAiPuppetExtension::OnLoseBalance() {
  // A hop that is cut off here never reaches EndJump, so its floor is dropped by hand, or the next
  // Jump would set him back to that old height.
  StopCoroutine(_jump);
  _jumpFloor.reset();
  _ai.show.useHeadLook = false;
  _isBalanced = false;
  _ai.SetHelpless(true);
  SetAgentState(false);
  FitCapsule();
}

void NpcAiPuppetExtension::OnRegainBalance() {
  _isBalanced = true;
  _ai.SetHelpless(false);
  // A swimmer's agent stays off; OnSwimStateChanged switches it on once he has left the water.
  if (!IsSwimming()) SetAgentState(true);
  FitCapsule();
  StopCoroutine(_lookAtRestore);
  if (IsActive()) _lookAtRestore = StartCoroutine(RestoreLookAt());
}

engine::Routine NpcAiPuppetExtension::RestoreLookAt() {
  co_yield Wait::Seconds(LookAtRestoreDelay);
  // OnLoseBalance does not stop this routine, so a fall or death during the delay has to be caught
  // here.
  if (!_ai.IsDead() && _isBalanced) _ai.show.useHeadLook = _useHeadLook;
}

void NpcAiPuppetExtension::OnFlinch() {
  if (_ai.show.usesHitAnimations && !_ai.show.IsBeingHit()) _ai.show.PlayHitAnimation();
}

// He topples away from whoever did it, instead of folding up on the spot.
void NpcAiPuppetExtension::OnBrainDeath() {
  constexpr float kTopple = 2.8f, kPerForce = 0.015f, kMost = 6;  // m/s
  // Read before SetState, which fells him and clears _isBalanced through OnLoseBalance.
  bool stood = _isBalanced;
  _puppet.SetState(PuppetState::Dead);
  // If he was down already, SetState raises no OnLoseBalance, and this call is what switches the
  // capsule off.
  FitCapsule();
  if (!stood) return;
  const engine::Node* attacker = _ai.LastAttacker();
  Vec3 away =
      attacker ? (GetNode().Position() - attacker->Position()).Flat().Normalized() : -GetNode().Forward();
  // A blow with a force of 100 gives 2.8 + 1.5 = 4.3 m/s; from about 214 on the limit of 6 holds.
  _puppet.GetRagdoll().Topple(away *
                              std::min(kTopple + kPerForce * float(_ai.LastBlow().ragdollForce), kMost));
}

void NpcAiPuppetExtension::OnBrainEnabled() {
  if (_ai.IsDead()) return;
  _isBalanced = _puppet.GetBehaviour() == PuppetBehaviour::Normal;
  _jumpFloor.reset();
  _puppet.SetState(_defaultPuppetState);
  FitCapsule();
}

void NpcAiPuppetExtension::OnSwimStateChanged(bool swims) {
  if (!swims && _isBalanced && !_ai.IsDead()) SetAgentState(true);
}

// --- on a moving platform ---

bool NpcAiPuppetExtension::ProbePlatform() {
  const engine::Node& pelvis = _puppet.GetRagdoll().Pelvis().GetNode();
  // The ray starts inside his own body, so the layers of the pelvis and of his node are left out.
  engine::LayerMask others = ~(engine::MaskOf(pelvis.layer) | engine::MaskOf(GetNode().layer));
  engine::Hit hit;
  bool isOnBody =
      engine::ThePhysics().Raycast(pelvis.Position(), -Vec3::Up(), PlatformProbeDistance, others, &hit) &&
      hit.body;
  _puppet.platformVelocity = isOnBody ? hit.body->PointVelocity(hit.point) : Vec3();
  // Compared squared: 0.01 means 0.1 m/s.
  return _puppet.platformVelocity.SqrLength() > MinPlatformSpeedSqr;
}

void NpcAiPuppetExtension::OnFixedUpdate() {
  bool isDown = !_ai.IsDead() && _puppet.GetBehaviour() != PuppetBehaviour::Normal;
  if (!isDown) _puppet.platformVelocity = {};
  // The probe comes before the test for Fallen, so platformVelocity stays current while he gets
  // up, though the time counts only while he lies.
  if (!isDown || !ProbePlatform() || _puppet.GetBehaviour() != PuppetBehaviour::Fallen) {
    _sprawlTime = 0;
    return;
  }
  _sprawlTime += engine::TheClock().DeltaTime();
  // The time is kept when an effect holds him, so he gets up at the first step after it ends.
  if (_sprawlTime < MaxSprawlTime || _ai.IsControlledByEffect() || _puppet.State() != PuppetState::Alive)
    return;
  _sprawlTime = 0;
  _puppet.SetBehaviour(PuppetBehaviour::GetUp);
}

// --- hopping ---

void NpcAiPuppetExtension::Jump() {
  StopCoroutine(_jump);
  // A hop still under way is first set down on the floor it left, so two heights cannot add up.
  if (_jumpFloor) EndJump();
  if (IsActive()) _jump = StartCoroutine(Hop());
}

void NpcAiPuppetExtension::EndJump() {
  Vec3 position = GetNode().Position();
  GetNode().SetPosition({position.x, *std::exchange(_jumpFloor, std::nullopt), position.z});
  _puppet.SetMode(_puppet.defaultMode);
  SetAgentState(true);
}

engine::Routine NpcAiPuppetExtension::Hop() {
  if (_ai.IsDead() || !_isBalanced || IsSwimming()) co_return;
  engine::NavAgent& agent = _ai.Agent();
  // Path and velocity are taken before the agent is switched off, to be handed back after landing.
  engine::NavPath path = agent.GetPath();
  Vec3 velocity = agent.Velocity(), start = GetNode().Position();
  Vec3 travel = GetNode().Forward() * (velocity.Length() * jumpTime);
  // Not into a wall.
  engine::NavHit edge;
  if (agent.IsOnMesh() &&
      engine::TheNavigation().Raycast(start, start + travel, agent.agentType, agent.areaMask, &edge)) {
    travel = Vec3::ClampLength(travel, edge.distance);
  }
  _jumpFloor = start.y;
  _puppet.SwitchToDisabledMode();
  SetAgentState(false);
  // At half the time the sine is 1 and he is at full jumpHeight. The loop ends before it places
  // him at t = 1, so EndJump has to set the exact floor.
  for (float elapsed = 0; elapsed < jumpTime; elapsed += engine::TheClock().DeltaTime()) {
    float t = elapsed / jumpTime;
    GetNode().SetPosition(start + travel * t + Vec3::Up() * (jumpHeight * std::sin(engine::kPi * t)));
    co_yield Wait::Frame();
  }
  EndJump();
  if (!path.corners.empty()) agent.SetPath(path);
  agent.SetVelocity(velocity);
}

}  // namespace npc
