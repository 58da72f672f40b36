#pragma once
// Adverts for a running game, each of which lasts until the test ends it.

#include <optional>

#include "game/core/start/provider_container.h"
#include "game/services/adverts/adverts_provider.h"

namespace game::test {

class FakeAdverts : public engine::Tracked, public services::IRewardedSource {
 public:
  FakeAdverts() { core::ProviderContainer::Instance->AdvertsProvider->RewardedSource = *this; }

  std::optional<std::string> showing;  // its placement
  void Watch() { End(true); }
  void BreakOff() { End(false); }

  bool IsReady() const override { return !showing; }
  void Show(const std::string& placement, std::function<void(bool)> onClosed) override {
    showing = placement;
    _onClosed = std::move(onClosed);
  }

 private:
  void End(bool isWatched) {
    showing.reset();
    std::exchange(_onClosed, nullptr)(isWatched);
  }
  std::function<void(bool)> _onClosed;
};

}  // namespace game::test
