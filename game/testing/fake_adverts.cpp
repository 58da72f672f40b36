/*
 * Plays the advert network beneath the SDK and lets a test decide what becomes of each advert. A
 * load is answered within the request if the matching flag is set. Showing one keeps its events,
 * info and placement until End or FailToDisplay reports the outcome through them and runs frames;
 * while it lasts, no other is ready.
 */
#include "game/testing/fake_adverts.h"

#include "engine/testing/test_engine.h"
#include "game/core/config/service_container_data.h"
#include "game/core/device/service_data.h"
#include "game/core/start/provider_container.h"
#include "game/services/adverts/max_sdk_provider.h"

namespace game::test {

FakeAdverts::FakeAdverts() {
  core::ProviderContainer& services = *core::ProviderContainer::Instance;
  _sdk = services.MaxSdkProvider->Sdk();
  // Must come before Initialize, so that the SDK starts up on this network.
  _sdk->SetNetwork(this);
  if (!_sdk->IsInitialized()) services.MaxSdkProvider->Initialize();
  for (const std::string& unit : services.Data->advertsServiceData->rewarded) Rewarded.OnLoaded(unit, {});
}

FakeAdverts::~FakeAdverts() {
  // The SDK may be gone already; if not, it must not keep a pointer to this object.
  if (_sdk) _sdk->SetNetwork(nullptr);
}

void FakeAdverts::LoadInterstitial(const std::string& unit) {
  loads.push_back(unit);
  if (hasInterstitials) Interstitial.OnLoaded(unit, {.AdUnitIdentifier = unit, .NetworkName = "fake"});
}

void FakeAdverts::LoadRewardedAd(const std::string& unit) {
  loads.push_back(unit);
  if (hasRewarded) Rewarded.OnLoaded(unit, {.AdUnitIdentifier = unit, .NetworkName = "fake"});
}

void FakeAdverts::FailLoads(int code) {
  const auto& rewarded = core::ProviderContainer::Instance->Data->advertsServiceData->rewarded;
  // The list is emptied first, so units requested again by listeners wait for the next call.
  for (const std::string& unit : std::exchange(loads, {})) {
    const bool isRewarded = std::ranges::find(rewarded, unit) != rewarded.end();
    (isRewarded ? Rewarded.OnLoadFailed : Interstitial.OnLoadFailed)(unit, {code});
  }
}

void FakeAdverts::ShowRewardedAd(const std::string& unit, const std::string& placement) {
  Show(Rewarded, unit, placement);
}
void FakeAdverts::ShowInterstitial(const std::string& unit, const std::string& placement) {
  Show(Interstitial, unit, placement);
}

void FakeAdverts::Show(services::FullscreenAdEvents& events, const std::string& unit,
                       const std::string& placement) {
  shown.push_back(unit);
  showing = placement;
  _events = &events;
  _info = {.AdUnitIdentifier = unit, .NetworkName = "fake", .Placement = placement};
  // Without displays nothing is reported here, and the test goes on with FailToDisplay.
  if (displays) events.OnDisplayed(unit, _info);
}

void FakeAdverts::FailToDisplay(int code) {
  // Needs an advert begun by Show. It is cleared before listeners hear of it, so they already find
  // none showing.
  showing.reset();
  std::exchange(_events, nullptr)->OnDisplayFailed(_info.AdUnitIdentifier, {code}, _info);
  engine::test::TestEngine::Running().Frames(1);
}

void FakeAdverts::End(bool isWatched) {
  const std::string& unit = _info.AdUnitIdentifier;
  if (isWatched) {
    // Revenue comes first, then the reward, which interstitials don't have, and OnHidden last.
    _events->OnRevenuePaid(unit, _info);
    if (_events == &Rewarded) Rewarded.OnReceivedReward(unit, {"prize", 1}, _info);
    engine::test::TestEngine::Running().Seconds(
        1);  // in which he reads that it is his, and the game stands still
  }
  showing.reset();
  std::exchange(_events, nullptr)->OnHidden(unit, _info);
  engine::test::TestEngine::Running().Frames(1);
}

}  // namespace game::test
