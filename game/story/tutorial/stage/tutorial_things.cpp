// The templates of what stands in the park for the welcome tutorial.

#include "engine/anim/tween.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/brain/npc_brain.h"
#include "game/player/health/player_respawn_point.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/weapons/model/weapon_models.h"
#include "game/world/interactables/mechanisms/interactive_door.h"
#include "game/world/interactables/pickups/weapon_pickups.h"

namespace story {
using core::TagsLayers;
using engine::MeshBuilder;
using engine::Node;
using engine::Vec3;
namespace {

constexpr uint32_t kGold = 0xFFC531;

template <class T>
T& Require(const char* key) {
  return engine::TheContent().Require<T>(key);
}

void AddRing(Node& parent, float radius) {
  MeshBuilder b;
  b.Paint(kGold, engine::Surface::Lamp, 3);
  b.Turned({{radius, 0.02f}, {radius, 0.14f}, {radius * 0.88f, 0.14f}, {radius * 0.88f, 0.02f}}, 32);
  Node& ring = Node::Create("Glow", &parent);
  ring.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take())).castsShadow = false;
  engine::TweenLocalScale(ring, {1, 1, 1}, {1.1f, 2.2f, 1.1f},
                          {.duration = 0.6f, .loop = engine::Loop::PingPong});
}

void BuildRing(Node& root) { AddRing(root, 1.4f); }

// The node is the middle of his body.
void BuildSpawnPoint(Node& root) {
  auto& point = root.AddComponent<player::PlayerRespawnPoint>();
  point.respawnType = player::RespawnType::Home;
  point.spawnId = &Require<core::WorldId>("places/tutorial");
}

// The Drabs open no doors: they wait before a shut one, far enough from it for their fists. But those whom he shuts in
// with him push it open again.
class Doorstep : public engine::Component {
 public:
  Doorstep(world::InteractiveDoor& door, engine::NavObstacle& room) : _door(door), _room(room) {
    _room.carves = true;
  }
  void OnUpdate() override {
    constexpr float kPatience = 0.8f;  // s
    _shutFor = _door.IsOpened() ? 0 : _shutFor + engine::TheClock().DeltaTime();
    if (_shutFor > 0 && (_shutFor < kPatience || _room.IsEnabled())) return;
    const bool isTrap = _shutFor > 0 && IsSomebodyIn();
    if (isTrap) _door.Interact();
    _room.SetEnabled(_shutFor > 0 && !isTrap);
  }

 private:
  bool IsSomebodyIn() const {
    constexpr Vec3 kMiddle{0.84f, 1, -1.7f},
        kHalf{1.9f, 0.7f, 1.5f};  // of the shed, as its shut door sees it
    const auto found =
        engine::ThePhysics().OverlapBox(GetNode().ToWorld(kMiddle), kHalf, GetNode().Rotation(),
                                        engine::LayerMask(TagsLayers::GetAICharacterLayer()));
    return std::ranges::any_of(found, [](const engine::Found& one) {
      const auto* brain = one.node->GetInParents<npc::NpcBrain>();
      return brain && !brain->IsDead();
    });
  }

  world::InteractiveDoor& _door;
  engine::NavObstacle& _room;
  float _shutFor = 0;  // s
};

// The node is the foot of its hinge.
void BuildShedDoor(Node& root) {
  constexpr Vec3 kSize{1.68f, 2.15f, 0.07f}, kMiddle{kSize.x / 2, kSize.y / 2 + 0.03f, 0};
  constexpr int kPlanks = 5;
  MeshBuilder b;
  for (int i = 0; i < kPlanks; ++i) {
    b.Paint(i % 2 ? 0xD9573A : 0xE4643F);
    b.Box({(float(i) + 0.5f) * kSize.x / kPlanks, kMiddle.y, 0}, {kSize.x / kPlanks, kSize.y, kSize.z},
          0.012f);
  }
  b.Paint(0xF7F3E8);
  for (float y : {0.45f, 1.75f}) b.Box({kMiddle.x, y, 0}, {kSize.x - 0.1f, 0.14f, kSize.z + 0.05f}, 0.012f);
  b.Paint(kGold, engine::Surface::Metal);
  b.Ball({kSize.x - 0.17f, 1.08f, 0}, {0.06f, 0.06f, 0.12f});
  // Its planks would grow into each other at the distance from which it is first seen.
  root.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take(), {.simplify = false}));
  root.AddComponent<engine::BoxCollider>(kSize, kMiddle);
  auto& door = root.AddComponent<world::InteractiveDoor>();
  door.maxAngle = 95;  // inwards: not into his face
  constexpr float kFists = 0.5f;
  Node& room = Node::Create("Room for fists", &root);
  root.AddComponent<Doorstep>(
      door, room.AddComponent<engine::NavObstacle>(Vec3(kSize.x, kSize.y, 2 * kFists), kMiddle));
}

void BuildBat(Node& root) {
  root.layer = TagsLayers::LayerIndex(TagsLayers::LayerIgnoreRaycast);
  // Whoever steps into the shed has it, before it seems to stand in his fist.
  root.AddComponent<engine::SphereCollider>(1.05f, Vec3::Up()).SetTrigger(true);
  root.AddComponent<world::InteractiveWeaponPickup>(Require<shop::GiftPickupItem>("pickups/tutorial_bat"),
                                                    nullptr);
  AddRing(root, 0.8f);

  Node& turning = Node::Create("Turning", &root);
  turning.SetLocalPosition({0, 0.95f, 0});
  engine::TweenLocalRotation(turning, {}, {0, 360, 0},
                             {.duration = 3, .ease = engine::ease::Linear, .loop = engine::Loop::Restart});
  Node& model = Node::Create("Model", &turning);
  model.SetLocalRotation(engine::Quat::FromEuler(0, 0, 25));
  model.SetLocalScale({1.3f, 1.3f, 1.3f});
  model.AddComponent<engine::MeshRenderer>(weapons::WeaponModelOf("bat").whole);
}

void BuildCamera(Node& root) { root.AddComponent<engine::VirtualCamera>().fieldOfView = 45; }

}  // namespace

ENGINE_TEMPLATE("tutorial/spawn_point", BuildSpawnPoint);
ENGINE_TEMPLATE("tutorial/ring", BuildRing);
ENGINE_TEMPLATE("tutorial/shed_door", BuildShedDoor);
ENGINE_TEMPLATE("tutorial/bat", BuildBat);
ENGINE_TEMPLATE("tutorial/camera", BuildCamera);

}  // namespace story
