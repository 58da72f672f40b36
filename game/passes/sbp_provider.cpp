/*
 * Ties the starter pass together: its seasons, its daily quests, and the shop that sells its
 * levels. The constructor only wires the parts. Initialize must then run to start them and to
 * listen for the unlocking of the pass and for granted products, and Dispose undoes it. Buying
 * levels goes through the shop and is saved only on success.
 */
#include "game/passes/sbp_provider.h"

#include "game/passes/pass_service_data.h"
#include "game/passes/seasons/sbp_storage.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace passes {

using shop::PurchaseResponse;

// The base class is built before both providers, so it may keep the references it gets but not use
// them yet. Of the members, dailyQuestsProvider is declared first because dataProvider takes it.
// Both data and quests are dereferenced and must not be null.
SbpProvider::SbpProvider(state::SaveMachine& save, state::EventMachine& events,
                         state::InventoryMachine& inventory, shop::GiftsProvider& gifts,
                         state::Storage<SbpStorage>& storage, SbpServiceData* data,
                         core::RegistrationProvider& registration, core::SessionTimerProvider& timer,
                         state::CountersProvider& counters, services::AdvertsProvider&,
                         story::TutorialProvider&, state::Storage<SbpDqStorage>&, SbpDqServiceData* quests,
                         profile::MemesProvider& memes, story::MissionsProvider& missions,
                         shop::ShopProvider& shop, profile::ProfileLevelingProvider& levels,
                         core::SettingsProvider&, shop::UniteShopProvider& uniteShop,
                         skins::SkinCoinRewards& skinCoins)
    : PassProvider(dataProvider, dailyQuestsProvider, events),
      dailyQuestsProvider(save, *quests, inventory, timer, gifts, memes, missions),
      dataProvider(
          {storage, save, events, inventory, gifts, timer, counters, registration, dailyQuestsProvider},
          storage, *data, levels, skinCoins),
      _save(save),
      _storage(storage),
      _shop(shop),
      _uniteShop(uniteShop) {}

void SbpProvider::Initialize() {
  dataProvider.Initialize();
  // Takes the data provider, which is therefore initialized first.
  dailyQuestsProvider.Initialize(dataProvider);
  _listening.Add(GetEventMachine().OnJustSbpUnlocked, [this] { ShowRewards("sbp_just_unlocked"); });
  _listening.Add(_shop.OnAfterProductAcceptedEvent, [this](const shop::ProductItemData& product) {
    if (dataProvider.HasActiveSeason()) OnProductItemPurchasedEvent(product, GetCurrentScreenEventData());
  });
  // Raised last, when both providers are ready and the subscriptions stand.
  OnInitializedEvent();
}

void SbpProvider::Dispose() {
  // Goes first, so no event reaches a provider that is already disposed.
  _listening.Clear();
  dataProvider.Dispose();
  dailyQuestsProvider.Dispose();
}

PurchaseResponse SbpProvider::BuyLevels(const shop::ProductItemData& product) {
  if (!dataProvider.CanBuyLevels()) return PurchaseResponse::UnavailableByTimer;
  // Spans the pass and the inventory, and stays open until the method returns, so the save below
  // still happens within it.
  state::Trade trade{&_storage, _save.InventoryStorage};
  const PurchaseResponse response = _shop.PurchaseProductByCurrency(product);
  if (response == PurchaseResponse::Success) _save.SilentSave();
  return response;
}

void SbpProvider::ShowBalance() {
  CloseScreen();
  _uniteShop.ShowBalance("sbp");
}

}  // namespace passes
