#include "game/adventures/pet_eggs/guards/flying_guard_template.h"

#include "engine/data/archive.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/npc/ai/flying_guard_weapon.h"
#include "game/npc/beasts/beast_animator.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/npc_ai_puppet_extension.h"
#include "game/pets/body/pet_flying_body.h"
#include "game/weapons/targeting/weapon_follower.h"

ENGINE_ASSET(adventures::FlyingGuardTemplate);

namespace adventures {

using engine::Node;

// It has no capsule: that would stand on the ground below it and be in everybody's way.
void FlyingGuardTemplate::AddBody(Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const {
  Node& model = brain.GetNode();
  auto& animator = static_cast<npc::BeastAnimator&>(*made.animator);
  animator.flight = 1;
  npc::Puppet& limbs = npc::AddPuppet(root, made.plan, animator, puppet);
  npc::AddBodyAreas(brain, limbs, puppet);
  model.AddComponent<npc::NpcAiPuppetExtension>(brain, limbs);
  model.AddComponent<pets::PetFlyingBody>(brain, *made.plan.figure).fallsLimp = true;

  Node& gun = Node::Create("Gun", &animator.Body().Bone(npc::BeastBone::Chest));
  gun.SetPosition(model.ToWorld({0, made.size.y * 0.8f, 0}));
  Node& aim = Node::Create("Aim", &model);
  aim.SetLocalPosition({0, made.size.y, range});
  Node& muzzle = Node::Create("Muzzle", &gun);
  muzzle.SetLocalPosition({0, 0, made.size.z / 2});
  auto& shots = gun.AddComponent<vehicles::VehicleWeaponView>(weapon, aim, muzzle);
  std::vector<engine::Ref<engine::Collider>> own;
  for (const npc::Muscle* limb : limbs.Muscles()) own.emplace_back(limb->GetCollider());
  shots.IgnoreOwnerColliders(std::move(own));
  auto& follower = gun.AddComponent<weapons::WeaponFollower>();
  follower.weapon = gun, follower.target = aim;
  follower.aimVertically = true;
  auto& mind = gun.AddComponent<npc::FlyingGuardWeapon>(brain, follower, shots, muzzle);
  mind.aiming.range = range, mind.aiming.projectileSpeed = projectileSpeed;
}

void FlyingGuardTemplate::Fields(engine::Archive& a) {
  BeastTemplate::Fields(a);
  a("weapon", weapon)("range", range)("projectileSpeed", projectileSpeed);
}

void FlyingGuardTemplate::Check(const std::function<void(std::string)>& report) const {
  BeastTemplate::Check(report);
  if (!weapon.bulletTemplate) report("weapon.bulletTemplate: it has nothing to fire");
  if (!dynamic_cast<const npc::BeastLook*>(body)) report("body: only beasts have wings");
}

}  // namespace adventures
