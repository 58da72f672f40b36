#include "game/shop/offers/game_start_offers_handler.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/story/tutorial/tutorial_provider.h"

ENGINE_ASSET(shop::GameStartOffersData);

namespace shop {

void GameStartOffersData::Fields(engine::Archive& a) { a("startSessionOffers", startSessionOffers); }

void GameStartOffersHandler::Starting(const std::function<void()>& onComplete) {
  for (const ProductItemData* product : _data.startSessionOffers) {
    if (isOpen && CanShow(product) && _shopProvider.ShowSingleOffer(product, "", false, true, onComplete))
      return;
  }
  onComplete();
}

bool GameStartOffersHandler::CanShow(const ProductItemData* product) const {
  return product && !_tutorialProvider.PlayingWelcomeTutorial() &&
         _tutorialProvider.CompletedWelcomeTutorial() && !_shopProvider.IsProductPurchased(*product) &&
         !_shopProvider.IsProductExpired(*product);
}

static const scene::SceneObject<GameStartOffersHandler> row(
    "GameStartOffersHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<GameStartOffersHandler> {
      const auto* data = engine::TheContent().Find<GameStartOffersData>("settings/start_offers");
      if (!data) return nullptr;
      return std::make_unique<GameStartOffersHandler>(*game.ProviderContainer->ShopProvider, *data,
                                                      *game.ProviderContainer->TutorialProvider);
    },
    nullptr, &scene::GamePlayHandler::GameStartOffersHandler);

}  // namespace shop
