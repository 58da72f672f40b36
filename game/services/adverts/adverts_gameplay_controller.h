#pragma once
// In the street an interstitial is announced by a countdown, and who has sat through it gets the gift that it showed.

#include <string>

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace shop {
class GiftsController;
}

namespace services {

class BreakPauseScreen;
struct AdCompleteEvent;

class AdvertsGameplayController : public engine::Tracked {
 public:
  AdvertsGameplayController(AdvertsProvider& advertsProvider, shop::GiftsController& giftsController,
                            BreakPauseProvider& breakPauseProvider, state::EventMachine& eventMachine)
      : _advertsProvider(advertsProvider),
        _giftsController(giftsController),
        _breakPauseProvider(breakPauseProvider),
        _eventMachine(eventMachine) {}
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void OnBreakPauseRun(BreakPauseScreen& screen);
  void OnInterstitialRequested(const std::string& placement);
  void OnInterstitialComplete(const AdCompleteEvent& event);

  AdvertsProvider& _advertsProvider;
  shop::GiftsController& _giftsController;
  BreakPauseProvider& _breakPauseProvider;
  state::EventMachine& _eventMachine;
  core::Subscriptions _listening;
  int _currentAdvertsCount = 0;  // countdowns in this scene
};

}  // namespace services
