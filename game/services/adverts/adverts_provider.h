#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/pausable.h"
#include "game/state/storage/storage.h"

namespace services {

struct AdvertsStorage;

struct AdEvent;

// Where adverts with a reward come from.
class IRewardedSource {
 public:
  virtual ~IRewardedSource() = default;
  virtual bool IsReady() const = 0;
  // Calls `onClosed` once, in the next frame at the earliest.
  virtual void Show(const std::string& placement, std::function<void(bool isWatched)> onClosed) = 0;
};

// Not built yet: the game has no source of adverts, so none is shown and none is paid.
class AdvertsProvider : public engine::Tracked, public scene::IPausable {
 public:
  AdvertsProvider(state::Storage<AdvertsStorage>&, core::AdvertsServiceData*) {}
  void Initialize(MaxSdkProvider&, core::TimeScaleProvider&, core::RegistrationProvider&,
                  state::InventoryMachine&, core::ScreenResolutionProvider&, BreakPauseProvider&,
                  core::SessionTimerProvider&, passes::BpProvider*, passes::SbpProvider&,
                  shop::DiscountOfferProvider&, core::GameConfigProvider&, shop::SegmentationProvider&,
                  core::AdaptiveQualityProvider&, story::TutorialProvider&, core::SceneProvider&) {}
  void RemoveListeners() {}
  void UpdateConfigDependencies() {}
  void CheckAdTimeout() {}
  bool IsPlayerReadyForBanner() const { return false; }
  engine::Vec2 GetBannerSize() const { return {}; }  // pixels

  // Counted: while one is held, neither banner nor counter shows.
  void AddOverlay() {}
  void RemoveOverlay() {}

  // Not built yet: the pause that an advert holds.
  void Pause() override {}
  void Resume() override {}
  bool IsPaused() const override { return false; }

  engine::Event<const AdEvent&> OnAdHiddenEvent;
  engine::Event<const std::string&> OnInterstitialRequestedEvent;
  void PreloadInterstitialForced() {}
  void CancelInterstitialForcedPreload() {}
  void HideCounter() {}  // of the time until the next interstitial
  void ShowCounter() {}
  void TriggerInterstitial(const std::string& placement) { (void)placement; }
  // Calls `onClosed` in every case, in the next frame.
  void ShowInterstitial(const std::string& placement, std::function<void()> onClosed,
                        core::InterStyle style = core::InterStyle::None);

  engine::Event<bool> OnRewardedAvailabilityChangedEvent;
  engine::Event<const std::string&, const std::string&> OnInterstitialStartedEvent, OnRewardedStartedEvent;
  engine::Ref<IRewardedSource> RewardedSource;
  bool IsRewardedAvailable() const { return RewardedSource && RewardedSource->IsReady(); }
  // Calls one of the two, in the next frame at the earliest; `onCancel` may be empty.
  void ShowRewarded(const std::string& placement, std::function<void()> onReward,
                    std::function<void()> onCancel = {});
};

}  // namespace services
