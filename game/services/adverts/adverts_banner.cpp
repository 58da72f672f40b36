#include "game/services/adverts/adverts_banner.h"

#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/game_config_provider.h"
#include "game/core/device/screen_resolution_provider.h"
#include "game/core/device/service_data.h"
#include "game/core/diagnostics/anr_breadcrumbs.h"
#include "game/core/time/deadline.h"
#include "game/core/time/times.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/services/adverts/max_sdk_service_component.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace services {

using core::AnrBreadcrumbs;

AdvertsBanner::AdvertsBanner(const core::AdvertsServiceData& data, state::Storage<AdvertsStorage>& storage,
                             MaxSdkServiceComponent& sdk, state::InventoryMachine& inventory,
                             core::GameConfigProvider& config, core::ScreenResolutionProvider& screen)
    : _data(data), _storage(storage), _sdk(sdk), _inventory(inventory), _config(config), _screen(screen) {
  _bannerSize = {engine::TheUi().ScreenSize().x, AdaptiveHeight()};
  _bannerDisabled = IsDisabled();
}

AdNetwork& AdvertsBanner::Network() const { return _sdk.Network(); }

bool AdvertsBanner::IsDisabled() const {
  return !_data.bannerStateOn || _inventory.Settings().HasNoAds() || !_config.IsAdBannerEnabled();
}

float AdvertsBanner::AdaptiveHeight() const {
  return Network().GetAdaptiveBannerHeight() * Network().GetScreenDensity();
}

void AdvertsBanner::EvaluateCooldown() {
  const int64_t now = core::Times::UtcNowDateTimeSeconds();
  int64_t& since = _storage.GetData().bannerCooldown;
  if (core::MendDeadline(since, now) || since == 0 || now - since > core::Times::SecondsInDay) {
    since = now;
    _storage.Flush();
  }
  _userReadyToBanner = now - since >= core::ConfigProvider::Config->AdConfig.BannerShowCooldown;
}

void AdvertsBanner::Initialize() {
  _bannerDisabled = IsDisabled();
  if (_bannerDisabled || !_userReadyToBanner || !_sdk.IsInitialized() || !_screen.IsInitialized() ||
      _bannerInitialized) {
    return;
  }
  _bannerInitialized = true;
  UpdateLifecycle();
}

void AdvertsBanner::UpdateLifecycle() {
  if (!_sdk.IsInitialized()) return;
  if (!IsDisabled()) {
    Create();
  } else if (_bannerCreated) {
    Destroy();
  }
  UpdateVisibility();
}

void AdvertsBanner::Create() {
  if (_bannerCreated) return;
  AnrBreadcrumbs::Ad("request", AnrBreadcrumbs::Banner, _data.banner);
  Network().CreateBanner(_data.banner);
  Network().SetBannerBackgroundColor(_data.banner, {0, 0, 0, 0});
  _bannerCreated = true;
  _bannerSize = {engine::TheUi().ScreenSize().x, AdaptiveHeight()};
}

void AdvertsBanner::SetOverlays(int count) {
  _overlays = count;
  _bannerDisabled = IsDisabled();
  if (!_bannerCreated || _bannerDisabled || _overlays > 0) {
    Hide();
  } else {
    Show();
  }
}

void AdvertsBanner::Show() {
  if (_bannerDisabled || !_bannerCreated || _bannerVisible) return;
  _bannerVisible = true;
  AnrBreadcrumbs::Ad("displayed", AnrBreadcrumbs::Banner, _data.banner);
  Network().StartBannerAutoRefresh(_data.banner);
  Network().ShowBanner(_data.banner);
}

void AdvertsBanner::Hide() {
  if (!_data.bannerStateOn || !_bannerVisible) return;
  _bannerVisible = false;
  AnrBreadcrumbs::Ad("hidden", AnrBreadcrumbs::Banner, _data.banner);
  Network().HideBanner(_data.banner);
  Network().StopBannerAutoRefresh(_data.banner);
}

void AdvertsBanner::OnNoAdsChanged() {
  if (!_sdk.IsInitialized()) return;
  _bannerDisabled = true;
  Destroy();
}

void AdvertsBanner::Destroy() {
  Hide();
  _bannerSize = {};
  _bannerCreated = false;
  if (_bannerInitialized) Network().DestroyBanner(_data.banner);
}

void AdvertsBanner::OnLoaded() {
  if (!_bannerDisabled) _bannerSize.y = AdaptiveHeight();
}

}  // namespace services
