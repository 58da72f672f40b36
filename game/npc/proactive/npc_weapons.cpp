#include "game/npc/proactive/npc_weapons.h"

#include "engine/anim/ik.h"
#include "engine/data/archive.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/brain/brain_settings.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/model/skeleton.h"
#include "game/weapons/model/weapon_models.h"

ENGINE_ASSET(npc::NpcMeleeWeaponTemplate);
ENGINE_ASSET(npc::NpcRangedWeaponTemplate);

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

Node& AddPoint(const char* name, Node& weapon, Vec3 position) {
  Node& point = Node::Create(name, &weapon);
  point.SetLocalPosition(position);
  return point;
}

void BuildMelee(const NpcMeleeWeaponTemplate& kind, Node& root) {
  root.AddComponent<NpcMeleeWeapon>(kind);
  if (!kind.model.empty()) root.AddComponent<engine::MeshRenderer>(weapons::WeaponModelOf(kind.model).whole);
}

void BuildRanged(const NpcRangedWeaponTemplate& kind, Node& root) {
  const weapons::WeaponModel& model = weapons::WeaponModelOf(kind.model);
  root.AddComponent<engine::MeshRenderer>(model.whole);
  auto& weapon = root.AddComponent<NpcRangedWeapon>();
  weapon.ability = kind.ability;
  weapon.stance = kind.stance;
  weapon.fireSource = AddPoint("FireSource", root, model.muzzle);
  if (model.left) weapon.grip = AddPoint("Grip", root, model.left->at);
}

void CheckModel(const std::string& name, const std::function<void(std::string)>& report) {
  if (!weapons::HasWeaponModel(name)) report("there is no weapon model \"" + name + "\"");
}

}  // namespace

NpcMeleeWeaponTemplate::NpcMeleeWeaponTemplate()
    : Template([this](Node& root) { BuildMelee(*this, root); }) {}

void NpcMeleeWeaponTemplate::Fields(engine::Archive& a) {
  a("model", model)("damage", damage)("impactFx", impactFx)("stance", stance)("animations", animations);
}

void NpcMeleeWeaponTemplate::Check(const std::function<void(std::string)>& report) const {
  if (!model.empty()) CheckModel(model, report);
  if (animations.empty()) report("animations must not be empty");
}

NpcRangedWeaponTemplate::NpcRangedWeaponTemplate()
    : Template([this](Node& root) { BuildRanged(*this, root); }) {}

void NpcRangedWeaponTemplate::Fields(engine::Archive& a) {
  a("model", model)("stance", stance)("ability", ability);
}

void NpcRangedWeaponTemplate::Check(const std::function<void(std::string)>& report) const {
  CheckModel(model, report);
  if (!ability) report("has no ability");
}

void NpcLeftHandIk::OnAnimate() {
  if (!grip || !grip->IsActive() || !_animator.IsPosing() || !_animator.parameters.Stance) return;
  Node& hand = _skeleton.Get(Bone::LeftHand);
  const Quat animated = hand.Rotation();
  const Vec3 elbow = GetNode().Rotation() * Vec3(-0.6f, -1, 0);  // out and down
  engine::SolveTwoBones({_skeleton.Get(Bone::LeftUpperArm), _skeleton.Get(Bone::LeftLowerArm), hand},
                        grip->Position() - animated * palmOffset, elbow, positionWeight);
  hand.SetRotation(Quat::Slerp(animated, grip->Rotation(), rotationWeight));
}

}  // namespace npc
