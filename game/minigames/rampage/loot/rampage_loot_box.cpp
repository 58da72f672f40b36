#include "game/minigames/rampage/loot/rampage_loot_box.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/render/mesh_renderer.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/storage/trade.h"
#include "game/ui/animation/animations.h"
#include "game/world/things/things_builder.h"

namespace minigames {

using engine::Node;
using engine::Vec3;

void RampageLootBox::OnCreated() {
  if (openAnimation) openAnimation->Events().onComplete.Add(this, &RampageLootBox::Claim);
}

void RampageLootBox::Interact() {
  if (_isOpening) return;
  OnInteract(*this);
  _isOpening = true;
  openAnimation ? openAnimation->Run() : Claim();
}

void RampageLootBox::Claim() {
  if (!std::exchange(_isOpening, false)) return;
  const state::Trade trade;  // the gift, and the end of the box
  auto* game = scene::GamePlayHandler::Instance;
  shop::GiftPickupItem* gift = std::exchange(pickupItem, nullptr);
  if (game && game->GiftsController && gift) game->GiftsController->PickupRampageLootBox(*gift);
  OnClaimed(*this);
}

// A golden ray is for taking.
static void BuildLootBox(Node& root) {
  Node& box = world::AddPart(root, "LootBox", {}, {.shines = true});
  world::AddHint(box, 1.5f);
  Node& ray = world::AddPart(box, "LightShaft", {}, {.color = engine::Color::Hex(0xFFC531).WithAlpha(0.5f)});
  ray.Require<engine::MeshRenderer>().castsShadow = false;
  Node& lid = world::AddPart(box, "LootLid", {0, 0.72f, -0.4f});
  auto& opening = lid.AddComponent<ui::AniChangeLocalRotation>(ui::AnimationParameters{.duration = 0.7f});
  opening.element = lid;
  opening.finishRotation = {-105, 0, 0};
  auto& creak = lid.AddComponent<engine::FeedbackPlayer>("things/loot_opens");
  opening.Events().onStarted.Add(&creak, [&creak] { creak.PlayFeedbacks(); });
  auto& loot = box.AddComponent<RampageLootBox>();
  loot.openAnimation = opening;
  loot.enableFeedback = box.AddComponent<engine::FeedbackPlayer>("things/loot_falls");
}
ENGINE_TEMPLATE("things/loot_box", BuildLootBox);

}  // namespace minigames
