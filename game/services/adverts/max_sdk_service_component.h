#pragma once
// Starts the advert network, asks it about the player's consent and passes on what it tells, unchanged.

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/services/adverts/ad_network.h"

namespace services {

// How the player has answered, in the forms that the advertising trade has agreed on.
class MaxSdkConsentData {
 public:
  MaxSdkConsentData(bool isConsented, std::string consentString, std::string gppConsentString,
                    std::vector<int> gppSectionIds)
      : IsConsented(isConsented),
        ConsentString(std::move(consentString)),
        GppConsentString(std::move(gppConsentString)),
        GppSectionIds(std::move(gppSectionIds)) {}
  const bool IsConsented;
  const std::string ConsentString, GppConsentString;
  const std::vector<int> GppSectionIds;
  std::string Text() const;  // "e" stands for an empty part
};

class MaxSdkServiceComponent : public engine::Component {
 public:
  struct ConsentStorageKeys {
    static constexpr const char* TcfConsentString = "IABTCF_TCString";
    static constexpr const char* GppConsentString = "IABGPP_HDR_GppString";
    static constexpr const char* GppSectionIds = "IABGPP_GppSID";
    static constexpr const char* GppHeaderSections = "IABGPP_HDR_Sections";
  };
  using Unit = const std::string&;
  using InfoEvent = engine::Event<Unit, const AdInfo&>;
  using ErrorEvent = engine::Event<Unit, const AdError&>;
  using DisplayErrorEvent = engine::Event<Unit, const AdError&, const AdInfo&>;

  engine::Event<> OnInitializedEvent;
  InfoEvent OnIntAdLoadedEvent, OnIntAdDisplayedEvent, OnIntAdClickedEvent, OnIntAdHiddenEvent,
      OnIntAdRevenuePaidEvent;
  ErrorEvent OnIntAdLoadFailedEvent;
  DisplayErrorEvent OnIntAdDisplayFailedEvent;
  InfoEvent OnRvAdLoadedEvent, OnRvAdDisplayedEvent, OnRvAdClickedEvent, OnRvAdHiddenEvent,
      OnRvAdRevenuePaidEvent;
  ErrorEvent OnRvAdLoadFailedEvent;
  DisplayErrorEvent OnRvAdDisplayFailedEvent;
  engine::Event<Unit, const AdReward&, const AdInfo&> OnRvAdReceivedRewardEvent;
  InfoEvent OnBannerAdCollapsedEvent, OnBannerAdExpandedEvent, OnBannerAdRevenuePaidEvent,
      OnBannerAdClickedEvent, OnBannerAdLoadedEvent;
  ErrorEvent OnBannerAdLoadFailedEvent;

  void Initialize(core::RegistrationProvider& registration);
  bool IsInitialized() const { return _isInitialized; }
  void ChangeChoice();
  void ShowDebugger() {}

  // What the player has answered; true when never asked.
  bool IsUserConsent() const;
  MaxSdkConsentData GetConsentData() const;
  static std::string GetStoredConsentString(const std::string& key);
  static std::vector<int> GetStoredGppSectionIds();

  // The one on the same node, unless a test has put another in its place.
  AdNetwork& Network() const;
  void SetNetwork(AdNetwork* network);

 private:
  void OnInitialized(const AdConfiguration& configuration);
  void ForwardAll();
  template <class... Args>
  void Forward(engine::Event<Args...>& from, engine::Event<Args...>& to) {
    _forwarding.Add(from, [&to](Args... args) { to(args...); });
  }
  void OnCmpChanged(const std::string& error);
  bool ResolveIsConsented() const;

  engine::Ref<AdNetwork> _network;
  core::Subscriptions _starting, _forwarding;
  bool _isInitialized = false;
};

}  // namespace services
