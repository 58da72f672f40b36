#pragma once
// In the street an interstitial is announced by a countdown, and who has sat through it gets the gift that it showed.

#include <functional>
#include <string>

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace shop {
class GiftDayItem;
class GiftsController;
}  // namespace shop

namespace services {

class BreakPauseScreen;
struct AdCompleteEvent;

class AdvertsGameplayController : public engine::Tracked {
 public:
  AdvertsGameplayController(AdvertsProvider& advertsProvider, shop::GiftsController& giftsController,
                            BreakPauseProvider& breakPauseProvider, state::EventMachine& eventMachine,
                            std::function<bool()> mayInterrupt)
      : _advertsProvider(advertsProvider),
        _giftsController(giftsController),
        _breakPauseProvider(breakPauseProvider),
        _eventMachine(eventMachine),
        _mayInterrupt(std::move(mayInterrupt)) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnBreakPauseRun(BreakPauseScreen& screen);
  void OnInterstitialRequested(const std::string& placement);
  void GiveGift();
  void OnInterstitialComplete(const AdCompleteEvent& event);

  AdvertsProvider& _advertsProvider;
  shop::GiftsController& _giftsController;
  BreakPauseProvider& _breakPauseProvider;
  state::EventMachine& _eventMachine;
  const std::function<bool()> _mayInterrupt;
  core::Subscriptions _listening;
  const shop::GiftDayItem* _given = nullptr;  // by the advert that is up
  int _currentAdvertsCount = 0;               // countdowns in this scene
};

}  // namespace services
