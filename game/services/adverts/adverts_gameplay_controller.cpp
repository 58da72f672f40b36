#include "game/services/adverts/adverts_gameplay_controller.h"

#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/break_pause_provider.h"
#include "game/services/adverts/break_pause_screen.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/offers/offer_impression_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/loot_data.h"

namespace services {

void AdvertsGameplayController::AddListeners() {
  _listening.Add(_breakPauseProvider.OnBreakPauseRun, this, &AdvertsGameplayController::OnBreakPauseRun);
  _listening.Add(_advertsProvider.OnInterstitialRequestedEvent, this,
                 &AdvertsGameplayController::OnInterstitialRequested);
  _listening.Add(_advertsProvider.OnInterstitialCompleteEvent, this,
                 &AdvertsGameplayController::OnInterstitialComplete);
}

void AdvertsGameplayController::OnBreakPauseRun(BreakPauseScreen& screen) {
  ++_currentAdvertsCount;
  const shop::GiftDayItem* gift = _giftsController.GetAdvertsGift(_currentAdvertsCount);
  screen.SetGift(gift ? gift->CountOrDescription() : "", gift ? gift->Icon() : core::IconSource());
}

void AdvertsGameplayController::OnInterstitialRequested(const std::string& placement) {
  _advertsProvider.TriggerInterstitial(placement);
}

void AdvertsGameplayController::OnInterstitialComplete(const AdCompleteEvent& event) {
  if (event.IsRewarded) return;
  const shop::GiftDayItem* gift = _giftsController.GetAdvertsGift(_currentAdvertsCount);
  if (!gift) return;
  state::LootData loot;
  loot.Icon = gift->Icon();
  loot.Headline = core::WordIDs::title_ad_reward;
  loot.Title = gift->CountOrDescription();
  _giftsController.GiveAdvertsGift(
      [] {
        auto* game = scene::GamePlayHandler::Instance;
        auto* offers = game ? game->Find<shop::OfferImpressionProvider>() : nullptr;
        if (offers) offers->ShowInterstitialOffer();
      },
      1);
  _eventMachine.FireLootPresent(loot);
}

static const scene::SceneObject<AdvertsGameplayController> row(
    "AdvertsGameplayController", [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<AdvertsGameplayController>(*services.AdvertsProvider, *game.GiftsController,
                                                         *services.BreakPauseProvider, *game.EventMachine);
    });

}  // namespace services
