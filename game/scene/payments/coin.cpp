// The coin and the token that lie in the street.

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/player/finder/detector_views.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/markers.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/world/interactables/pickup_item.h"

namespace scene {
namespace {

using engine::Node;
using engine::Quat;

constexpr float kRadius = 0.15f, kThickness = 0.05f;  // metres
constexpr float kMass = 0.2f;                         // kg

struct CoinLook {
  uint32_t face, mark;
  const char* sign;
  int corners;
};
constexpr CoinLook kCoin{0xFFC531, 0xC98A12, "S", 16}, kToken{0x42D9E8, 0x1E6F9F, "T", 6};

// A disc with a raised rim that lies flat, its sign on both sides.
engine::ModelRef MakeModel(const CoinLook& look) {
  constexpr float kHalf = kThickness / 2, kInner = kRadius * 0.8f, kField = kHalf * 0.6f,
                  kSign = kRadius * 0.95f;
  engine::MeshBuilder b;
  b.Paint(look.face, engine::Surface::Paint);
  b.Turned({{0, -kField},
            {kInner, -kField},
            {kInner, -kHalf},
            {kRadius, -kHalf},
            {kRadius, kHalf},
            {kInner, kHalf},
            {kInner, kField},
            {0, kField}},
           look.corners);
  b.Paint(look.mark, engine::Surface::Paint);
  for (float side : {-1.0f, 1.0f}) {
    auto face = b.At({0, side * kField, 0}, Quat::FromEuler(-90 * side, 0, 0));
    auto middle = b.At(engine::Vec3(0, -kSign / 2, 0));
    b.Letters(look.sign, kSign, 0.012f, 4);
    if (&look == &kCoin) b.Rod({0, -0.025f, 0}, {0, kSign + 0.025f, 0}, 0.008f, 0.008f, 4);
  }
  return engine::Model::Make(b.Take(), {.distance = 70, .simplify = false});
}

// Jingles as it is picked up.
class Coin : public world::PickupItem {
 public:
  void Interact() override {
    auto* game = GamePlayHandler::Instance;
    if (game && game->EffectsHandler)
      game->EffectsHandler->PlayEffect(core::EffectName::MoneyPick, GetNode().Position());
    PickupItem::Interact();
  }
};

void BuildPickup(Node& node, const engine::ModelRef& model, const CoinLook& look, state::ItemObject* item) {
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics);
  node.AddComponent<engine::MeshRenderer>(model);
  node.AddComponent<engine::GlowSprite>(engine::Color::Hex(look.face, 0.3f), 0.45f, false).streak = false;
  node.AddComponent<engine::BoxCollider>(engine::Vec3(kRadius * 1.7f, kThickness, kRadius * 1.7f))
      .SetMaterial({0.8f, 0.4f});
  auto& body = node.AddComponent<engine::RigidBody>(kMass);
  body.SetAngularDrag(3);  // or one that lands on its edge rolls down the street
  body.SetContinuous(true);
  // It falls through a car onto the street: it would ride along on the roof or in the cabin, out of the driver's reach.
  body.SetExcludedLayers(engine::LayerMask(core::TagsLayers::MaskOf({core::TagsLayers::LayerVehicles})));
  node.AddComponent<NotGrabbable>();
  auto& pickup = node.AddComponent<Coin>();
  pickup.playerInventory = core::ProviderContainer::Instance->InventoryMachine->Settings().inventory;
  pickup.item = item;
  pickup.needRespawn = true;
  node.AddComponent<player::ItemAutoPick>(pickup);
}

void BuildCoin(Node& node) {
  static const engine::ModelRef& model = *new engine::ModelRef(MakeModel(kCoin));
  BuildPickup(node, model, kCoin, core::ProviderContainer::Instance->InventoryMachine->GetMoneyItem());
}

void BuildToken(Node& node) {
  static const engine::ModelRef& model = *new engine::ModelRef(MakeModel(kToken));
  BuildPickup(node, model, kToken, core::ProviderContainer::Instance->InventoryMachine->GetTokenItem());
}

ENGINE_TEMPLATE("pickups/coin", BuildCoin);
ENGINE_TEMPLATE("pickups/token", BuildToken);

}  // namespace
}  // namespace scene
