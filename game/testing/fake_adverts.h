#pragma once
// Adverts for a running game, each of which lasts until the test ends it. They come from below the adverts service, so
// all of it is at work.
//
//   FakeAdverts adverts;
//   run.Tap("Multiply");
//   EXPECT_EQ(adverts.showing, "mini_rewards_multiply_Taxi");
//   adverts.Watch();                                      // to its end
//   adverts.hasRewarded = false, adverts.hasInterstitials = true;

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/start/provider_container.h"
#include "game/services/adverts/ad_network.h"
#include "game/services/adverts/adverts_provider.h"

namespace services {
class MaxSdkServiceComponent;
}

namespace game::test {

class FakeAdverts : public engine::Tracked, public services::AdNetwork {
 public:
  FakeAdverts();
  ~FakeAdverts() override;

  std::optional<std::string> showing;  // its placement
  // They end it, and run a frame: whoever waited for its end has heard of it when they return.
  void Watch() { End(true); }
  void BreakOff() { End(false); }

  // What the network has, and whether what is to be shown appears.
  bool hasRewarded = true, hasInterstitials = false, displays = true;
  void FailToDisplay(int code);
  void FailLoads(int code);               // all that the game has asked for since the last time
  std::vector<std::string> loads, shown;  // units, in the order of the requests
  bool isBannerVisible = false;

  void SetHasUserConsent(bool) override {}
  void SetDoNotSell(bool) override {}
  void SetUserId(const std::string&) override {}
  void InitializeSdk() override { OnSdkInitialized(GetSdkConfiguration()); }
  void SetExtraParameter(const std::string&, const std::string&) override {}
  services::AdConfiguration GetSdkConfiguration() const override { return {true, "ZZ"}; }
  bool IsUserConsentSet() const override { return false; }
  bool HasUserConsent() const override { return true; }
  std::optional<bool> GetPurposeConsentStatus(int) const override { return purposeConsent; }
  std::optional<bool> purposeConsent;
  void ShowCmpForExistingUser(std::function<void(const std::string&)> onCompleted) override {
    onCompleted("");
  }

  void LoadInterstitial(const std::string& unit) override;
  bool IsInterstitialReady(const std::string&) const override { return hasInterstitials && !showing; }
  void ShowInterstitial(const std::string& unit, const std::string& placement) override;
  void LoadRewardedAd(const std::string& unit) override;
  bool IsRewardedAdReady(const std::string&) const override { return hasRewarded && !showing; }
  void ShowRewardedAd(const std::string& unit, const std::string& placement) override;

  void CreateBanner(const std::string&) override {}
  void SetBannerBackgroundColor(const std::string&, engine::Color) override {}
  void ShowBanner(const std::string&) override { isBannerVisible = true; }
  void HideBanner(const std::string&) override { isBannerVisible = false; }
  void StartBannerAutoRefresh(const std::string&) override {}
  void StopBannerAutoRefresh(const std::string&) override {}
  void DestroyBanner(const std::string&) override { isBannerVisible = false; }
  float GetAdaptiveBannerHeight(float) const override { return 50; }
  float GetScreenDensity() const override { return 1; }

 private:
  void Show(services::FullscreenAdEvents& events, const std::string& unit, const std::string& placement);
  void End(bool isWatched);

  engine::Ref<services::MaxSdkServiceComponent> _sdk;
  services::FullscreenAdEvents* _events = nullptr;  // of the one that shows
  services::AdInfo _info;
};

}  // namespace game::test
