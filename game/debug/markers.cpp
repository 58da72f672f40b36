// Helper shapes in the running city: what is rented out, who is a unit, the streaming's cells, the camera's view. They
// cast no shadow and vanish with their switch.

#include <cmath>
#include <functional>

#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/debug/debug_tools.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"
#include "game/world/streaming/world_explorer.h"
#include "game/world/world_module.h"

namespace debug {
namespace {

using engine::Color;
using engine::Node;
using engine::Vec3;

engine::ModelRef Shape(uint32_t color, const std::function<void(engine::MeshBuilder&)>& build) {
  engine::MeshBuilder builder;
  builder.Paint(color, engine::Surface::Neon);
  build(builder);
  return engine::Model::Make(builder.Take(), {.simplify = false});
}

// Draws anew in every frame what its function names.
class Markers : public engine::Component {
 public:
  using Place = std::function<void(Vec3 position, Vec3 size, float yaw)>;
  using Draw = std::function<void(const Place&)>;
  Markers(engine::ModelRef shape, Draw draw) : _shape(std::move(shape)), _draw(std::move(draw)) {}

  void OnUpdate() override {
    size_t used = 0;
    _draw([&](Vec3 position, Vec3 size, float yaw) {
      if (used == _nodes.size()) {
        Node& node = Node::Create("Marker", &GetNode());
        node.AddComponent<engine::MeshRenderer>(_shape).castsShadow = false;
        _nodes.push_back(&node);
      }
      Node& node = *_nodes[used++];
      node.SetActive(true);
      node.SetPose(position, engine::Quat::Yaw(yaw));
      node.SetLocalScale(size);
    });
    for (size_t i = used; i < _nodes.size(); ++i) _nodes[i]->SetActive(false);
  }

 private:
  engine::ModelRef _shape;
  Draw _draw;
  std::vector<Node*> _nodes;
};

Switch MarkerSwitch(const char* name, uint32_t color, bool isBall, Markers::Draw draw) {
  auto node = std::make_shared<engine::Ref<Node>>();
  return {name, [node] { return bool(*node); },
          [=](bool on) {
            if (*node) (*node)->Destroy();
            node->Clear();
            if (!on) return;
            *node = Node::Create(name);
            (*node)->AddComponent<Markers>(Shape(color,
                                                 [isBall](engine::MeshBuilder& b) {
                                                   isBall ? b.Ball({}, Vec3::One(), 12)
                                                          : b.Box({}, Vec3::One(), 0);
                                                 }),
                                           draw);
          }};
}

template <class T>
Markers::Draw Balls(float radius) {
  return [radius](const Markers::Place& place) {
    for (auto* each : scene::GameObjects::GetSceneObjects<T>()) {
      if (each->IsActive()) place(each->GetNode().Position(), Vec3::One() * radius, 0);
    }
  };
}

// A bar along each side of a loaded square.
void DrawCells(const Markers::Place& place) {
  constexpr float kHeight = 2, kWide = 0.5f;
  const float ground = Game().PlayerHandler->GetGroundPosition().y;
  for (const world::WorldCell* cell : Game().WorldModule->GetExplorer().LoadedCells().Items()) {
    const world::BoundsModel& square = cell->Model.position.bounds;
    const Vec3 middle = (square.min + square.max) / 2, size = square.max - square.min;
    for (float side : {-0.5f, 0.5f}) {
      place({middle.x + side * size.x, ground, middle.z}, {kWide, kHeight, size.z}, 0);
      place({middle.x, ground, middle.z + side * size.z}, {size.x, kHeight, kWide}, 0);
    }
  }
}

void DrawView(const Markers::Place& place) {
  constexpr float kLength = 10;
  const engine::Camera* camera = Game().PlayerHandler->GetCurrentCamera();
  if (!camera) return;
  const Node& eye = camera->GetNode();
  for (float side : {-1.0f, 1.0f}) {
    const float yaw = eye.Rotation().Euler().y + side * camera->fieldOfView / 2;
    place(eye.Position() + engine::Quat::Yaw(yaw) * Vec3(0, -0.5f, kLength / 2), {0.03f, 0.03f, kLength},
          yaw);
  }
}

}  // namespace

Page MarkersPage() {
  Page page{"Markers"};
  page.switches = {
      MarkerSwitch("Rented weapons", 0xFF0000, true, Balls<world::InteractiveWeaponTempPickup>(3.6f)),
      MarkerSwitch("Units", 0xFF0000, true, Balls<npc::UnitData>(0.6f)),
      MarkerSwitch("Streaming", 0xFFEB04, false, DrawCells),
      MarkerSwitch("Camera's view", 0x2060FF, false, DrawView)};
  return page;
}

}  // namespace debug
