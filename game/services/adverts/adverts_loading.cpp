// Adverts are fetched ahead: those with a reward always, interstitials when one is nearly due. What fails is tried
// again after 1, 2, 4 ... 20 s.

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"
#include "game/core/config/game_config_provider.h"
#include "game/core/device/service_data.h"
#include "game/core/diagnostics/anr_breadcrumbs.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/time/times.h"
#include "game/services/adverts/ad_network.h"
#include "game/services/adverts/adverts_provider.h"

namespace services {

using core::AnrBreadcrumbs;

namespace {

constexpr int MaxTimeoutSquare = 6;  // the wait doubles so often at most
constexpr double MaxTimeoutDelay = 20;

double RetryDelay(int attempts) {
  return std::min(std::exp2(std::min(attempts, MaxTimeoutSquare)), MaxTimeoutDelay);
}

}  // namespace

// --- with a reward -------------------------------------------------------------------------------------------------

void AdvertsProvider::RefreshRewardedUnit(Text unit) {
  if (std::exchange(_rewardedUnits[unit].isRefreshing, true)) return;
  AnrBreadcrumbs::Ad("request", AnrBreadcrumbs::Rewarded, unit);
  if (engine::Guard("[Adverts] load", [&] { Network().LoadRewardedAd(unit); })) return;
  _rewardedUnits[unit].isRefreshing = false;
  Raise(OnRewardedFailedEvent, unit, 0, AdError::Unspecified);
}

void AdvertsProvider::RefreshRewarded(Text callerUnit) {
  for (const std::string& unit : _data->rewarded) {
    if (unit == callerUnit || !Network().IsRewardedAdReady(unit)) RefreshRewardedUnit(unit);
  }
}

std::string AdvertsProvider::ReadyRewardedUnit() const {
  for (const std::string& unit : _data->rewarded) {
    if (Network().IsRewardedAdReady(unit)) return unit;
  }
  return {};
}

void AdvertsProvider::OnMaxRewardedLoaded(Text unit, const AdInfo&) {
  AnrBreadcrumbs::Ad("loaded", AnrBreadcrumbs::Rewarded, unit);
  auto known = _rewardedUnits.find(unit);
  if (known == _rewardedUnits.end()) return;
  known->second = {};
  RunOnMainThread([this] { UpdateRewardedAvailability(); });
}

void AdvertsProvider::OnMaxRewardedLoadFailed(Text unit, const AdError& error) {
  AnrBreadcrumbs::Ad("failed", AnrBreadcrumbs::Rewarded, unit);
  auto known = _rewardedUnits.find(unit);
  if (known == _rewardedUnits.end()) return;
  DelayOnMainThread(
      [this, unit, code = error.Code] {
        OnRewardedFailedEvent(unit, _rewardedUnits[unit].attempts, code);
        _rewardedUnits[unit].isRefreshing = false;
        RefreshRewardedUnit(unit);
      },
      RetryDelay(known->second.attempts++));
}

// --- interstitials -------------------------------------------------------------------------------------------------

void AdvertsProvider::RefreshInterstitialUnit(Text unit) {
  AnrBreadcrumbs::Ad("request", AnrBreadcrumbs::Interstitial, unit);
  if (engine::Guard("[Adverts] load", [&] { Network().LoadInterstitial(unit); })) return;
  _interLoadRequested = false;
  Raise(OnInterstitialFailedEvent, unit, 0, AdError::Unspecified);
}

void AdvertsProvider::RefreshInterstitial() {
  if (HasNoAds()) return;
  for (const std::string& unit : _data->interstitial) {
    if (!Network().IsInterstitialReady(unit)) RefreshInterstitialUnit(unit);
  }
}

std::string AdvertsProvider::ReadyInterstitialUnit() const {
  for (const std::string& unit : _data->interstitial) {
    if (Network().IsInterstitialReady(unit)) return unit;
  }
  return {};
}

bool AdvertsProvider::IsInterstitialReady() const { return _initialized && !ReadyInterstitialUnit().empty(); }

bool AdvertsProvider::CanRequestInterstitialLoad() const {
  return _initialized && !_interLoadRequested && !HasNoAds() &&
         _gameConfigProvider->IsAdInterstitialEnabled() && !_sceneProvider->IsSceneTransition();
}

void AdvertsProvider::RequestInterstitialLoad(Text source) {
  if (HasNoAds()) return;
  _interLoadRequested = true;
  _interWasLoaded = IsInterstitialReady();
  _interLoadSource = source;
  if (!engine::Guard("[Adverts] load", [this] { RefreshInterstitial(); })) _interLoadRequested = false;
}

// One that waited too long is lost without a word from the network: the next may be fetched.
void AdvertsProvider::ForgetExpiredInterstitial() {
  if (!_interLoadRequested || !_interWasLoaded || _interstitialRequest || IsInterstitialReady()) return;
  _interLoadRequested = _interWasLoaded = false;
}

void AdvertsProvider::TryPreloadInterstitial() {
  ForgetExpiredInterstitial();
  if (!CanRequestInterstitialLoad()) return;
  if (_interForcedPending) return RequestInterstitialLoad("minigame");
  if (!_sceneProvider->IsGameplayScene() && !_data->interPreloadInMenu) return;
  if (_lastInterTime - core::Times::UtcNowDateTimeSeconds() <= _data->interPreloadLead)
    RequestInterstitialLoad("preload");
}

void AdvertsProvider::PreloadInterstitialForced() {
  _interForcedPending = true;
  if (CanRequestInterstitialLoad()) RequestInterstitialLoad("minigame");
}

void AdvertsProvider::CancelInterstitialForcedPreload() { _interForcedPending = false; }

void AdvertsProvider::OnMaxInterstitialLoaded(Text unit, const AdInfo& info) {
  AnrBreadcrumbs::Ad("loaded", AnrBreadcrumbs::Interstitial, unit);
  _interWasLoaded = true;
  if (auto known = _interstitialUnits.find(unit); known != _interstitialUnits.end()) known->second = {};
  Raise(OnInterstitialReadyEvent, unit, _lastInterTime - core::Times::UtcNowDateTimeSeconds(),
        _interLoadSource, info.NetworkName);
  RunOnMainThread([this] {
    RestoreWaitingCounters();
    UpdateRewardedAvailability();
  });
}

void AdvertsProvider::OnMaxInterstitialLoadFailed(Text unit, const AdError& error) {
  AnrBreadcrumbs::Ad("failed", AnrBreadcrumbs::Interstitial, unit);
  auto known = _interstitialUnits.find(unit);
  if (known == _interstitialUnits.end()) return;
  DelayOnMainThread(
      [this, unit, code = error.Code] {
        Raise(OnInterstitialFailedEvent, unit, _interstitialUnits[unit].attempts, code);
        if (_sceneProvider->IsSceneTransition()) {
          _interstitialRetryPending = true;
        } else {
          RefreshInterstitialUnit(unit);
        }
      },
      RetryDelay(known->second.attempts++));
}

}  // namespace services
