// Helper shapes in the running city: what is rented out, who is a unit, the streaming's cells, the camera's view. They
// cast no shadow and vanish with their switch.

#include <algorithm>
#include <functional>

#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/debug/debug_tools.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"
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
  // Thin lines are this model too, much smaller.
  return engine::Model::Make(builder.Take(), {.distance = 1e5f, .simplify = false});
}

// Draws anew in every frame what its function names.
class Markers : public engine::Component {
 public:
  using Place = std::function<void(Vec3 position, Vec3 size, float yaw)>;
  using Draw = std::function<void(const Place&)>;
  Markers(engine::ModelRef shape, Draw draw, float alpha)
      : _shape(std::move(shape)), _draw(std::move(draw)), _alpha(alpha) {}

  void OnUpdate() override {
    size_t used = 0;
    _draw([&](Vec3 position, Vec3 size, float yaw) {
      if (used == _nodes.size()) {
        Node& node = Node::Create("Marker", &GetNode());
        node.AddComponent<engine::MeshRenderer>(_shape, engine::Color{1, 1, 1, _alpha}).castsShadow = false;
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
  float _alpha;
  std::vector<Node*> _nodes;
};

// What one switch draws in one colour.
struct Layer {
  uint32_t color;
  bool isBall;
  Markers::Draw draw;
  float alpha = 1;  // the player stands within the large ones
};

Switch MarkerSwitch(const char* name, std::vector<Layer> layers) {
  auto node = std::make_shared<engine::Ref<Node>>();
  return {name, [node] { return bool(*node); },
          [=](bool on) {
            if (*node) (*node)->Destroy();
            node->Clear();
            if (!on) return;
            *node = Node::Create(name);
            for (const Layer& layer : layers) {
              Node::Create("Layer", node->Get())
                  .AddComponent<Markers>(Shape(layer.color,
                                               [&](engine::MeshBuilder& b) {
                                                 layer.isBall ? b.Ball({}, Vec3::One(), 12)
                                                              : b.Box({}, Vec3::One(), 0);
                                               }),
                                         layer.draw, layer.alpha);
            }
          }};
}

template <class T>
void Balls(const Markers::Place& place) {
  constexpr float kRadius = 3.6f;  // m
  for (auto* each : scene::GameObjects::GetSceneObjects<T>()) {
    if (each->IsActive()) place(each->GetNode().Position(), Vec3::One() * kRadius, 0);
  }
}

// --- the streaming's grid. Heights are above the player's feet: the city is not flat. ---

float Ground() { return Game().PlayerHandler->GetGroundPosition().y; }

void DrawOutline(const Markers::Place& place, const world::BoundsModel& square, float width) {
  constexpr float kHeight = 5;
  const Vec3 middle = (square.min + square.max) / 2, size = square.max - square.min;
  for (float side : {-0.5f, 0.5f}) {
    place({middle.x + side * size.x, Ground(), middle.z}, {width, kHeight, size.z}, 0);
    place({middle.x, Ground(), middle.z + side * size.z}, {size.x, kHeight, width}, 0);
  }
}

void DrawSquare(const Markers::Place& place, const world::PositionModel& at, float height) {
  const Vec3 size = at.bounds.max - at.bounds.min;
  place({at.center.x, Ground(), at.center.z}, {size.x, height, size.z}, 0);
}

const std::vector<world::WorldSection>& Sections() { return Game().WorldModule->GetExplorer().Sections(); }

bool IsActive(const world::WorldSection& section) {
  return std::ranges::any_of(section.Cells, &world::WorldCell::IsActive);
}

void DrawSections(const Markers::Place& place) {
  for (const world::WorldSection& section : Sections()) DrawOutline(place, section.Position.bounds, 10);
}
void DrawCells(const Markers::Place& place) {
  for (const world::WorldSection& section : Sections()) {
    for (const world::WorldCell& cell : section.Cells) DrawOutline(place, cell.Model.position.bounds, 5);
  }
}
void DrawActiveSections(const Markers::Place& place) {
  for (const world::WorldSection& section : Sections()) {
    if (IsActive(section)) DrawSquare(place, section.Position, 2);
  }
}
void DrawActiveCells(const Markers::Place& place) {
  for (const world::WorldCell* cell : Game().WorldModule->GetExplorer().LoadedCells().Items()) {
    if (cell->IsActive()) DrawSquare(place, cell->Model.position, 3);
  }
}

// --- the box round all that is seen of the vehicle that he looks at ---

void DrawBounds(const Markers::Place& place) {
  constexpr float kLine = 0.04f;  // m
  const player::PlayerHandler& player = *Game().PlayerHandler;
  const Vec3 before = player.GetPosition() + player.GetDirection() * 10;
  const npc::CarUnit* nearest = nullptr;
  for (const npc::CarUnit* car : Game().Find<npc::SpawnManager>()->Car.Spawned()) {
    if (!nearest || Vec3::Distance(car->Position(), before) < Vec3::Distance(nearest->Position(), before))
      nearest = car;
  }
  if (!nearest || !nearest->Transform()) return;
  engine::Bounds all = engine::Bounds::FromCenter(nearest->Position(), Vec3::One());
  for (const auto* part : nearest->Transform()->GetBelow<engine::MeshRenderer>(false)) {
    if (!part->IsActive() || !part->GetModel()) continue;
    const engine::Bounds& box = part->GetModel()->GetBounds();
    for (int corner = 0; corner < 8; ++corner) {
      all.Add(part->GetNode().ToWorld({corner & 1 ? box.max.x : box.min.x, corner & 2 ? box.max.y : box.min.y,
                                       corner & 4 ? box.max.z : box.min.z}));
    }
  }
  const Vec3 middle = all.Center(), size = all.Size();
  for (float a : {-0.5f, 0.5f}) {
    for (float b : {-0.5f, 0.5f}) {
      place(middle + Vec3(0, a * size.y, b * size.z), {size.x, kLine, kLine}, 0);
      place(middle + Vec3(a * size.x, 0, b * size.z), {kLine, size.y, kLine}, 0);
      place(middle + Vec3(a * size.x, b * size.y, 0), {kLine, kLine, size.z}, 0);
    }
  }
}

// --- how wide two cameras see ---

void DrawView(const Markers::Place& place, const Node* eye, float fov) {
  constexpr float kLength = 10;
  if (!eye) return;
  for (float side : {-1.0f, 1.0f}) {
    const float yaw = eye->Rotation().Euler().y + side * fov;
    place(eye->Position() + engine::Quat::Yaw(yaw) * Vec3(0, -0.5f, kLength / 2), {0.03f, 0.03f, kLength},
          yaw);
  }
}
void DrawPlayersView(const Markers::Place& place) {
  if (const engine::Camera* camera = Game().PlayerHandler->GetCurrentCamera())
    DrawView(place, &camera->GetNode(), camera->fieldOfView / 2);
}
void DrawVehiclesView(const Markers::Place& place) {
  if (const auto* camera = scene::GameObjects::GetSceneObject<vehicles::VehicleCamera>())
    DrawView(place, &camera->GetNode(), vehicles::VehicleCamera::CameraMinFov / 2);
}

}  // namespace

Page MarkersPage() {
  Page page{"Markers"};
  page.switches = {
      MarkerSwitch("Rented weapons", {{0xFF0000, true, Balls<world::InteractiveWeaponTempPickup>, 0.35f}}),
      MarkerSwitch("Units", {{0xFF0000, true, Balls<npc::UnitData>, 0.35f}}),
      MarkerSwitch("Nearest vehicle's bounds", {{0x0000FF, false, DrawBounds}}),
      MarkerSwitch("Streaming", {{0x0000FF, false, DrawSections},
                                 {0xFF00FF, false, DrawCells},
                                 {0xFFEB04, false, DrawActiveSections, 0.25f},
                                 {0x000000, false, DrawActiveCells, 0.25f}}),
      MarkerSwitch("Cameras' views",
                   {{0xFF0000, false, DrawPlayersView}, {0x000000, false, DrawVehiclesView}})};
  return page;
}

}  // namespace debug
