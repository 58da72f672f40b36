// Nothing that an advert holds may hold for ever, whatever becomes of the network.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/interstitial_requests.h"

namespace services {
namespace {

constexpr float AD_PAUSE_TIMEOUT = 30;           // for a pause, and for an advert that doesn't come
constexpr float FullscreenRequestTimeout = 180;  // for one that doesn't close
constexpr double MainThreadStallThreshold = 5;   // a gap between two checks: the game itself has hung

}  // namespace

void AdvertsProvider::CheckAdTimeout() {
  if (!_maxSdkProvider) return;
  const float now = engine::TheClock().UnscaledTime();
  const double real = engine::TheClock().RealTime();
  if (real - std::exchange(_lastTimeoutCheckReal, real) > MainThreadStallThreshold) _stallEndedAt = now;
  UpdateRewardedAvailability();
  InvokeAdCallback([this] { RestoreWaitingCounters(); });
  for (const Request& request : _interstitialRequests->All()) {
    if (!request->RestartCounterOnLoad) continue;
    if (CanRequestInterstitialLoad()) RequestInterstitialLoad("rewarded_fallback");
    break;
  }
  EndInterstitialInTime(now);
  EndRewardedInTime(now);
  if (_isPaused && now - std::max(_pauseTimestamp, _stallEndedAt) > AD_PAUSE_TIMEOUT)
    InvokeAdCallback([this] { Resume(); });
}

void AdvertsProvider::EndInterstitialInTime(float now) {
  Request request = _interstitialRequest;
  if (!request || request->Finished) return;
  const float limit = request->Displayed ? FullscreenRequestTimeout : AD_PAUSE_TIMEOUT;
  if (now - std::max(request->RequestedAt, _stallEndedAt) <= limit) return;
  request->Finished = true;
  ForgetInterstitial();
  InvokeAdCallback([this] { Resume(); });
  UpdateRewardedAvailability();
  CancelFallback(request, request->Displayed ? "close_timeout" : "display_timeout");
  RequestInterstitialLoad("retry");
}

void AdvertsProvider::EndRewardedInTime(float now) {
  if (_rewardedPlacement.empty() ||
      now - std::max(_lastRewardedTime, _stallEndedAt) <= FullscreenRequestTimeout) {
    return;
  }
  const Callback onCancel = _rewardedCancelCallback;
  const std::string placement = _rewardedPlacement;
  const bool isEarned = _rewardEarned;
  _rewardedRequested = false;
  ForgetRewarded();
  InvokeAdCallback([this] { Resume(); });
  UpdateRewardedAvailability();
  if (isEarned) return;
  Raise(OnRewardedCanceledEvent, AdCancelEvent{placement, "", false});
  InvokeAdCallback(onCancel);
}

}  // namespace services
