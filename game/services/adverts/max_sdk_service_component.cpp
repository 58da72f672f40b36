/*
 * Ties the game's advert events to whichever network is in use and gathers the consent record.
 * Initialize subscribes to the network's answer and then asks it to start; a successful answer
 * leads through OnInitialized to ForwardAll, which links the network's events to the component's
 * own. Network() chooses the back-end for all of this, so a replacement after the start has to be
 * linked anew. The consent record joins the network's live answers with strings kept in the game's
 * preferences.
 */
#include "game/services/adverts/max_sdk_service_component.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <charconv>

#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/time/registration_provider.h"

namespace services {

// With consent, no strings and the sections 2 and 6 this gives "c = 1, c.str = e, gpp.str = e,
// sect.ids = 2,6".
std::string MaxSdkConsentData::Text() const {
  auto orEmpty = [](const std::string& text) { return text.empty() ? "e" : text; };
  return fmt::format("c = {}, c.str = {}, gpp.str = {}, sect.ids = {}", int(IsConsented),
                     orEmpty(ConsentString), orEmpty(GppConsentString),
                     orEmpty(fmt::format("{}", fmt::join(GppSectionIds, ","))));
}

AdNetwork& MaxSdkServiceComponent::Network() const {
  return _network ? *_network : GetNode().Require<AdNetwork>();
}

void MaxSdkServiceComponent::SetNetwork(AdNetwork* network) {
  _network = network;
  // Before the start there is nothing to link yet: OnInitialized will do it with whatever network
  // is set by then.
  if (_isInitialized) ForwardAll();
}

void MaxSdkServiceComponent::Initialize(core::RegistrationProvider& registration) {
  AdNetwork& network = Network();
  // Clearing first keeps a second Initialize from hearing the same answer twice.
  _starting.Clear();
  // Subscribed before InitializeSdk, so that even an answer given during that call is heard.
  _starting.Add(network.OnSdkInitialized, this, &MaxSdkServiceComponent::OnInitialized);
  network.SetHasUserConsent(true);
  network.SetDoNotSell(false);
  network.SetUserId(registration.GetId());
  network.InitializeSdk();
  network.SetExtraParameter("pisw", "true");
  network.SetExtraParameter("disable_all_logs", "true");
  engine::log::Info("[MaxSdkService] MaxSdk initialization started");
}

void MaxSdkServiceComponent::OnInitialized(const AdConfiguration& configuration) {
  // After a failure no events are linked and IsInitialized stays false.
  if (!configuration.IsSuccessfullyInitialized) {
    engine::log::Error("[MaxSdkService] MaxSdk can't be initialized (IsSuccessfullyInitialized = false)");
    return;
  }
  engine::log::Info("[MaxSdkService] MaxSdk Initialized");
  // The links come before OnInitializedEvent, so a listener that loads an advert at once doesn't
  // miss what follows.
  ForwardAll();
  _isInitialized = true;
  OnInitializedEvent();
}

void MaxSdkServiceComponent::ForwardAll() {
  // Drops the links to the former network; without this a second call would pass each event on
  // twice.
  _forwarding.Clear();
  AdNetwork& network = Network();
  Forward(network.Interstitial.OnLoaded, OnIntAdLoadedEvent);
  Forward(network.Interstitial.OnLoadFailed, OnIntAdLoadFailedEvent);
  Forward(network.Interstitial.OnDisplayed, OnIntAdDisplayedEvent);
  Forward(network.Interstitial.OnClicked, OnIntAdClickedEvent);
  Forward(network.Interstitial.OnHidden, OnIntAdHiddenEvent);
  Forward(network.Interstitial.OnDisplayFailed, OnIntAdDisplayFailedEvent);
  Forward(network.Interstitial.OnRevenuePaid, OnIntAdRevenuePaidEvent);
  Forward(network.Rewarded.OnLoaded, OnRvAdLoadedEvent);
  Forward(network.Rewarded.OnLoadFailed, OnRvAdLoadFailedEvent);
  Forward(network.Rewarded.OnDisplayed, OnRvAdDisplayedEvent);
  Forward(network.Rewarded.OnClicked, OnRvAdClickedEvent);
  Forward(network.Rewarded.OnRevenuePaid, OnRvAdRevenuePaidEvent);
  Forward(network.Rewarded.OnHidden, OnRvAdHiddenEvent);
  Forward(network.Rewarded.OnDisplayFailed, OnRvAdDisplayFailedEvent);
  Forward(network.Rewarded.OnReceivedReward, OnRvAdReceivedRewardEvent);
  Forward(network.Banner.OnClicked, OnBannerAdClickedEvent);
  Forward(network.Banner.OnRevenuePaid, OnBannerAdRevenuePaidEvent);
  Forward(network.Banner.OnExpanded, OnBannerAdExpandedEvent);
  Forward(network.Banner.OnCollapsed, OnBannerAdCollapsedEvent);
  Forward(network.Banner.OnLoaded, OnBannerAdLoadedEvent);
  Forward(network.Banner.OnLoadFailed, OnBannerAdLoadFailedEvent);
}

// --- consent -------------------------------------------------------------------------------------------------------

void MaxSdkServiceComponent::ChangeChoice() {
  // The answer may come after this component is gone, hence the Ref, which is checked before use.
  Network().ShowCmpForExistingUser([self = engine::Ref(this)](const std::string& error) {
    if (self) self->OnCmpChanged(error);
  });
}

void MaxSdkServiceComponent::OnCmpChanged(const std::string& error) {
  if (!error.empty()) engine::log::Info("[MaxSdkService] Consent changing error: {}", error);
}

bool MaxSdkServiceComponent::IsUserConsent() const {
  AdNetwork& network = Network();
  return !network.IsUserConsentSet() || network.HasUserConsent();
}

// The first purpose is to keep anything on the device at all.
bool MaxSdkServiceComponent::ResolveIsConsented() const {
  // An explicit no is an answer too: only a missing one falls back to IsUserConsent, which in turn
  // takes an unset consent as yes.
  std::optional<bool> answer = Network().GetPurposeConsentStatus(1);
  return answer ? *answer : IsUserConsent();
}

MaxSdkConsentData MaxSdkServiceComponent::GetConsentData() const {
  const bool isConsented = ResolveIsConsented();
  return {isConsented, GetStoredConsentString(ConsentStorageKeys::TcfConsentString),
          GetStoredConsentString(ConsentStorageKeys::GppConsentString), GetStoredGppSectionIds()};
}

// Only the game's own store: this system has none for all programs.
std::string MaxSdkServiceComponent::GetStoredConsentString(const std::string& key) {
  return engine::ThePreferences().GetText(key);
}

std::vector<int> MaxSdkServiceComponent::GetStoredGppSectionIds() {
  constexpr const char* kBlank = " \t\r\n";
  std::string text = GetStoredConsentString(ConsentStorageKeys::GppSectionIds);
  // The second key is read only when the first is empty or all blanks, not when its pieces fail to
  // parse.
  if (text.find_first_not_of(kBlank) == std::string::npos)
    text = GetStoredConsentString(ConsentStorageKeys::GppHeaderSections);
  std::vector<int> ids;
  for (size_t at = 0; at < text.size();) {
    // Without a further separator the search gives npos, which is cut to the end of the text.
    // "2_6" yields "2" and "6"; in "7, 8" the comma and the space leave an empty piece between
    // them, which is dropped below.
    const size_t end = std::min(text.find_first_of("_,; ", at), text.size());
    std::string piece = text.substr(at, end - at);
    at = end + 1;
    piece.erase(0, std::min(piece.find_first_not_of(kBlank), piece.size()));
    piece.erase(piece.find_last_not_of(kBlank) + 1);
    // from_chars takes no leading plus, so "+5" loses it and becomes 5. "+-5" keeps it and is
    // refused, else it would pass as -5.
    if (piece.starts_with('+') && !piece.starts_with("+-")) piece.erase(0, 1);
    int id = 0;
    auto [rest, error] = std::from_chars(piece.data(), piece.data() + piece.size(), id);
    // The whole piece must be a number that fits an int: "6x", an empty piece and an overflow are
    // skipped without ending the loop. Order and duplicates stay as stored.
    if (error == std::errc() && rest == piece.data() + piece.size()) ids.push_back(id);
  }
  return ids;
}

}  // namespace services
