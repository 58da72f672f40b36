#include "game/services/adverts/house/house_adverts.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/services/adverts/house/advert_card.h"
#include "game/services/adverts/house/advert_strip.h"
#include "game/ui/screens/consent_screen.h"

namespace services {

const HouseBrands& HouseAdverts::Brands() const {
  return engine::TheContent().Require<HouseBrands>("adverts/brands");
}

// Without brands the game goes on without adverts.
void HouseAdverts::InitializeSdk() {
  _isStarting = true;
  engine::Guard("[Adverts]", [this] { _hasBrands = !Brands().brands.empty(); });
}

// None comes twice in a row.
const Brand& HouseAdverts::NextBrand() {
  const auto& brands = Brands().brands;
  const int count = int(brands.size());
  _lastBrand = _lastBrand < 0 ? engine::TheRandom().Range(0, count)
                              : (_lastBrand + engine::TheRandom().Range(1, count)) % count;
  return brands[size_t(_lastBrand)];
}

AdInfo HouseAdverts::About(const std::string& unit, const std::string& format,
                           const std::string& brand) const {
  AdInfo info;
  info.AdUnitIdentifier = unit;
  info.AdFormat = format;
  info.NetworkName = "house";
  info.NetworkPlacement = info.CreativeIdentifier = brand;
  info.RevenuePrecision = "exact";
  return info;
}

void HouseAdverts::ShowCmpForExistingUser(std::function<void(const std::string&)> onCompleted) {
  auto* container = core::ProviderContainer::Instance;
  if (!container) return onCompleted("there is nobody to ask");
  auto& screen = ui::ConsentScreen::Build(engine::Node::Create("ConsentScreen"));
  screen.Init(*container->ConsentProvider);
  screen.StartOnlyConsent();
  onCompleted("");
}

void HouseAdverts::OnUpdate() {
  const float seconds = engine::TheClock().UnscaledDeltaTime();
  if (std::exchange(_isStarting, false)) {
    _isStarted = true;
    OnSdkInitialized(GetSdkConfiguration());
  }
  if (isOpen && _hasBrands) AdvanceLoads(seconds);
  if (_showing.events) AdvanceCard(seconds);
}

// --- loading -------------------------------------------------------------------------------------------------------

void HouseAdverts::Load(const std::string& unit, AdEvents& events, const char* format) {
  if (_units[unit].state == Unit::Empty) _units[unit] = {Unit::Loading, kLoading, &events, format};
}

bool HouseAdverts::IsReady(const std::string& unit) const {
  auto known = _units.find(unit);
  return known != _units.end() && known->second.state == Unit::Ready;
}

void HouseAdverts::AdvanceLoads(float seconds) {
  for (auto& [name, unit] : _units) {
    if (unit.state != Unit::Loading || (unit.left -= seconds) > 0) continue;
    unit.state = Unit::Ready;
    unit.events->OnLoaded(name, About(name, unit.format, ""));
  }
}

// --- over the whole screen -----------------------------------------------------------------------------------------

void HouseAdverts::ShowRewardedAd(const std::string& unit, const std::string& placement) {
  Show(unit, placement, Rewarded, "rewarded", kReward);
}
void HouseAdverts::ShowInterstitial(const std::string& unit, const std::string& placement) {
  Show(unit, placement, Interstitial, "inter", kInterstitialClose);
}

void HouseAdverts::Show(const std::string& unit, const std::string& placement, FullscreenAdEvents& events,
                        const char* format, float wait) {
  const Brand& brand = NextBrand();
  AdInfo info = About(unit, format, brand.key);
  info.Placement = placement;
  if (!IsReady(unit) || _showing.events) return events.OnDisplayFailed(unit, AdError(), info);
  _units[unit].state = Unit::Empty;
  AdvertCard& card = AdvertCard::Open(brand, Brands().PictureFor(placement), wait, &events == &Rewarded);
  card.OnCloseEvent.Add(this, &HouseAdverts::Close);
  card.OnTappedEvent.Add(
      this, [this] { _showing.events->OnClicked(_showing.info.AdUnitIdentifier, _showing.info); });
  _showing = {&card, &events, info, 0, false};
  if (auto* container = core::ProviderContainer::Instance) {
    _loading.Clear();
    _loading.Add(container->SceneProvider->OnLoadingStartedEvent, this, &HouseAdverts::Close);
  }
  events.OnDisplayed(unit, info);
}

void HouseAdverts::AdvanceCard(float seconds) {
  if (!_showing.card) return Close();  // its scene has gone
  const bool hasAskedForIt = _showing.events == &Rewarded;
  _showing.time += std::min(seconds, kLongestFrame);
  _showing.card->SetTime(_showing.time);
  if (_showing.time >= (hasAskedForIt ? kReward : kInterstitialClose) &&
      !std::exchange(_showing.isPaid, true))
    Pay();
  if (_showing.events && _showing.time >= (hasAskedForIt ? kRewardedEnd : kInterstitialEnd)) Close();
}

void HouseAdverts::Pay() {
  const AdInfo info = _showing.info;
  _showing.events->OnRevenuePaid(info.AdUnitIdentifier, info);
  if (_showing.events == &Rewarded) Rewarded.OnReceivedReward(info.AdUnitIdentifier, {"prize", 1}, info);
}

void HouseAdverts::Close() {
  if (!_showing.events) return;
  const Showing shown = std::exchange(_showing, {});
  _loading.Clear();
  if (shown.card) shown.card->Leave();
  shown.events->OnHidden(shown.info.AdUnitIdentifier, shown.info);
}

// --- the strip -----------------------------------------------------------------------------------------------------

void HouseAdverts::CreateBanner(const std::string& unit) {
  _bannerUnit = unit;
  if (_strip || !_hasBrands) return;
  _strip = AdvertStrip::Build(GetNode(), Brands());
  _strip->GetNode().SetActive(false);
  auto tell = [this] { Banner.OnLoaded(_bannerUnit, About(_bannerUnit, "banner", _strip->BrandKey())); };
  _strip->OnChangedEvent.Add(this, tell);
}

void HouseAdverts::SetStripVisible(bool visible) {
  if (_strip) _strip->GetNode().SetActive(visible);
}

void HouseAdverts::DestroyBanner(const std::string&) {
  if (_strip) _strip->GetNode().Destroy();
  _strip.Clear();
}

float HouseAdverts::GetAdaptiveBannerHeight(float) const { return AdvertStrip::kHeight; }
float HouseAdverts::GetScreenDensity() const { return engine::Canvas::Scale(); }

}  // namespace services
