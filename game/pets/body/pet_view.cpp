/*
 * Gathers the parts of a pet's body in one component and passes calls on to them. OnCreated looks
 * up the parts on the node once, and later calls check for the part first, so a pet without one
 * skips the step. Marks in the animator's motions come in at OnMark and leave as request events.
 * The menu is built later by InitializeInteractiveMenu, and its collider takes its size from the
 * pet's own box through GetParentColliderSize.
 */
#include "game/pets/body/pet_view.h"

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/pets/body/pet_charge_attack.h"
#include "game/pets/body/pet_flying_body.h"
#include "game/pets/body/pet_mount.h"
#include "game/pets/body/pet_vehicle_trigger_receiver.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/weapons/targeting/weapon_follower.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace pets {

using engine::Node;
using engine::Vec3;

void PetView::OnCreated() {
  Brain = GetNode().GetComponent<npc::NpcBrain>();
  ChargeAttack = GetNode().GetComponent<PetChargeAttack>();
  _boxCollider = GetNode().GetComponent<engine::BoxCollider>();
  _vehicleTriggerReceiver = GetNode().GetFirstBelow<PetVehicleTriggerReceiver>(true);
  // This is the only source of marks here: without a brain, neither request event is raised by a
  // motion.
  if (Brain) Brain->Animator().OnMark.Add(this, &PetView::OnMark);
}

void PetView::OnMark(std::string_view mark, float) {
  if (mark == "Poop") SpawnPoopFromAnimationEvent();
  if (mark == "DigReward") GiveDigRewardFromAnimationEvent();
}

Vec3 PetView::GetParentColliderSize() const { return _boxCollider ? _boxCollider->Size() : Vec3(); }

void PetView::InitializeVehicleCollision(const PetVehicleCollisionConfig* config) {
  if (_vehicleTriggerReceiver) _vehicleTriggerReceiver->Initialize(config);
}

// Once the menu's enabler has been found, another call does nothing. WeaponView has to be set
// before this runs, because this is where the weapon is told which colliders belong to its owner.
void PetView::InitializeInteractiveMenu(const engine::Template* menu) {
  if (_interactiveMenuColliderEnabler || !menu) return;
  auto* flying = GetNode().GetComponent<PetFlyingBody>();
  // A flying pet has its menu built under the flying body, so the menu moves with that body and
  // not with the pet's node.
  Node& node = Node::Build("Menu", flying ? &flying->Body() : &GetNode(), menu->build);
  _interactiveMenuColliderEnabler = node.GetComponent<InteractiveMenuColliderEnabler>();
  if (!_interactiveMenuColliderEnabler) return;
  // The player's look finds the node of the body, so that is the one that has a menu.
  GetNode().AddComponent<world::InteractiveMenu>(world::MenuType::PetInteraction, "pet_interaction");
  _interactiveMenuColliderEnabler->ResetState();
  if (flying) flying->SetInfoCollider(_interactiveMenuColliderEnabler->Collider());
  if (!WeaponView) return;
  // Gathered after the menu is built, so that colliders it has added below this node are in the
  // list too.
  const auto own = GetNode().GetBelow<engine::Collider>(true);
  WeaponView->IgnoreOwnerColliders({own.begin(), own.end()});
}

void PetView::FinishKnockback() {
  if (_vehicleTriggerReceiver) _vehicleTriggerReceiver->FinishKnockback();
}

void PetView::ResetState() {
  if (_vehicleTriggerReceiver) _vehicleTriggerReceiver->ResetState();
  if (_interactiveMenuColliderEnabler) _interactiveMenuColliderEnabler->ResetState();
}

bool PetView::IsKnockedBack() const {
  return _vehicleTriggerReceiver && _vehicleTriggerReceiver->IsKnockedBack();
}
bool PetView::IsRidden() const { return Mount && Mount->IsActive(); }

// What the player's look finds of a pet's menu.
ENGINE_TEMPLATE("pets/menu", [](Node& node) {
  node.layer = core::TagsLayers::GetShowcaseLayer();
  auto& box = node.AddComponent<engine::BoxCollider>();
  node.AddComponent<InteractiveMenuColliderEnabler>(box);
});

void InteractiveMenuColliderEnabler::ResetState() {
  _boxCollider.SetEnabled(true);
  const auto* view = GetNode().GetInParents<PetView>();
  if (!view) return;
  // A body box of 1 x 2 x 3 gives 0.95 x 1.95 x 2.95. The offset is taken once from the whole
  // size, so each side lies 0.025 further in. The height of the centre comes from the full box,
  // here 1, which keeps both boxes centred alike when the body's box stands on the node's origin.
  const Vec3 size = view->GetParentColliderSize() - Vec3::One() * ColliderSizeOffset;
  _boxCollider.Set(size, {0, view->GetParentColliderSize().y / 2, 0});
}

void InteractiveMenuColliderEnabler::OnEnabled() { _boxCollider.SetEnabled(true); }
void InteractiveMenuColliderEnabler::OnDisabled() { _boxCollider.SetEnabled(false); }

}  // namespace pets
