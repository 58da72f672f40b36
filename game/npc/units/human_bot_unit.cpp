#include "game/npc/units/human_bot_unit.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/ai/npc_ai_bones.h"
#include "game/npc/ai/npc_ai_reaction_extension.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/npc_ai_puppet_extension.h"
#include "game/npc/swim/npc_ai_swim_extension.h"
#include "game/scene/characters/character_geometric_points_extension.h"
#include "game/scene/damage/i_damage.h"
#include "game/skins/characters/skin_configuration.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

// On the brain's node, whose capsule is all that is left of a far person.
class NpcPuppetCollisionActivator : public engine::Component {
 public:
  explicit NpcPuppetCollisionActivator(HumanBotUnit& unit) : _unit(unit) {}
  void OnContactEnter(const engine::Contact& contact) override {
    if (_unit) _unit->TryWakePuppet(contact);
  }

 private:
  engine::Ref<HumanBotUnit> _unit;
};

}  // namespace

// --- life ---

void HumanBotUnit::FindParts(Node& gameObject) {
  _skinConfiguration = gameObject.GetFirstBelow<skins::SkinConfiguration>(true);
  _puppet = gameObject.GetFirstBelow<npc::Puppet>(true);
  _damage = gameObject.GetFirstBelow<scene::IDamage>(true);
  _brain = gameObject.GetFirstBelow<NpcBrain>(true);
  auto* animator = gameObject.GetFirstBelow<NpcAnimator>(true);
  _model = animator ? animator->GetNode() : gameObject;
  _lastKnownPosition = _model->Position();
  auto looks = gameObject.GetBelow<NpcLookAt>(true);
  _animationOptimization.Bind(animator, {looks.begin(), looks.end()});
  if (!_brain) return;
  Node& node = _brain->GetNode();
  _reactions = node.GetComponent<NpcAiReactionExtension>();
  _puppetExtension = node.GetComponent<NpcAiPuppetExtension>();
  _funEffectsExtension = node.GetComponent<NpcAiFunEffectsExtension>();
  _geometricPointsExtension = node.GetComponent<scene::CharacterGeometricPointsExtension>();
  _baseHealth = _brain->startingHealth;
}

void HumanBotUnit::Init(Node& gameObject) {
  Bind(gameObject);
  FindParts(gameObject);
  _spawnTime = engine::TheClock().Time();
  if (_puppet && _brain) {
    Node& node = _brain->GetNode();
    node.AddComponent<NpcPuppetCollisionActivator>(*this);
    if (_template && _template->UnitCategory() == core::UnitCategory::Human) {
      _swimExtension = node.GetComponent<NpcAiSwimExtension>();
      if (!_swimExtension) _swimExtension = node.AddComponent<NpcAiSwimExtension>(*_brain, _puppet.Get());
      _swimExtension->OnSwimStateChanged.Add(this, &HumanBotUnit::SetPuppetSwimLock);
      if (_puppetExtension) _puppetExtension->SetSwimExtension(_swimExtension.Get());
    }
  }
  Reset();
  if (!_brain) return;
  NpcAiBones::GetHead(_brain->Animator(), [self = engine::Ref(this)](Node& head) {
    if (self) self->_head = head;
  });
}

void HumanBotUnit::Reset() {
  _stunCount = 0;
  _puppetOptimizationLockUntil = 0;
  _isOptimizationLocked = _puppetLockedByEffect = _puppetLockedBySwim = _puppetLockedByLaunch = false;
  _animationOptimization.Restore();
  if (_puppet) ResetPuppet();
  if (_brain) {
    SetInvulnerable(false);
    StartReactionsOnPlayer();
    EndPost();
    SetAgentDrives(true);
    _brain->ClearTarget(true);
    _brain->Agent().avoidance = engine::NavAvoidance::High;
    _brain->show.useHeadLook = _lookAtTarget = false;
    if (auto* lookAt = _brain->GetNode().GetComponent<NpcLookAt>()) lookAt->SetEnabled(true);
    _brain->Reset();
  }
  _optimization = NpcOptimizationState::Undefined;
}

void HumanBotUnit::Respawn(Vec3 position, const engine::Quat& rotation) {
  if (!_root) return;
  _isSpawned = true;
  if (_model) _model->SetPose(position, rotation);  // so that nothing wakes at the old place
  _root->SetActive(true);
  Teleport(position, rotation);
  Reset();
  _spawnTime = engine::TheClock().Time();
}

void HumanBotUnit::Release() {
  if (!_isSpawned) return;
  if (_model) _lastKnownPosition = _model->Position();
  _isSpawned = false;
  if (_swimExtension) _swimExtension->ResetSwimState();
  if (_puppet) _puppet->DisableImmediately();
  Hide();
  OnReleaseEvent(*this);
  EndEffectControl();
}

void HumanBotUnit::LockRelease() {
  UnitBase::LockRelease();
  OnReleaseLockStateChangedEvent(*this);
}

void HumanBotUnit::UnlockRelease() {
  UnitBase::UnlockRelease();
  OnReleaseLockStateChangedEvent(*this);
}

void HumanBotUnit::Hide() {
  if (_root) _root->SetActive(false);
}

void HumanBotUnit::Show() {
  if (_root) _root->SetActive(true);
}

bool HumanBotUnit::IsVisible() const { return _isSpawned && _root && _root->IsActive(); }

// --- his parts ---

NpcBrain* HumanBotUnit::Brain() const { return _brain.Get(); }
Puppet* HumanBotUnit::Puppet() const { return _puppet.Get(); }
engine::NavAgent* HumanBotUnit::Agent() const { return _brain ? &_brain->Agent() : nullptr; }
Node* HumanBotUnit::Model() const { return _model.Get(); }
Node* HumanBotUnit::Head() const { return _head.Get(); }
scene::IDamage* HumanBotUnit::Damage() const { return _damage.Get(); }
skins::SkinConfiguration* HumanBotUnit::SkinConfiguration() const { return _skinConfiguration.Get(); }

scene::CharacterGeometricPointsExtension* HumanBotUnit::GeometricPointsExtension() const {
  return _geometricPointsExtension.Get();
}

// --- how he is ---

Vec3 HumanBotUnit::Position() const {
  if (_model) _lastKnownPosition = _model->Position();
  return _lastKnownPosition;
}

engine::Quat HumanBotUnit::Rotation() const { return _model ? _model->Rotation() : engine::Quat(); }

bool HumanBotUnit::TryGetPosition(Vec3& position) const {
  bool isThere = _isSpawned && _model;
  position = isThere ? Position() : Vec3();
  return isThere;
}

bool HumanBotUnit::IsValid() const { return _isSpawned && _brain && _model; }
bool HumanBotUnit::IsDead() const { return _brain && _brain->IsDead(); }
bool HumanBotUnit::IsInitialized() const { return _brain && _brain->IsInitialized(); }
bool HumanBotUnit::IsAgentActive() const { return _brain && _brain->Agent().IsActive(); }
bool HumanBotUnit::IsOnNavMesh() const { return _brain && _brain->Agent().IsOnMesh(); }
bool HumanBotUnit::IsSwimming() const { return _swimExtension && _swimExtension->IsSwimming(); }
float HumanBotUnit::Lifetime() const { return engine::TheClock().Time() - _spawnTime; }

}  // namespace npc
