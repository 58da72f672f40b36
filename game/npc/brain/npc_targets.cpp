#include "game/npc/brain/npc_targets.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/damage/i_target_position_modifier.h"

namespace npc {

using engine::Node;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr float kPlainAimHeight = 1;  // m above a node that says nothing better

Ref<Node> thePlayer;
std::vector<Ref<Node>> ignored;

}  // namespace

void NpcTargets::SetPlayer(Node* target) { thePlayer = target; }
Node* NpcTargets::Player() { return thePlayer.Get(); }

void NpcTargets::Ignore(Node& target) {
  std::erase_if(ignored, [&](const Ref<Node>& node) { return !node || node == &target; });
  ignored.emplace_back(target);
}

bool NpcTargets::IsIgnored(const Node& target) {
  return std::ranges::any_of(ignored, [&](const Ref<Node>& node) { return node == &target; });
}

void NpcTargets::ClearIgnored() { ignored.clear(); }

void NpcTargets::MakeNoise(Vec3 place) {
  for (NpcBrain* brain : _brains) brain->Hear(place);
}

Target::Target(Node* node) : _node(node) {
  if (!node) return;
  _brain = node->GetInParents<NpcBrain>();
  _damage = node->GetInParents<scene::IDamage>();
  _modifier = node->GetInParents<scene::ITargetPositionModifier>();
}

NpcBrain* Target::Brain() const { return _brain.Get(); }

bool Target::IsThere() const {
  if (!_node || !_node->IsActive()) return false;
  if (_brain) return !_brain->IsDead();
  return !_damage || !_damage->IsDead();
}

Vec3 Target::AimPoint(Vec3 viewPoint) const {
  if (_modifier && _modifier->IsAlive()) return _modifier->GetTargetPosition(viewPoint);
  const float height = _brain ? _brain->hitPointHeight * _node->Scale().y : kPlainAimHeight;
  return _node->Position() + Vec3::Up() * height;
}

void Target::Hurt(int amount, Node* attacker) const {
  if (_brain) {
    _brain->Damage(amount, TargetType::None, attacker);
  } else if (_damage) {
    _damage->DoDamage(amount, attacker, false);
  }
}

}  // namespace npc
