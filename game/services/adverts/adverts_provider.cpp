#include "game/services/adverts/adverts_provider.h"

#include "engine/async/scheduler.h"

namespace services {

void AdvertsProvider::ShowInterstitial(const std::string&, std::function<void()> onClosed, core::InterStyle) {
  if (onClosed) engine::Scheduler::Current().Post(std::move(onClosed));
}

void AdvertsProvider::ShowRewarded(const std::string& placement, std::function<void()> onReward,
                                   std::function<void()> onCancel) {
  auto onClosed = [onReward = std::move(onReward), onCancel = std::move(onCancel)](bool isWatched) {
    if (isWatched) return onReward();
    if (onCancel) onCancel();
  };
  if (IsRewardedAvailable()) return RewardedSource->Show(placement, onClosed);
  engine::Scheduler::Current().Post([onClosed] { onClosed(false); });
}

}  // namespace services
