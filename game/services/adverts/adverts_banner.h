#pragma once
// The strip at the top of the screen. It comes once a day's pause is over, hides below whatever covers the game, and
// never shows for who has bought that off.

#include <string>

#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace services {

class AdNetwork;
class MaxSdkServiceComponent;
struct AdvertsStorage;

class AdvertsBanner {
 public:
  AdvertsBanner(const core::AdvertsServiceData& data, state::Storage<AdvertsStorage>& storage,
                MaxSdkServiceComponent& sdk, state::InventoryMachine& inventory,
                core::GameConfigProvider& config, core::ScreenResolutionProvider& screen);

  void EvaluateCooldown();
  void Initialize();       // the first time that it may come
  void UpdateLifecycle();  // creates or destroys it
  void UpdateVisibility() { SetOverlays(_overlays); }
  void SetOverlays(int count);
  void OnNoAdsChanged();  // he has bought it off
  void OnLoaded();

  // Also from its creation on: a change of quality can bring it before its time, and the display must make room.
  bool IsPlayerReady() const { return _userReadyToBanner || _bannerCreated; }
  engine::Vec2 Size() const { return _bannerDisabled ? engine::Vec2() : _bannerSize; }  // pixels

 private:
  AdNetwork& Network() const;
  bool IsDisabled() const;
  float AdaptiveHeight() const;  // pixels
  void Create();
  void Show();
  void Hide();
  void Destroy();

  const core::AdvertsServiceData& _data;
  state::Storage<AdvertsStorage>& _storage;
  MaxSdkServiceComponent& _sdk;
  state::InventoryMachine& _inventory;
  core::GameConfigProvider& _config;
  core::ScreenResolutionProvider& _screen;
  int _overlays = 0;
  bool _bannerInitialized = false, _bannerVisible = false, _bannerCreated = false, _userReadyToBanner = false,
       _bannerDisabled = false;
  engine::Vec2 _bannerSize;
};

}  // namespace services
