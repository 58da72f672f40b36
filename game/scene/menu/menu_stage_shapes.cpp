// What the place behind the main menu is made of.

#include <unordered_map>

#include "engine/engine.h"
#include "engine/math/linear.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/scenery/light_map.h"
#include "engine/render/scenery/sea.h"
#include "engine/render/scenery/static_batch.h"
#include "game/scene/menu/menu_stage.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/world/city/landmarks/ferris_wheel.h"
#include "game/world/city/pieces/city_cell.h"
#include "game/world/models/gulls.h"

namespace scene {
namespace {

using engine::Color;
using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec2;
using engine::Vec3;

// Metres. The promenade ends at kEdge with a step down to the beach; a bay for cars is cut into it on the right.
constexpr float kWidth = 60, kBack = -12, kEdge = 12.7f;
constexpr float kBayLeft = 1.75f, kBayEnd = 11.2f, kBayDepth = 0.12f, kKerb = 0.22f;
constexpr float kShore = 18, kSeaSurface = -1.5f;
constexpr float kLightReach = 26;  // of the lamps' map, to each side

void Floor(MeshBuilder& b, float x0, float x1, float z0, float z1, float y) {
  auto point = [&](float x, float z) { return b.Point({x, y, z}, {0, 1, 0}, {x, z}); };
  b.Quad(point(x0, z0), point(x1, z0), point(x1, z1), point(x0, z1));
}

engine::Mesh Ground() {
  MeshBuilder b;
  b.Paint(0xC9BFAE, Surface::Pavement, 2);
  Floor(b, -kWidth, kBayLeft, kBack, kEdge, 0);
  Floor(b, kBayLeft, kWidth, kBayEnd, kEdge, 0);
  b.Paint(0x706E74, Surface::Asphalt, 1);
  Floor(b, kBayLeft, kWidth, kBack, kBayEnd, -kBayDepth);
  b.Paint(0xF4E9C9, Surface::Asphalt, 1);
  for (float x = kBayLeft + 3.1f; x < 20; x += 3)
    Floor(b, x, x + 0.12f, kBayEnd - 5.2f, kBayEnd - 0.3f, -kBayDepth + 0.01f);
  b.Paint(0xE3DACA);
  b.Box({kBayLeft, -0.1f, (kBack + kBayEnd) / 2}, {kKerb, 0.23f, kBayEnd - kBack + kKerb}, 0.03f);
  b.Box({(kBayLeft + kWidth) / 2, -0.1f, kBayEnd}, {kWidth - kBayLeft, 0.23f, kKerb}, 0.03f);
  b.Box({0, -0.5f, kEdge + 0.1f}, {2 * kWidth, 1.02f, 0.4f}, 0.03f);
  b.Paint(0xF0DDA8, Surface::Sand);
  const Vec2 slope[] = {{kEdge, -0.4f}, {kShore - 2, -1.1f}, {kShore, kSeaSurface}, {kShore + 14, -4}};
  for (int i = 0; i < 3; ++i) {
    Vec2 from = slope[i], to = slope[i + 1];
    Vec3 normal = Vec3(0, to.x - from.x, from.y - to.y).Normalized();
    auto point = [&](float x, Vec2 at) { return b.Point({x, at.y, at.x}, normal, {x, at.x}); };
    b.Quad(point(-kWidth * 2, from), point(kWidth * 2, from), point(kWidth * 2, to), point(-kWidth * 2, to));
  }
  return b.Take();
}

// Hills and towers on the far side of the bay; the middle stays open for the sun.
engine::Mesh FarShore() {
  constexpr uint32_t walls[] = {0xF2E3C6, 0xE8C9A0, 0xA9C4DA, 0xE6B8B0, 0xCFC7E0};
  MeshBuilder b(11);
  for (float side : {-1.0f, 1.0f}) {
    for (int i = 0; i < 5; ++i) {
      float x = side * (330 + 170 * float(i));
      b.Paint(i % 2 ? 0x7FAF62 : 0x6FA868, Surface::Leaf);
      b.Blob({x, -12, 1500}, {190, (38 + 16 * float(i)) * b.random.Range(0.8f, 1.2f), 120}, 2, 0.12f, 0.6f);
    }
    for (int i = 0; i < 12; ++i) {
      float x = side * (250 + 52 * float(i) + b.random.Range(-12.0f, 12.0f)),
            height = b.random.Range(30.0f, 95.0f);
      b.Paint(walls[i % 5], Surface::FarWindows, b.random.Range(0, 255));
      b.Box({x, height / 2 - 4, 1340}, {b.random.Range(18.0f, 32.0f), height, 20}, 0);
    }
  }
  return b.Take();
}

engine::CoastMap Coast() {
  constexpr float far = 1000, reach = 90;
  return engine::CoastMap::FromIslands({{{-far, -far}, {far, -far}, {far, kShore}, {-far, kShore}}},
                                       {-reach, kShore - reach, 2 * reach, 2 * reach}, 64);
}

struct Shapes {
  struct Group {
    engine::ModelRef model;
    std::vector<engine::ModelCopy> copies;
  };
  engine::ModelRef ground, farShore;
  std::vector<Group> groups;
  std::vector<engine::LampGlow> glows;
  engine::LightTile light;
  engine::CoastMap coast;
};

Shapes MakeShapes(const std::vector<StageProp>& props) {
  Shapes made;
  made.ground = engine::Model::Make(Ground(), {.simplify = false});
  made.farShore = engine::Model::Make({{FarShore(), 9000}});
  made.coast = Coast();
  world::ShapeStore store;
  std::unordered_map<const world::Shape*, size_t> groups;
  std::vector<world::ShapeRef> kept;
  std::vector<engine::TownLamp> lamps;
  std::vector<engine::TownShade> shades;
  for (const StageProp& prop : props) {
    bool isBuilding = !world::Recipes::FindProp(prop.kind);
    world::ShapeRef shape;
    if (isBuilding) {
      world::PlacedBuilding building;
      building.order.kind = prop.kind;
      building.order.size = prop.size;
      building.position = prop.at;
      shape = store.Get(building);
    } else {
      shape = store.Get(world::PropOrder{prop.kind, prop.variant});
    }
    kept.push_back(shape);
    auto [found, isNew] = groups.try_emplace(shape.get(), made.groups.size());
    if (isNew) made.groups.push_back({shape->model, {}});
    Color tint = prop.color.a > 0 ? prop.color : Color();
    made.groups[found->second].copies.push_back(
        {prop.at, prop.yaw, Vec3(prop.scale, prop.scale, prop.scale), tint});

    auto place = [&](Vec3 p) { return prop.at + Quat::Yaw(prop.yaw) * (p * prop.scale); };
    for (const world::PartLight& light : shape->part.lights)
      lamps.push_back({place(light.position), engine::ToLinear(light.color, light.strength), light.radius});
    for (const world::PartGlow& glow : shape->part.glows) {
      made.glows.push_back({place(glow.position), engine::ToLinear(glow.color, glow.strength),
                            glow.size / 2 * prop.scale, glow.streak});
    }
    constexpr float half = 0.5f;
    if (!isBuilding) shades.push_back({{prop.at.x - half, prop.at.z - half, 2 * half, 2 * half}, 0.35f});
  }
  made.light = engine::BakeLightTile({-kLightReach, -kLightReach}, 2 * kLightReach, lamps, shades);
  return made;
}

}  // namespace

engine::Task<> MenuStage::Furnish(engine::Ref<MenuStage> stage) {
  auto work = engine::OnWorker([props = stage->_data.props] { return MakeShapes(props); });
  Shapes made = co_await work;
  if (!stage) co_return;
  const MenuStageData& data = stage->_data;
  Node& root = stage->GetNode();

  Node::Build("Promenade", &root, [&](Node& node) {
    auto& batch = node.AddComponent<engine::StaticBatch>();
    batch.Add(made.ground, engine::ModelCopy(), false);
    batch.Add(made.farShore, engine::ModelCopy(), false);
    for (const Shapes::Group& group : made.groups) batch.Add(group.model, group.copies);
    for (const engine::LampGlow& glow : made.glows) batch.Add(glow);
    node.AddComponent<engine::TownLight>(std::move(made.light));
  });
  Node::Build("Sea", &root, [&](Node& node) {
    node.SetPosition({0, kSeaSurface, 0});
    node.AddComponent<engine::Sea>(std::move(made.coast));
  });
  Node::Build("Ferris wheel", &root, [&](Node& node) {
    node.SetPose(data.wheel, Quat::Yaw(data.wheelYaw));
    node.AddComponent<world::FerrisWheel>();
  });
  Node::Build("Car", &root, [&](Node& node) {
    node.SetPose(data.carAt, Quat::Yaw(data.carYaw));
    node.AddComponent<vehicles::VehicleModel>(data.car, data.carColor);
  });
  Node::Create("Gulls", &root).AddComponent<world::Gulls>(Vec3(-30, 9, 60), Vec3(30, 9, 60), 5);
}

}  // namespace scene
