#include "game/world/city/pieces/breakable_props.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/scene/node.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/world/city/pieces/prop_node.h"

namespace world {

using engine::Node;

namespace {

// What breaks is switched off.
class BreakWatch : public engine::Component {
 public:
  explicit BreakWatch(std::function<void()> onBroken) : _onBroken(std::move(onBroken)) {}
  void OnDisabled() override {
    if (_onBroken && GetNode().Require<scene::Destructible>().IsDestroyed())
      std::exchange(_onBroken, nullptr)();
  }

 private:
  std::function<void()> _onBroken;
};

}  // namespace

Node& MakeBreakable(const PlacedProp& prop, const Shape& shape, Node& parent,
                    std::function<void()> onBroken) {
  std::string key = "breakables/" + shape.part.breaksAs;
  auto* material = engine::TheContent().Find<scene::DestructibleMaterial>(key);
  if (!material) throw engine::ContentError("There is no material \"" + key + "\".");
  return Node::Build(prop.order.kind, &parent, [&](Node& node) {
    node.SetPose(prop.position, Quat::Yaw(prop.yaw));
    node.SetLocalScale(Vec3::One() * prop.scale);
    AddShape(node, shape, prop.order.color);
    node.AddComponent<scene::Destructible>(*material);
    node.AddComponent<BreakWatch>(std::move(onBroken));
    for (const PartGlow& glow : shape.part.glows) {
      Node& lamp = Node::Create("Glow", &node);
      lamp.SetLocalPosition(glow.position);
      lamp.AddComponent<engine::GlowSprite>(glow.color.WithAlpha(glow.strength), glow.size / 2).streak =
          glow.streak;
    }
  });
}

}  // namespace world
