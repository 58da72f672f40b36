#include "game/services/adverts/adverts_gameplay_controller.h"

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/break_pause_provider.h"
#include "game/services/adverts/break_pause_screen.h"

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
  // Not built yet: the gift of this countdown.
  screen.SetGift("", {});
}

void AdvertsGameplayController::OnInterstitialRequested(const std::string& placement) {
  _advertsProvider.TriggerInterstitial(placement);
}

void AdvertsGameplayController::OnInterstitialComplete(const AdCompleteEvent& event) {
  if (event.IsRewarded) return;
  // Not built yet: the gift that was shown, and the offer that follows it.
}

static const scene::SceneObject<AdvertsGameplayController> row(
    "AdvertsGameplayController", [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<AdvertsGameplayController>(*services.AdvertsProvider, *game.GiftsController,
                                                         *services.BreakPauseProvider, *game.EventMachine);
    });

}  // namespace services
