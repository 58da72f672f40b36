// The shop's part of the city: the podiums of its offers, and the sale's gift at the city's counters. Its window holds
// the player and the picture by itself.

#include "game/core/screens/subscriptions.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/world/offers_map_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/world/city/city.h"

namespace shop {
namespace {

class UniteShopHandler : public engine::Tracked {
 public:
  explicit UniteShopHandler(scene::GamePlayHandler& game)
      : _podiums(game, *game.InventoryMachine, *game.Bindings<UniteShopBindings>().OfferMapView,
                 game.ProviderContainer->ShopProvider->GetData()) {}
  void Init(scene::GamePlayHandler& game) {
    _podiums.Init(*game.PlayerHandler);
    ShopProvider& shop = *game.ProviderContainer->ShopProvider;
    _listening.Add(game.PaycheckHandler->OnItemPurchased,
                   [&shop](const state::PurchasableObject& bought, bool) {
                     if (shop.BringsSaleGift(bought)) shop.GiveSaleGift();
                   });
    // While he lies on the ground he can't be held there, and the police would go on behind the window.
    _window = *game.ProviderContainer->UniteShopProvider;
    _window->IsPlayerDown = [player = engine::Ref(*game.PlayerMachine)] {
      return player && player->GetCurrentState() == state::PlayerState::Ragdoll;
    };
  }
  void Starting() { _podiums.Starting(); }
  void Dispose() {
    _podiums.Dispose();
    _listening.Clear();
    if (_window) _window->IsPlayerDown = nullptr;
  }

 private:
  OffersMapHandler _podiums;
  engine::Ref<UniteShopProvider> _window;
  core::Subscriptions _listening;
};

const scene::ScenePart part("OfferPodiums", [](scene::SceneBuild& build) {
  engine::Node& root = build.Add("OfferPodiums");
  auto& map = root.AddComponent<OfferMapView>();
  std::vector<const world::Place*> places = build.city.FindAll(world::PlaceKind::OfferPodium);
  std::ranges::sort(places, {}, &world::Place::id);
  for (const world::Place* place : places) {
    engine::Node& node = engine::Node::Create(place->name, &root);
    node.SetPose(place->position, engine::Quat::Yaw(place->yaw));
    map.Positions.emplace_back(node);
  }
  build.game.Bind(UniteShopBindings{map});
});

const scene::SceneObject<UniteShopHandler> row(
    "UniteShopHandler", [](scene::GamePlayHandler& game) { return std::make_unique<UniteShopHandler>(game); },
    [](scene::GamePlayHandler& game, UniteShopHandler& self) { self.Init(game); });

}  // namespace
}  // namespace shop
