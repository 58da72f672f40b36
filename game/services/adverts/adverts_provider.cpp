#include "game/services/adverts/adverts_provider.h"

#include "engine/async/scheduler.h"

namespace services {

void AdvertsProvider::ShowInterstitial(const std::string&, std::function<void()> onClosed, core::InterStyle) {
  if (onClosed) engine::Scheduler::Current().Post(std::move(onClosed));
}

void AdvertsProvider::ShowRewarded(const std::string&, std::function<void()>,
                                   std::function<void()> onCancel) {
  if (onCancel) engine::Scheduler::Current().Post(std::move(onCancel));
}

}  // namespace services
