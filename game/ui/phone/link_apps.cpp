/*
 * Connects the phone's icons with the features that they open. The work is done in the
 * constructors: they subscribe to clicks, create counters for the badges and hide tiles that have
 * nothing to offer. Afterwards the objects mainly keep those subscriptions and presenters. The
 * click functions refer to the phone, the events and the providers passed in, so these must
 * outlive the subscriptions.
 */
#include "game/ui/phone/link_apps.h"
#include "game/passes/bp_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/window/pass_buttons.h"

#include "game/core/device/media_provider.h"
#include "game/machines/arcade/arcade_screen_data.h"
#include "game/player/wardrobe_visit.h"
#include "game/profile/collections_provider.h"
#include "game/profile/profile_leveling_feature_popup_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/rent/inventory/rent_inventory_provider.h"
#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/ui/phone/phone_screen.h"

namespace ui {

using state::CountersHandler;
using state::EventMachine;

// Tells whether the feature may open, and on a refusal also announces it, so callers just return.
// The event carries the icon's centre on the screen and the level at which the feature's reward is
// given, found by way of the reward.
bool PassesLock(core::ProfileLevelingUnlockableFeature feature, engine::Button& icon,
                const profile::ProfileLevelingProvider& profileLeveling, EventMachine& events) {
  if (profileLeveling.FeatureUnlocked(feature)) return true;
  events.FireProfileLevelingFeatureBlocked(
      {.Position = icon.GetNode().Require<engine::Box>().ScreenRect().Center(),
       .Level = profileLeveling.LevelOfReward(profileLeveling.GetFeatureReward(feature)),
       .Parent = icon.GetNode()});
  return false;
}

AppArcade::AppArcade(PhoneScreen& phone, EventMachine& events,
                     profile::ProfileLevelingProvider& profileLeveling) {
  // Capturing by reference is fine after the constructor has ended, because the names used are
  // reference parameters and lead to the caller's objects. A local variable or a parameter passed
  // by value would have to be copied.
  _listening.Add(phone.featureArcade->OnClick, [&] {
    // The lock comes first, so a refused tap neither opens the screen nor counts as a button
    // click.
    if (!PassesLock(Feature, *phone.featureArcade, profileLeveling, events)) return;
    events.FireArcadeScreenShown(machines::ArcadeScreenData("phone_arcade"));
    events.FireButtonClick(ButtonClick);
  });
}

AppBattlePass::AppBattlePass(PhoneScreen& phone, passes::BpProvider* bpProvider,
                             state::CountersProvider& counters) {
  engine::Node& icon = phone.featureBattlePass->GetNode();
  // The provider may be null, hence the order of the test. The parent is switched, which takes the
  // whole tile away and not just the icon. With a provider but no active season the tile is
  // hidden, yet the button and the badge are still made below.
  icon.Parent()->SetActive(bpProvider && bpProvider->GetDataProvider().HasActiveSeason());
  if (!bpProvider) return;
  _button = bpProvider->CreateEntryButtonPresenter(icon);
  _badge = std::make_unique<passes::PassCounterPresenter>(
      *bpProvider, counters.CreateCounter(*phone.counterBattlePass, "none"));
}
AppBattlePass::~AppBattlePass() {
  // There is no presenter if the constructor got no provider. Otherwise it is disposed of
  // explicitly before the members are destroyed.
  if (_button) _button->Dispose();
}

// The counter is made in the initialiser list, before the click is subscribed, and is kept as a
// member for as long as the app lives.
AppCollections::AppCollections(PhoneScreen& phone, EventMachine& events, state::CountersProvider& counters,
                               profile::CollectionsProvider& collections)
    : _counter(counters.CreateCounter(*phone.counterCollections, CountersHandler::CollectionsCounter)) {
  _listening.Add(phone.featureCollections->OnClick, [&] {
    collections.ShowScreen();
    events.FireButtonClick(ButtonClick);
  });
}
AppCollections::~AppCollections() = default;

AppGifts::AppGifts(PhoneScreen& phone, EventMachine& events, state::CountersProvider& counters)
    : _counter(counters.CreateCounter(*phone.counterGifts, CountersHandler::GiftsCounter)) {
  _listening.Add(phone.featureGifts->OnClick, [&] {
    events.FireGiftsShow();
    events.FireButtonClick(ButtonClick);
  });
}

AppGifts::~AppGifts() = default;

AppMedia::AppMedia(PhoneScreen& phone, core::MediaProvider& media, EventMachine& events) {
  // One helper for all three links: it shows or hides the tile and subscribes the click. The
  // member function pointer says which page of the provider to open.
  auto link = [&](engine::Button& icon, bool hasAddress, void (core::MediaProvider::*open)(),
                  const char* title) {
    icon.GetNode().Parent()->SetActive(hasAddress);
    // open and title are copied because they are parameters of link and gone when it returns;
    // media and events refer to objects outside the constructor. A hidden tile is subscribed too,
    // which does no harm as it can't be tapped.
    _listening.Add(icon.OnClick, [&media, &events, open, title] {
      (media.*open)();
      events.FireButtonClick(title);
    });
  };
  // If HasYoutube is false, for example, only this tile disappears; the other two depend on their
  // own addresses.
  link(*phone.mediaYoutube, media.HasYoutube(), &core::MediaProvider::OpenYoutube, BtnMediaYouTube);
  link(*phone.mediaDiscord, media.HasDiscord(), &core::MediaProvider::OpenDiscord, BtnMediaDiscord);
  link(*phone.mediaTelegram, media.HasTelegram(), &core::MediaProvider::OpenTelegram, BtnMediaTelegram);
}

AppProfileLeveling::AppProfileLeveling(PhoneScreen& phone, EventMachine& events,
                                       profile::ProfileLevelingProvider& profileLeveling) {
  _listening.Add(phone.featureProfileLeveling->OnClick, [&] {
    profileLeveling.ShowRewards();
    events.FireButtonClick(ButtonClick);
  });
}

AppQuests::AppQuests(PhoneScreen& phone, EventMachine& events, state::CountersProvider& counters,
                     passes::SbpProvider& pass)
    : _badge(std::make_unique<passes::PassCounterPresenter>(
          pass, counters.CreateCounter(*phone.counterQuests, CountersHandler::DailyQuestsCounter))) {
  passes::PassDataProvider& data = pass.GetDataProvider();
  // Reads the season anew at each call, so one function serves both events and the first display.
  // It is copied into the subscriptions, and its captures refer to the phone and to the provider's
  // data, not to locals.
  auto show = [&phone, &data] { phone.featureQuests->GetNode().Parent()->SetActive(data.HasActiveSeason()); };
  _listening.Add(data.OnSeasonUnlockedEvent, show);
  _listening.Add(data.OnTimeChangedEvent, show);
  // The events tell only of later changes, so the tile's first state has to be set by hand.
  show();
  _listening.Add(phone.featureQuests->OnClick, [&] {
    events.FireDailyQuestsShow(CallerPhone);
    events.FireButtonClick(ButtonClick);
  });
}
AppQuests::~AppQuests() = default;

AppRampage::AppRampage(PhoneScreen& phone, EventMachine& events,
                       profile::ProfileLevelingProvider& profileLeveling) {
  // Filled once and reused at every click. It is a member, so the function below works through
  // this, and the app must stay at its address while subscribed.
  _rampageRewardsScreenData.SetData("phone_rampage", true);
  _listening.Add(phone.featureRampage->OnClick, [&] {
    // The same gate as for the arcade: a locked mode is announced at the icon and the rewards
    // screen stays closed.
    if (!PassesLock(core::ProfileLevelingUnlockableFeature::RampageMode, *phone.featureRampage,
                    profileLeveling, events))
      return;
    events.FireRampageRewardsScreenShow(_rampageRewardsScreenData);
  });
}

AppRentInventory::AppRentInventory(PhoneScreen& phone, EventMachine& events,
                                   shop::RentInventoryProvider& inventory) {
  _listening.Add(phone.featureInventory->OnClick, [&] {
    // From the phone the inventory opens on the vehicles.
    inventory.ShowScreen(shop::RentInventoryType::Vehicles);
    events.FireButtonClick("phone_inventory");
  });
}

AppSettings::AppSettings(PhoneScreen& phone, EventMachine& events) {
  _listening.Add(phone.featureSettings->OnClick, [&] {
    events.FireSettingsShow(state::SettingsShowContext::Gameplay);
    events.FireButtonClick(ButtonClick);
  });
}

AppShop::AppShop(PhoneScreen& phone, shop::UniteShopProvider& shop) {
  // Two icons lead into one shop, each to its own section, and both name the phone as the place
  // they were opened from.
  _listening.Add(phone.storeGuns02->OnClick, [&] { shop.ShowWeapons("phone"); });
  _listening.Add(phone.storeVehicles01->OnClick, [&] { shop.ShowVehicles("phone"); });
}

// No click is subscribed here: the visit to the wardrobe begins when this is called.
void AppSkins::StartCustomization() { player::VisitWardrobe(_playerHandler, _eventMachine); }

}  // namespace ui
