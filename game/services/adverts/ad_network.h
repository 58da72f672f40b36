#pragma once
// What stands behind the adverts. An advert is asked for by its unit; what becomes of it comes back as events, in later
// frames and on the main thread.

#include <functional>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace services {

struct AdInfo {
  std::string AdUnitIdentifier, AdFormat, NetworkName, NetworkPlacement, Placement, CreativeIdentifier;
  double Revenue = 0;  // US dollars
  std::string RevenuePrecision, DspName;
};
struct AdError {
  static constexpr int Unspecified = -1;
  int Code = Unspecified;
};
struct AdReward {
  std::string Label;
  int Amount = 0;
};
struct AdConfiguration {
  bool IsSuccessfullyInitialized = false;
  std::string CountryCode;
};

// What is told of each kind of advert. The first argument is its unit.
struct AdEvents {
  using Unit = const std::string&;
  engine::Event<Unit, const AdInfo&> OnLoaded, OnClicked, OnRevenuePaid;
  engine::Event<Unit, const AdError&> OnLoadFailed;
};
struct FullscreenAdEvents : AdEvents {
  engine::Event<Unit, const AdInfo&> OnDisplayed, OnHidden;
  engine::Event<Unit, const AdError&, const AdInfo&> OnDisplayFailed;
};
struct RewardedAdEvents : FullscreenAdEvents {
  engine::Event<Unit, const AdReward&, const AdInfo&> OnReceivedReward;
};
struct BannerAdEvents : AdEvents {
  engine::Event<Unit, const AdInfo&> OnExpanded, OnCollapsed;
};

class AdNetwork {
 public:
  virtual ~AdNetwork() = default;

  engine::Event<const AdConfiguration&> OnSdkInitialized;
  FullscreenAdEvents Interstitial;
  RewardedAdEvents Rewarded;
  BannerAdEvents Banner;

  // --- the start, and what the player allows ---
  virtual void SetHasUserConsent(bool allowed) = 0;
  virtual void SetDoNotSell(bool refused) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void InitializeSdk() = 0;  // answered once, by OnSdkInitialized
  virtual void SetExtraParameter(const std::string& key, const std::string& value) = 0;
  virtual AdConfiguration GetSdkConfiguration() const = 0;
  virtual bool IsUserConsentSet() const = 0;
  virtual bool HasUserConsent() const = 0;
  virtual std::optional<bool> GetPurposeConsentStatus(int purpose) const = 0;  // empty: no answer
  // Asks again somebody who has answered before. An empty error: it went well.
  virtual void ShowCmpForExistingUser(std::function<void(const std::string& error)> onCompleted) = 0;

  // --- over the whole screen. The network says `placement` again in all that it tells of the advert. ---
  virtual void LoadInterstitial(const std::string& unit) = 0;
  virtual bool IsInterstitialReady(const std::string& unit) const = 0;
  virtual void ShowInterstitial(const std::string& unit, const std::string& placement) = 0;
  virtual void LoadRewardedAd(const std::string& unit) = 0;
  virtual bool IsRewardedAdReady(const std::string& unit) const = 0;
  virtual void ShowRewardedAd(const std::string& unit, const std::string& placement) = 0;

  // --- the strip at the top ---
  virtual void CreateBanner(const std::string& unit) = 0;
  virtual void SetBannerBackgroundColor(const std::string& unit, engine::Color color) = 0;
  virtual void ShowBanner(const std::string& unit) = 0;
  virtual void HideBanner(const std::string& unit) = 0;
  virtual void StartBannerAutoRefresh(const std::string& unit) = 0;
  virtual void StopBannerAutoRefresh(const std::string& unit) = 0;
  virtual void DestroyBanner(const std::string& unit) = 0;
  virtual float GetAdaptiveBannerHeight(float width = -1) const = 0;  // -1: as wide as the screen
  virtual float GetScreenDensity() const = 0;                         // pixels for each unit of that height
};

}  // namespace services
