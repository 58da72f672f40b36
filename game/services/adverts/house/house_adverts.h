#pragma once
// The advert network of the city itself: its brands pay with jokes. Nothing leaves the machine.

#include <functional>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"
#include "game/services/adverts/ad_network.h"

namespace services {

class AdvertCard;
class AdvertStrip;
class HouseBrands;
struct Brand;

class HouseAdverts : public engine::Component, public AdNetwork {
 public:
  static constexpr float kLoading = 0.5f;                // seconds
  static constexpr float kReward = 8, kRewardedEnd = 9;  // of an advert that was asked for
  static constexpr float kInterstitialClose = 3, kInterstitialEnd = 20;
  static constexpr float kLongestFrame = 0.1f;  // who minimises the window has not watched it meanwhile
  // While it is closed no load is answered: nobody who tests something else meets an advert.
  static inline bool isOpen = true;

  void SetHasUserConsent(bool) override {}
  void SetDoNotSell(bool) override {}
  void SetUserId(const std::string&) override {}
  void InitializeSdk() override;
  void SetExtraParameter(const std::string&, const std::string&) override {}
  AdConfiguration GetSdkConfiguration() const override { return {_isStarted, ""}; }
  bool IsUserConsentSet() const override { return false; }  // the game asks by itself
  bool HasUserConsent() const override { return true; }
  std::optional<bool> GetPurposeConsentStatus(int) const override { return {}; }
  void ShowCmpForExistingUser(std::function<void(const std::string&)> onCompleted) override;

  void LoadInterstitial(const std::string& unit) override { Load(unit, Interstitial, "inter"); }
  bool IsInterstitialReady(const std::string& unit) const override { return IsReady(unit); }
  void ShowInterstitial(const std::string& unit, const std::string& placement) override;
  void LoadRewardedAd(const std::string& unit) override { Load(unit, Rewarded, "rewarded"); }
  bool IsRewardedAdReady(const std::string& unit) const override { return IsReady(unit); }
  void ShowRewardedAd(const std::string& unit, const std::string& placement) override;

  void CreateBanner(const std::string& unit) override;
  void SetBannerBackgroundColor(const std::string&, engine::Color) override {}
  void ShowBanner(const std::string&) override { SetStripVisible(true); }
  void HideBanner(const std::string&) override { SetStripVisible(false); }
  void StartBannerAutoRefresh(const std::string&) override {}  // it changes only while it shows
  void StopBannerAutoRefresh(const std::string&) override {}
  void DestroyBanner(const std::string&) override;
  float GetAdaptiveBannerHeight(float width) const override;
  float GetScreenDensity() const override;

  void OnUpdate() override;

 private:
  struct Unit {
    enum { Empty, Loading, Ready } state = Empty;
    float left = 0;  // seconds
    AdEvents* events = nullptr;
    std::string format;
  };
  struct Showing {
    engine::Ref<AdvertCard> card;
    FullscreenAdEvents* events = nullptr;  // null: none shows
    AdInfo info;
    float time = 0;
    bool isPaid = false;
  };

  const HouseBrands& Brands() const;
  const Brand& NextBrand();
  AdInfo About(const std::string& unit, const std::string& format, const std::string& brand) const;
  void Load(const std::string& unit, AdEvents& events, const char* format);
  bool IsReady(const std::string& unit) const;
  void Show(const std::string& unit, const std::string& placement, FullscreenAdEvents& events,
            const char* format, float wait);
  void AdvanceLoads(float seconds);
  void AdvanceCard(float seconds);
  void Pay();
  void Close();
  void SetStripVisible(bool visible);

  std::map<std::string, Unit> _units;
  Showing _showing;
  engine::Ref<AdvertStrip> _strip;
  core::Subscriptions _loading;
  std::string _bannerUnit;
  int _lastBrand = -1;
  bool _isStarting = false, _isStarted = false, _hasBrands = false;
};

}  // namespace services
