// What Verity's creature, its cage and its chest are made of.

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/make.h"
#include "game/adventures/verity/altar/verity_altar_view.h"
#include "game/adventures/verity/creature/rolling_sound.h"
#include "game/adventures/verity/creature/sorry_bubble.h"
#include "game/adventures/verity/creature/verity_captured_view.h"
#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/pieces.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/markers/markers.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/world/interactables/pickups/gift_pickups.h"
#include "game/world/things/things_builder.h"

namespace adventures {

using core::TagsLayers;
using engine::Node;
using engine::Quat;
using engine::Vec3;

static engine::AudioSource& AddVoice(Node& node) {
  auto& voice = node.AddComponent<engine::AudioSource>();
  voice.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  voice.spatialBlend = 1;
  return voice;
}

SorryBubble SorryBubble::Make(Node& over, float height) {
  constexpr float kAbove = 0.55f, kUnit = 0.006f;  // m
  Node& view = Node::Create("Sorry", &over);
  view.SetLocalPosition({0, height + kAbove, 0});
  ui::FacingSheet("Sheet", 300, 90, kUnit)
      .With(core::pieces::Plate("Bubble", "message")
                .Center()
                .Pad({20, 10})
                .With(core::pieces::Word(core::WordIDs::verity_sorry, "message")))
      .Build(view);
  view.SetActive(false);
  return {view, AddVoice(over)};
}

namespace {

constexpr float kSize = 1;  // m across

// People, cars, shots and the player's look all find it.
void BuildFollower(Node& root) {
  root.layer = TagsLayers::LayerIndex(TagsLayers::LayerDynamics);
  auto& agent = root.AddComponent<engine::NavAgent>();
  agent.SetEnabled(false);
  agent.speed = 7.5f;
  agent.acceleration = 25;
  agent.radius = kSize / 2, agent.height = kSize;
  agent.avoidance = engine::NavAvoidance::None;  // it bumps into people
  root.AddComponent<engine::RigidBody>(20.0f).SetKinematic(true);
  root.AddComponent<engine::SphereCollider>(kSize / 2, Vec3(0, kSize / 2, 0));
  root.AddComponent<scene::NotGrabbable>();
  root.AddComponent<scene::UnitDamageReceiver>();
  auto& view = root.AddComponent<VerityFollowerView>();
  view.radarTarget = root.AddComponent<VerityRadarTarget>(VerityRadarState::MakeFriends);
  view.visualRoot = npc::VerityBall::Make(root, kSize);
  const SorryBubble sorry = SorryBubble::Make(root, kSize);
  view.sorryView = sorry.view;
  view.sorryAudioSource = sorry.voice;
  RollingSound::AddTo(root);
}
ENGINE_TEMPLATE("verity/follower", BuildFollower);

void BuildCaptured(Node& root) {
  auto& view = root.AddComponent<VerityCapturedView>();
  view.faceRenderer = npc::VerityBall::Make(root, kSize);
  view.audioSource = AddVoice(root);
  view.grumble = engine::TheContent().Find<engine::AudioClip>("beasts/verity caged");
  view.verticalCurve = engine::Curve{{0, 0},        {0.15f, 0.5f}, {0.3f, 0.84f}, {0.5f, 1},
                                     {0.7f, 0.84f}, {0.85f, 0.5f}, {1, 0}};  // up, and down onto its seat
}
ENGINE_TEMPLATE("verity/captured", BuildCaptured);

// The game's own words on the boards that world::VeritySign leaves empty.
void AddWords(Node& sign, VerityAltarView& view) {
  constexpr float kUnit = 0.005f;  // m
  Node& board = Node::Create("Words", &sign);
  board.SetLocalPose({0.05f, 1.47f, 0.09f}, Quat::FromEuler(0, 0, 2.5f));
  ui::FacingSheet("Sheet", 390, 220, kUnit)
      .With(engine::make::Text("", "title")
                .Fill()
                .Align(engine::Place::Center)
                .FontSize(48)
                .Keep(view.altarText))
      .Build(board);
}

void BuildAltar(Node& root) {
  constexpr float kReach = 5;  // m: as far behind it rolls when he stands before the cage
  constexpr Vec3 kHinge(-0.752f, 0, 0.998f), kTop(0, 0.4f, 0);  // of the cage's door; the ring's upper step
  auto& view = root.AddComponent<VerityAltarView>();
  root.AddComponent<engine::SphereCollider>(kReach, Vec3()).SetTrigger(true);
  view.radarTarget = root.AddComponent<VerityRadarTarget>(VerityRadarState::InSecretPlace);
  view.audioSource = AddVoice(root);
  world::AddPart(root, "VerityAltar", {}, {.shines = true});
  Node& cage = world::AddPart(root, "VerityCage", kTop);
  view.cage = cage;
  view.door = world::AddPart(cage, "VerityCageDoor", kHinge);
  view.openedDoorRotation = {0, -110, 0};
  Node& point = Node::Create("VerityPoint", &root);
  point.SetLocalPosition(kTop + Vec3(0, 0.33f, 0));
  view.verityPoint = point;
  Node& sign = world::AddPart(root, "VeritySign", {-3.4f, 0, 3.6f}, {.variant = 2, .shines = true});
  sign.SetLocalRotation(Quat::Yaw(12));
  AddWords(sign, view);
}
ENGINE_TEMPLATE("verity/altar", BuildAltar);

// Who opens it has the pet.
void BuildChest(Node& root) {
  constexpr float kAbove = 1.5f, kFall = 4;  // m: the altar's steps are high, and the cage's floor is gone
  const engine::Color gold = engine::Color::Hex(0xFFBE33);
  engine::Hit ground;
  if (engine::ThePhysics().Raycast(root.Position() + Vec3::Up() * kAbove, -Vec3::Up(), kFall,
                                   engine::LayerMask(TagsLayers::WorldLayers), &ground))
    root.SetPosition(ground.point);
  Node& chest = world::AddPart(root, "Chest", {}, {.color = gold});
  world::AddHint(chest, 1.3f);
  auto& pickup = chest.AddComponent<world::InteractiveGiftPickup>(
      *core::ProviderContainer::Instance->InventoryMachine->Settings().inventory,
      engine::TheContent().Require<shop::GiftPickupItem>("pickups/verity"));
  pickup.openAnimation = world::AddChestLid(chest, gold);
  Node& inside = Node::Create("Verity", &chest);
  inside.SetLocalPosition({0, 0.42f, 0});
  inside.SetActive(false);  // there is no room for it below the lid
  npc::VerityBall::Make(inside, 0.5f).SetMood(npc::Mood::Happy);
  pickup.openAnimation->Events().onStarted.Add(&inside, [&inside] { inside.SetActive(true); });
  chest.AddComponent<VerityRadarTarget>(VerityRadarState::ClaimPet);
}
ENGINE_TEMPLATE("verity/chest", BuildChest);

}  // namespace
}  // namespace adventures
