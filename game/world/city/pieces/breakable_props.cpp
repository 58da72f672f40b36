#include "game/world/city/pieces/breakable_props.h"

#include "engine/anim/ease.h"
#include "engine/anim/pose_tweens.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/scene/markers/markers.h"
#include "game/world/city/pieces/prop_node.h"

namespace world {

using engine::Node;

namespace {

constexpr float kLeastHeight = 0.6f;  // m: what is lower only bursts

// In its place something falls over, away from the blow, lies there for a while and sinks into the ground. It is only seen.
void LetFall(const Node& broken, Vec3 blow) {
  constexpr float kLies = 5, kSinks = 1.5f, kDeep = 0.4f, kFlat = 86;  // s, s, m, degrees
  const auto& mesh = broken.Require<engine::MeshRenderer>();
  const engine::Bounds bounds = mesh.GetModel()->GetBounds();
  if (bounds.max.y < kLeastHeight) return;
  // A fence falls to one of its two sides, wherever it was hit.
  const Vec3 from = broken.ToLocal(blow) - bounds.Center(), half = bounds.Extents();
  const bool isAcross = std::fabs(from.x) * half.z > std::fabs(from.z) * half.x;
  const Vec3 tilt =
      isAcross ? Vec3(0, 0, from.x > 0 ? kFlat : -kFlat) : Vec3(from.z > 0 ? -kFlat : kFlat, 0, 0);

  Node& fallen = Node::Create("Fallen", broken.Parent());
  fallen.SetPose(broken.Position(), broken.Rotation());
  fallen.SetLocalScale(broken.LocalScale());
  fallen.AddComponent<engine::MeshRenderer>(mesh.GetModel(), mesh.tint).givesWayToTheView = true;
  engine::TweenLocalOrientation(
      fallen, broken.LocalRotation() * Quat::FromEuler(tilt),
      {.duration = 0.35f * std::sqrt(bounds.max.y) + 0.2f, .ease = engine::ease::Bounce});
  engine::TweenLocalPosition(
      fallen, fallen.LocalPosition() - Vec3::Up() * kDeep,
      {.duration = kSinks, .delay = kLies, .onComplete = [&fallen] { fallen.Destroy(); }});
}

// What breaks is switched off.
class BreakWatch : public engine::Component {
 public:
  explicit BreakWatch(std::function<void()> onBroken) : _onBroken(std::move(onBroken)) {}
  void OnDisabled() override {
    const auto& destructible = GetNode().Require<scene::Destructible>();
    if (!_onBroken || !destructible.IsDestroyed()) return;
    LetFall(GetNode(), destructible.Blow());
    std::exchange(_onBroken, nullptr)();
  }

 private:
  std::function<void()> _onBroken;
};

}  // namespace

Node& MakeBreakable(const PlacedProp& prop, const Shape& shape, Node& parent,
                    std::function<void()> onBroken) {
  std::string key = "breakables/" + shape.part.breaksAs;
  auto& material = engine::TheContent().Require<scene::DestructibleMaterial>(key);
  return Node::Build(prop.order.kind, &parent, [&](Node& node) {
    node.SetPose(prop.position, Quat::Yaw(prop.yaw));
    node.SetLocalScale(Vec3::One() * prop.scale);
    AddShape(node, shape, prop.order.color);
    node.Require<engine::MeshRenderer>().givesWayToTheView = true;
    const std::string& kind = prop.order.kind;  // a WoodFence is a Fence, too
    const std::string noun = kind.substr(kind.find_last_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ"));
    node.AddComponent<scene::TagsBinder>(std::vector<std::string>{kind, noun});
    node.AddComponent<scene::Destructible>(material);
    node.AddComponent<BreakWatch>(std::move(onBroken));
    AddGlows(node, shape.part);
  });
}

}  // namespace world
