#include "game/shop/catalogue/timed_products_provider.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/text/strings.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/timer_provider.h"
#include "game/shop/purchases/timed_product_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/loot_data.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"

namespace shop {

TimedProductsProvider::TimedProductsProvider(TimerProvider& timers, state::EventMachine& events,
                                             state::InventoryMachine& inventory,
                                             state::PlayerProvider& player,
                                             state::InventoryMapperProvider& mapper, state::SaveMachine& save)
    : _timers(timers), _events(events), _save(save), _director(inventory, mapper, player, events) {}

bool TimedProductsProvider::CanClaimProduct(const TimedProductData* data) const {
  return data && data->product && data->product->currency == core::CurrencyType::Timed &&
         data->product->HasTimer() && _timers.GetRemainingTime(data->product->productTimer->id) < 1;
}

const TimedProductLotData* TimedProductsProvider::Draw(const TimedProductData& data, float place) {
  float sum = 0, total = 0;
  std::vector<const TimedProductLotData*> lots;
  for (const TimedProductLotData& lot : data.lots) lots.push_back(&lot), sum += lot.dropChanceValue;
  std::ranges::stable_sort(lots, {}, &TimedProductLotData::dropChanceValue);
  for (const TimedProductLotData* lot : lots) {
    total += lot->dropChanceValue / sum;
    if (place <= total) return lot;
  }
  return lots.empty() ? nullptr : lots.back();  // rounding left a gap behind the last
}

bool TimedProductsProvider::ClaimProduct(const ProductItemData& product) {
  if (!CanClaimProduct(product.timedProductData)) return false;
  const TimedProductLotData* lot = Draw(*product.timedProductData, engine::TheRandom().Value());
  if (!lot || !lot->mainItem) return false;
  const state::PurchasableObject* entry = lot->mainItem;
  {
    state::Trade trade{_save.TimerStorage};
    _timers.StartTimer(product.productTimer->id, product.productTimer->cooldown);
    Grant(entry);
  }
  state::LootData loot;
  loot.Placement = services::AdvertsPlacements::PurchaseProductPlacement(product);
  loot.HasBonus = true;
  loot.Multiplier = BonusMultiplier;
  loot.Icon = lot->Icon();
  loot.Title = core::Strings::GetPositiveSignedCount(entry->count);
  loot.OnCompleteWithBonus = [this, entry] { Grant(entry); };
  _events.FireLootPresent(loot);
  _events.FireDailyDropClaimed(entry->Key(), entry->count);
  return true;
}

void TimedProductsProvider::Grant(const state::PurchasableObject* entry) {
  state::Trade trade{_save.InventoryStorage};
  if (!entry->dontAddToInventory) _director.Apply(entry, {.Source = state::InventoryGrantSource::Reward});
  _save.SaveAll();
  OnGrantedEvent(*entry);
}

}  // namespace shop
