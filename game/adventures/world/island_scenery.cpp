/*
 * Raises an island's glowing ruins and its drifting particles over several frames. Instantiating
 * the template only adds a Raiser to the root; when that starts, it runs Raise as a coroutine,
 * which makes the air first and then the ruins. Air then keeps its own node ahead of the main
 * camera.
 */
#include "game/adventures/world/island_scenery.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/feedback/particle_effect.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/effects.h"
#include "engine/scene/node.h"
#include "game/scene/objects/game_objects.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/city/pieces/prop_node.h"

ENGINE_ASSET(adventures::IslandScenery);

namespace adventures {

using engine::Node;
using engine::Vec3;

namespace {

// Spores, flakes or sparks around whoever looks.
class Air : public engine::Component {
 public:
  void OnLateUpdate() override {
    // Without a main camera the particles stay where they last were.
    if (const engine::Camera* camera = engine::Camera::Main())
      GetNode().SetPosition(camera->GetNode().Position() + camera->GetNode().Forward().Flat() * kAhead);
  }

 private:
  static constexpr float kAhead = 6;  // metres
};

class Raiser : public engine::Component {
 public:
  explicit Raiser(std::function<engine::Routine(Node&)> raise) : _raise(std::move(raise)) {}
  void OnStarted() override { StartCoroutine(_raise(GetNode())); }

 private:
  std::function<engine::Routine(Node&)> _raise;
};

}  // namespace

// A template's build function returns at once, so the work that takes frames is passed to a
// component that can run a coroutine. The lambda holds this, so the asset must live until the last
// ruin stands.
IslandScenery::IslandScenery()
    : Template(
          [this](Node& root) { root.AddComponent<Raiser>([this](Node& self) { return Raise(self); }); }) {}

void IslandScenery::Ruin::Fields(engine::Archive& a) { a("at", at)("yaw", yaw)("scale", scale); }

void IslandScenery::Fields(engine::Archive& a) { a("look", look)("glow", glow)("ruins", ruins)("air", air); }

engine::Routine IslandScenery::Raise(Node& root) const {
  co_yield engine::Wait::Frame();
  if (air) {
    Node& around = Node::Create("Air", &root);
    around.AddComponent<Air>();
    air->layer.AddTo(around, true);
  }
  for (const Ruin& ruin : ruins) {
    // Together with the wait at the top, the first ruin comes after two frames and the third after
    // four.
    co_yield engine::Wait::Frame();
    AddRuin(root, ruin);
  }
}

void IslandScenery::AddRuin(Node& root, const Ruin& ruin) const {
  auto* view = scene::GameObjects::GetSceneObject<world::CityView>();
  // The ruin's at.y is the world's z; the height comes from the city's ground, or is 0 when the
  // scene has no CityView.
  Vec3 place(ruin.at.x, view ? view->GetCity().GroundHeight(ruin.at) : 0, ruin.at.y);
  Node& node = world::MakeProp("IslandRuin", &root, {place, engine::Quat::Yaw(ruin.yaw)}, {.variant = look});
  node.SetLocalScale(Vec3::One() * ruin.scale);
  // Raised by half its height of 3, so that the box stands on the ground and is not sunk halfway
  // into it.
  node.AddComponent<engine::NavObstacle>(Vec3(4.6f, 3, 1.2f), Vec3::Up() * 1.5f);
  constexpr float kPool = 9, kStrength = 0.8f;  // metres
  node.AddComponent<engine::GroundLight>(glow.WithAlpha(kStrength), kPool, kPool);
}

}  // namespace adventures
