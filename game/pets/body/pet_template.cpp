/*
 * Builds a pet out of a beast's model: boxes that can be hit, a view, and a weapon, a mount, a
 * charge or wings as the template's flags ask. AddBody runs the steps in a fixed order, because
 * later ones look up what earlier ones made, by node name or by component. The sizes of the boxes,
 * the capsule and most of the points come from the measured size of the made body. Fields ties the
 * settings to their names in the data, and Check reports those with which a pet could not work.
 */
#include "game/pets/body/pet_template.h"

#include "engine/audio/audio.h"
#include "engine/data/archive.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/map/targets/map_entity.h"
#include "game/npc/ai/npc_ai_impact_extensions.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/beasts/beast_animator.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_flying_body.h"
#include "game/pets/body/pet_vehicle_trigger_receiver.h"
#include "game/pets/body/pet_view.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/weapons/targeting/weapon_follower.h"

ENGINE_ASSET(pets::PetTemplate);

namespace pets {

using core::TagsLayers;
using engine::BoxCollider;
using engine::Node;
using engine::Vec3;
using npc::BeastBone;

namespace {

constexpr float kRocketRange = 30;  // m to where it aims while it has no target

Node& Add(Node& parent, const char* name, Vec3 position) {
  Node& node = Node::Create(name, &parent);
  node.SetLocalPosition(position);
  return node;
}

// Cars pass through a pet, and it through people; shots and the player's look find it.
BoxCollider& AddBox(Node& model, const char* name, const char* layer, Vec3 size) {
  Node& node = Add(model, name, {});
  node.layer = TagsLayers::LayerIndex(layer);
  // The box's centre is raised by half its height, so that it stands on the model's origin: a box
  // 2 m high has its centre at 1 m.
  return node.AddComponent<BoxCollider>(size, Vec3(0, size.y / 2, 0));
}

// Null for a model without a BeastAnimator; AddWeapon then falls back on the model itself.
const npc::BeastBody* SkeletonOf(Node& model) {
  auto* animator = model.GetComponent<npc::BeastAnimator>();
  return animator ? &animator->Body() : nullptr;
}

// He sits astride, with both hands on the grip.
void AddSaddle(Node& model, const npc::BeastBody& body) {
  constexpr Vec3 kHand(0.14f, 0.22f, 0.46f), kFoot(0.46f, -0.5f, 0.12f),
      kMirrored(-1, 1, 1);                    // m from his hips
  constexpr float kHips = 0.16f, kLean = 12;  // m above the leather, degrees
  Node& chest = body.Bone(BeastBone::Chest);
  // The shape gives the seat in the same space as the chest's rest position, so the difference is
  // the offset from the bone. With the seat at a height of 1.5 m and the chest at 1.2 m, the node
  // lies 0.3 + 0.16 = 0.46 m above the chest. As a child of the bone it follows the chest's
  // motion.
  Node& seat = Add(chest, "Saddle",
                   body.shape->seat - npc::RestPosition(*body.shape, BeastBone::Chest) + Vec3(0, kHips, 0));
  auto& rig = model.AddComponent<player::RigUniversal>();
  rig.pivot = seat;
  rig.loopIndex = player::RiggedActor::Driving;
  auto hold = [&](player::RigEffector effector, Vec3 place) -> player::RigItem& {
    return rig.rigSettings.items.emplace_back(player::RigItem{effector, Add(seat, "Hold", place)});
  };
  player::RigItem& trunk = hold(player::RigEffector::Body, {});
  trunk.target->SetLocalRotation(engine::Quat::FromEuler(kLean, 0, 0));
  // The trunk takes only the lean from its target. With a position weight of 0 it isn't pulled
  // towards the node, and the hands and feet keep their own targets.
  trunk.positionWeight = 0, trunk.rotationWeight = 1;
  // The left side reuses the right side's offsets with x negated: a hand at 0.14 m goes to -0.14
  // m.
  hold(player::RigEffector::LeftHand, kHand * kMirrored), hold(player::RigEffector::RightHand, kHand);
  hold(player::RigEffector::LeftFoot, kFoot * kMirrored), hold(player::RigEffector::RightFoot, kFoot);
}

}  // namespace

// Returns null for an unarmed pet, which AddBody and the mount's parts both accept as having no
// weapon.
vehicles::VehicleWeaponView* PetTemplate::AddWeapon(Node& model, Vec3 size) const {
  if (!isArmed) return nullptr;
  // A mount's weapon is placed at its mouth by the mount, and belongs to the vehicle.
  Node* carrier = isMount ? model.Find("Mount") : nullptr;
  // Without a mount the weapon hangs on the chest bone and moves with it, or on the model when
  // there is no skeleton.
  if (!carrier) carrier = SkeletonOf(model) ? &SkeletonOf(model)->Bone(BeastBone::Chest) : &model;
  Node& node = Add(*carrier, "Weapon", {});
  // Set in world space after parenting, so the height counts from the model's origin whatever the
  // carrier's own offset is. A pet 2 m high gets its weapon at 1.6 m.
  node.SetPosition(model.ToWorld({0, size.y * 0.8f, 0}));
  Node& aim = Add(model, "Aim", {0, size.y, kRocketRange});
  Node& muzzle = Add(node, "Muzzle", {0, 0, size.z / 3});
  return &node.AddComponent<vehicles::VehicleWeaponView>(weapon, aim, muzzle);
}

// Needs a model with a BeastAnimator, a child called "Mount" and a PetView; AddBody makes the last
// two beforehand. The breath may be null.
void PetTemplate::AddMount(Node& model, Vec3 size, vehicles::VehicleWeaponView* breath) const {
  const npc::BeastBody& body = *SkeletonOf(model);
  Node& node = *model.Find("Mount");
  node.layer = TagsLayers::LayerIndex(TagsLayers::LayerAICharacter);
  auto& controller = node.AddComponent<engine::CharacterCapsule>(size.y * 0.8f, size.x / 2);
  // The node sits at the middle of the capsule, so that its lower end touches the model's origin.
  // For a pet 2 m high the capsule is asked to be 1.6 m, which puts the node at 0.8 m.
  node.SetLocalPosition({0, controller.Height() / 2, 0});
  controller.slopeLimit = 55, controller.stepHeight = 0.7f;
  auto& door = node.AddComponent<vehicles::VehicleEnterableView>();
  // The exit lies to the left, 0.8 m beyond the pet's side: at a width of 1.2 m, x is -1.4 m.
  door.exitPoint = Add(model, "Exit", {-size.x / 2 - 0.8f, 0.5f, 0});
  door.allowExitInAir = true;
  AddSaddle(model, body);
  node.AddComponent<PetMountDamage>();
  // The rotator is the parent of the first bone, so leaning it tilts the skeleton while the
  // model's own node, which carries the boxes and points, stays upright.
  const PetMount::Parts parts{.body = model,
                              .rotator = *body.bones[0]->Parent(),
                              .mouth = body.Bone(BeastBone::Jaw),
                              .controller = controller,
                              .topPoint = Add(model, "Roof", {0, size.y + 1, 0}),
                              .ejectionPoint = Add(model, "Ejection", {0, size.y, size.z / 2}),
                              .breath = breath,
                              .mouthOffset = {0, 0, 0.9f}};
  model.Require<PetView>().Mount = node.AddComponent<PetMount>(parts, mount);
}

// The body is kinematic and its own box a trigger, so the pet is moved by its mind or its rider
// and not by physics. PetVehicleTriggerReceiver changes this for the length of a knock-back.
void PetTemplate::AddHitBox(Node& model, npc::NpcBrain& brain, Vec3 size) const {
  model.layer = TagsLayers::LayerIndex(TagsLayers::LayerAICharacter);
  auto& body = model.AddComponent<engine::RigidBody>(mass);
  body.SetKinematic(true);
  body.SetOnlyReportsContacts(true);
  model.AddComponent<BoxCollider>(size, Vec3(0, size.y / 2, 0)).SetTrigger(true);
  if (!flies) AddBox(model, "BulletHitBox", TagsLayers::LayerAIRagdoll, size);
  BoxCollider& bumper = AddBox(model, "Bumper", TagsLayers::LayerAIRagdoll, size);
  // A trigger while the pet walks; during a knock-back the receiver makes this box solid, and the
  // pet lands on it.
  bumper.SetTrigger(true);
  bumper.GetNode().AddComponent<PetVehicleTriggerReceiver>(brain, bumper);
  BoxCollider& thrown = AddBox(model, "ThrownAt", "Dynamics", size);
  thrown.SetTrigger(true);
  brain.GetNode().AddComponent<npc::NpcAiBoxColliderResizeExtension>(brain, thrown, size);
  thrown.GetNode().AddComponent<npc::NpcAiRigidbodyHitExtension>(brain, model.Require<scene::IDamage>(),
                                                                 std::vector<engine::Collider*>{&thrown});
}

void PetTemplate::AddBody(Node& /*root*/, npc::NpcBrain& brain, const npc::MadeBody& made) const {
  constexpr float kInfoGap = 0.45f;  // m from its head to its name
  Node& model = brain.GetNode();
  const Vec3 size = made.size;
  AddHitBox(model, brain, size);
  auto& view = model.AddComponent<PetView>();
  view.Type = type;
  view.CanAttack = canAttack;
  view.InfoViewPoint = Add(model, "Info", {0, size.y + kInfoGap, 0});
  if (type == PetType::Dog) view.PoopSpawnPoint = Add(model, "Droppings", {0, 0.06f, -size.z / 2});
  map::AddMapEntity(model, "map/icons/pet");
  // Must exist before AddWeapon, which looks it up by name to hang the breath on it. AddMount
  // fills it afterwards, since it needs the finished weapon.
  if (isMount) Add(model, "Mount", {});
  vehicles::VehicleWeaponView* gun = AddWeapon(model, size);
  if (gun && !isMount) {
    auto& follower = model.AddComponent<weapons::WeaponFollower>();
    follower.weapon = gun->GetNode();
    // AddWeapon has made this node in front of the model, so it is there whenever there is a gun.
    follower.target = *model.Find("Aim");
    view.WeaponFollower = follower;
    view.WeaponView = gun;
  }
  if (isMount) AddMount(model, size, gun);
  if (charges) model.AddComponent<PetChargeAttack>(brain, charge);
  if (flies) model.AddComponent<PetFlyingBody>(brain, *made.plan.figure);
}

void PetTemplate::Fields(engine::Archive& a) {
  BeastTemplate::Fields(a);
  a("type", type)("canAttack", canAttack)("flies", flies)("charges", charges);
  a("charge", charge)("isMount", isMount)("mount", mount)("isArmed", isArmed)("weapon", weapon);
}

void PetTemplate::Check(const std::function<void(std::string)>& report) const {
  BeastTemplate::Check(report);
  if (type == PetType::None) report("type: which kind of pet is it?");
  if (isArmed && !weapon.bulletTemplate) report("weapon.bulletTemplate: it has nothing to fire");
  // What follows matters for mounts alone, so other pets may leave those settings empty.
  if (!isMount) return;
  if (!mount.limits.groundLayers.mask)
    report("mount.limits.groundLayers: it would find no ground below the sea");
  if (!mount.camera) report("mount.camera: its rider would see nothing");
}

}  // namespace pets
