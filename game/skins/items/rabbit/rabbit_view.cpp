/*
 * Builds the coin rabbit's body and turns each blow on it into an event. The root node carries the
 * physics and the view, while the beast's look and the coin hang below it as children, so moving
 * the root moves them all. Damage changes no state but the last attacker.
 */
#include "game/skins/items/rabbit/rabbit_view.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/ui/make.h"
#include "game/core/assets/play_sound.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/beasts/beast_look.h"
#include "game/npc/model/npc_animator.h"
#include "game/ui/animation/idle_animations.h"
#include "game/ui/world/bill_board.h"

namespace skins {

using engine::Node;
using engine::Vec3;

RabbitView& RabbitView::Create(const npc::BeastLook& look, Vec3 position, const engine::Quat& rotation) {
  constexpr float kCoin = 0.32f, kAboveEars = 0.3f;  // m
  Node& node = Node::Create("Coin rabbit");
  node.SetPose(position, rotation);
  const npc::MadeBody body = look.Make(Node::Create("Body", &node));
  body.animator->OnMark.Add(&node, [&node](std::string_view mark, float weight) {
    // Marks of weight 0.3 or less stay silent.
    if (mark == "Footstep" && weight > 0.3f) core::PlaySoundAt("beasts/rabbit hop", node.Position(), 0.5f);
  });
  // Shots and blows meet it as they meet a person's limbs.
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerAIRagdoll);
  node.AddComponent<engine::RigidBody>().SetKinematic(true);
  // Its coin is hit as well: who strikes straight ahead strikes above so small a beast.
  const float height = body.size.y + kAboveEars + kCoin / 2;
  // The box stands on the node's origin, so its centre is at half its height. A body 0.4 m tall
  // gives 0.4 + 0.3 + 0.16 = 0.86 m: up to the top of a coin centred at 0.7.
  node.AddComponent<engine::BoxCollider>(Vec3(body.size.x, height, body.size.z), Vec3(0, height / 2, 0));
  Node& label = Node::Create("Coin", &node);
  label.SetLocalPosition({0, body.size.y + kAboveEars, 0});
  label.AddComponent<ui::AniWorldIcon>().paramPingPongHeight = 0.12f;
  // 100 units at a scale of 0.0032 make the picture 0.32 m wide.
  engine::make::Sheet("Picture", 100, 100, kCoin / 100)
      .Component<ui::BillBoard>()
      .With(engine::make::Icon("family/skin_coin", 100).Center())
      .Build(label);
  return node.AddComponent<RabbitView>();
}

bool RabbitView::DoDamage(int, Node* attacker, bool) {
  // Kept before the event is raised, so that a listener can already ask who struck.
  _lastAttacker = attacker;
  OnHitEvent();
  return true;
}

}  // namespace skins
