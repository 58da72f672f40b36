/*
 * Builds the arena, the star and the barrel from code and registers each as a template under a
 * key. The arena's root carries a CollectorMap that lists the start and the slots. Stars and
 * barrels each carry a player trigger, and the item component turns its enter event into a typed
 * event of its own. All measures are local to the template's node, with the floor's top at height
 * 0.
 */
#include "game/minigames/jobs/collector/collector_map.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/player/player_trigger.h"

namespace minigames {

using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;

// The trigger is used without a test, so it has to be set before the item is enabled. The builders
// below set it right after adding the component.
void CollectorBaseItem::OnEnabled() {
  _listening.Add(trigger->onTriggerEnter, [this] { OnCollected(); });
}

// The angle comes from the clock and not from adding up steps, so all stars turn in unison, one
// round in about 2.6 seconds.
void CollectorCollectible::OnUpdate() {
  constexpr float kDegreesPerSecond = 140;
  look->SetLocalRotation(Quat::Yaw(engine::TheClock().Time() * kDegreesPerSecond));
}

namespace {

constexpr float kSide = 100, kWallHeight = 2, kWallWidth = 2, kSlotStep = 7;  // metres
constexpr float kFenceHeight = 60;  // unseen; an explosion throws nobody over it
// Slots run from -45.5 to 45.5 along each axis, which leaves 4.5 metres to the walls at 50.
constexpr int kSlotsPerSide = 14, kTilesPerSide = 10;

void Show(Node& node, MeshBuilder& builder) {
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(builder.Take(), {.simplify = false}));
}

Node& AddSpot(Node& map, const char* name, Vec3 position) {
  Node& spot = Node::Create(name, &map);
  spot.SetLocalPosition(position);
  return spot;
}

void AddFloor(Node& map) {
  constexpr float kTile = kSide / kTilesPerSide, kDepth = 4;
  MeshBuilder builder;
  for (int x = 0; x < kTilesPerSide; ++x) {
    for (int z = 0; z < kTilesPerSide; ++z) {
      builder.Paint((x + z) % 2 ? 0x5C7FB8 : 0x7396CC);
      Vec3 corner(float(x) * kTile - kSide / 2, 0, float(z) * kTile - kSide / 2);
      builder.Panel(corner, {kTile, 0, 0}, {0, 0, kTile}, Vec3::Up());
    }
  }
  Node& floor = Node::Create("Floor", &map);
  floor.layer = core::TagsLayers::LayerIndex("Ground");
  // Centred half its depth down, so that its top meets the painted tiles at height 0. It is wider
  // than the tiles by the walls' width and reaches under them.
  floor.AddComponent<engine::BoxCollider>(Vec3(kSide + 2 * kWallWidth, kDepth, kSide + 2 * kWallWidth),
                                          Vec3(0, -kDepth / 2, 0));
  Show(floor, builder);
}

// Each wall is built on the far side, from 50 to 52 metres out, and then turned into place about
// the middle. At 104 metres long, neighbours overlap in the corners and leave no gap.
void AddWall(Node& map, float yaw) {
  constexpr int kBlocks = 26;
  constexpr float kLength = kSide + 2 * kWallWidth, kBlock = kLength / kBlocks,
                  kOut = (kSide + kWallWidth) / 2;
  MeshBuilder builder;
  for (int i = 0; i < kBlocks; ++i) {
    float x = (float(i) + 0.5f) * kBlock - kLength / 2;
    builder.Paint(i % 2 ? 0xF7F3E8 : 0xE8566E);
    builder.Box({x, kWallHeight / 2, kOut}, {kBlock, kWallHeight, kWallWidth}, 0.2f);
    // Every fourth block, from the second on, carries a lamp: blocks 1, 5, 9 and so on to 25.
    if (i % 4 != 1) continue;
    builder.Paint(0x3D4654);
    builder.Rod({x, kWallHeight, kOut}, {x, 8, kOut}, 0.14f, 0.1f);
    builder.Paint(0xFFE9A8, Surface::Neon);
    builder.Ball({x, 8.4f, kOut}, Vec3::One() * 0.6f);
  }
  Node& wall = Node::Create("Wall", &map);
  wall.SetLocalRotation(Quat::Yaw(yaw));
  // The collider is 60 metres high although the visible wall is only 2.
  wall.AddComponent<engine::BoxCollider>(Vec3(kLength, kFenceHeight, kWallWidth),
                                         Vec3(0, kFenceHeight / 2, kOut));
  Show(wall, builder);
}

void BuildArena(Node& node) {
  AddFloor(node);
  for (float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) AddWall(node, yaw);

  auto& map = node.AddComponent<CollectorMap>();
  const Vec3 start(0, 0.3f, -28);
  map.playerSpawns.emplace_back(AddSpot(node, "Start", start));
  auto along = [](int i) { return (float(i) - (kSlotsPerSide - 1) / 2.0f) * kSlotStep; };
  for (int x = 0; x < kSlotsPerSide; ++x) {
    for (int z = 0; z < kSlotsPerSide; ++z) {
      Vec3 slot(along(x), 0, along(z));
      // Keeps the start clear. The four slots around it are about 5 metres away and are dropped,
      // the next are about 11 away and stay, so 192 of 196 remain.
      if (Vec3::Distance(slot, start) > kSlotStep)
        map.collectiblesSpawns.emplace_back(AddSpot(node, "Slot", slot));
    }
  }
}

player::PlayerTrigger& AddTrigger(Node& node, float radius) {
  node.layer = core::TagsLayers::LayerIndex("Ignore Raycast");
  node.AddComponent<engine::SphereCollider>(radius, Vec3(0, 0.7f, 0)).SetTrigger(true);
  return node.AddComponent<player::PlayerTrigger>();
}

void BuildStar(Node& node) {
  engine::Outline star;
  // Ten corners, 36 degrees apart, switch between radius 1.1 and 0.5, which gives five points.
  for (int i = 0; i < 10; ++i) {
    Vec3 corner = Quat::Yaw(36.0f * float(i)).Forward() * (i % 2 ? 0.5f : 1.1f);
    star.push_back({corner.x, corner.z});
  }
  MeshBuilder builder;
  builder.Paint(0xFFC531, Surface::Neon);
  builder.Turned({{1.3f, 0}, {1.3f, 0.06f}, {1.15f, 0.06f}, {1.15f, 0}}, 24);
  {
    auto upright = builder.At({0, 1.5f, 0}, Quat::FromEuler(-90, 0, 0));
    builder.Extrude(star, -0.16f, 0.16f, 0, {}, true);
  }
  // The mesh sits on a child so that turning it leaves the root and its trigger alone.
  Node& look = Node::Create("Star", &node);
  Show(look, builder);
  player::PlayerTrigger& trigger = AddTrigger(node, 1.5f);
  auto& item = node.AddComponent<CollectorCollectible>();
  item.trigger = trigger;
  item.look = look;
}

void BuildBarrel(Node& node) {
  MeshBuilder builder;
  builder.Paint(0xE23D3D, Surface::Paint);
  builder.Turned({{0.46f, 0}, {0.52f, 0.08f}, {0.52f, 1.22f}, {0.46f, 1.3f}, {0, 1.3f}}, 14);
  builder.Paint(0xF7F3E8);
  builder.Turned({{0.52f, 0.5f}, {0.55f, 0.52f}, {0.55f, 0.78f}, {0.52f, 0.8f}}, 14);
  Show(node, builder);
  // Slightly wider than the barrel's 0.55 band. The builder adds no solid collider, so a car
  // drives into the trigger and is not stopped by the barrel itself.
  player::PlayerTrigger& trigger = AddTrigger(node, 0.6f);
  node.AddComponent<CollectorObstacle>().trigger = trigger;
}

ENGINE_TEMPLATE("collector/arena", BuildArena);
ENGINE_TEMPLATE("collector/star", BuildStar);
ENGINE_TEMPLATE("collector/barrel", BuildBarrel);

}  // namespace
}  // namespace minigames
