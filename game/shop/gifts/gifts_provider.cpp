#include "game/shop/gifts/gifts_provider.h"

#include <algorithm>

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/time/deadline.h"
#include "game/core/time/times.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/timer_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/skins/characters/skin_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"

namespace shop {

using core::CrashLogger;

GiftsProvider::GiftsProvider(state::InventoryMachine& inventory, state::PlayerProvider& player,
                             state::Storage<GiftsStorage>& storage, GiftsServiceData* data,
                             state::EventMachine& events)
    : _inventory(inventory),
      _player(player),
      _storage(storage),
      _data(data),
      _events(events),
      _applier(inventory, player) {}

void GiftsProvider::Initialize(ShopProvider& shop, TimerProvider& timers) {
  _shop = &shop, _timers = &timers;
}
void GiftsProvider::AddListeners() {
  _events.OnGotLastDailyReward.Add(this, &GiftsProvider::OnGotLastDailyReward);
  _storage.OnLoadedEvent.Add(this, &GiftsProvider::OnRecordLoaded);
}
void GiftsProvider::RemoveListeners() {
  _events.OnGotLastDailyReward.Remove(this, &GiftsProvider::OnGotLastDailyReward);
  _storage.OnLoadedEvent.Remove(this, &GiftsProvider::OnRecordLoaded);
}

// --- giving ---

void GiftsProvider::ApplyGifts(const GiftDayItem& gift, int multiplier, bool instantShow) {
  for (const DayContent& content : gift.items)
    _applier.Apply(content.item, multiplier * content.count, instantShow);
  OnGiftAppliedEvent(gift);
}
void GiftsProvider::ApplyPickupGift(const GiftPickupItem& pickup, int multiplier) {
  ApplyGifts(*pickup.gift, multiplier, true);
}
void GiftsProvider::ApplyItem(state::ItemObject* item, int amount, bool instantShow) {
  if (item && amount > 0) _applier.Apply(item, amount, instantShow);
}
void GiftsProvider::ApplyDiscountGift(const DiscountGiftGroupData& group) {
  if (group.id) _applier.Apply(group.id, 1, true);
  for (const DiscountGiftItemData* gift : group.giftItems) {
    for (const DiscountGiftContentData& content : gift->items) {
      if (content.mainItem) _applier.Apply(content.mainItem, content.mainCount, true);
      if (content.extraItem) _applier.Apply(content.extraItem, content.extraCount, true);
    }
  }
  OnDiscountGiftAppliedEvent(group);
}

bool GiftsProvider::IsUseful(const GiftDayItem& gift) const {
  return std::ranges::all_of(gift.items, [this](const DayContent& line) {
    auto* rounds = dynamic_cast<const state::AmmunitionObject*>(line.item);
    return !rounds || std::ranges::any_of(_inventory.Settings().allItems, [&](const state::ItemObject* item) {
      auto* weapon = dynamic_cast<const state::WeaponObject*>(item);
      return weapon && weapon->ammunitionType == rounds && _inventory.HasPersistentItem(weapon);
    });
  });
}

bool GiftsProvider::IsOwned(const GiftDayItem* gift) const {
  if (!gift) return false;
  bool hasUnique = false;
  for (const DayContent& content : gift->items) {
    if (content.count <= 0) return false;
    const Ownership ownership = OwnershipOf(content.item);
    if (ownership == Ownership::Missing) return false;
    hasUnique |= ownership == Ownership::Owned;
  }
  return hasUnique;
}
auto GiftsProvider::OwnershipOf(const engine::Asset* thing) const -> Ownership {
  auto owned = [](bool is) { return is ? Ownership::Owned : Ownership::Missing; };
  if (auto* skin = dynamic_cast<const skins::ISkinData*>(thing))
    return owned(_player.GetSkinService().IsUnlocked(skin->ID()));
  if (auto* item = dynamic_cast<const state::ItemObject*>(thing))
    return item->IsConsumable() ? Ownership::Consumable : owned(_inventory.HasPersistentItem(item));
  auto* product = dynamic_cast<const ProductItemData*>(thing);
  if (!product) return Ownership::Missing;
  Ownership all = Ownership::Consumable;
  for (const ProductLotData& lot : product->lots) {
    for (const state::PurchasableObject* entry : {lot.mainItem, lot.extraItem}) {
      if (!entry || entry->count <= 0) continue;
      const Ownership one = OwnershipOf(entry->item);
      if (one == Ownership::Missing) return one;
      if (one == Ownership::Owned) all = one;
    }
  }
  return all;
}

// --- the gifts of the days ---

const DailyGiftsRemoteConfig* GiftsProvider::RemoteConfig() const {
  return core::ConfigProvider::Config ? &core::ConfigProvider::Config->DailyGiftsConfig : nullptr;
}
int GiftsProvider::GetCurrentDay() const { return _storage.GetData().lastDay + 1; }

const std::vector<GiftDayItem*>& GiftsProvider::GetGifts() {
  Resolve();
  return _gifts;
}
GiftDayItem* GiftsProvider::GetDailyItem(int day) {
  Resolve();
  return day >= 1 && size_t(day) <= _gifts.size() ? _gifts[size_t(day) - 1] : nullptr;
}
bool GiftsProvider::HasGifts() { return GetDailyItem(GetCurrentDay()); }

void GiftsProvider::Resolve() {
  if (std::exchange(_isResolved, true)) return;
  MendRecord();
  InitializeSchedule();
  InitializeGifts();
}

// Where a damaged record no longer tells when he took the last gift, today's counts as taken.
void GiftsProvider::MendRecord() {
  GiftsStorage& stored = _storage.GetData();
  const bool isUnknown = stored.lastDay > 0 || engine::ThePreferences().Has(_storage.Key() + ".damaged");
  if (stored.lastReceivedTime > 0 || !isUnknown) return;
  stored.lastReceivedTime = core::Times::UtcNowDateTimeSeconds();
  _storage.RequestFlush();
}

void GiftsProvider::InitializeSchedule() {
  GiftsStorage& stored = _storage.GetData();
  const DailyGiftsRemoteConfig* config = RemoteConfig();
  if (GetCurrentDay() > 1 || stored.hasSchedule) return;
  if (!config || !config->scheduleEnabled || config->scheduleItems.empty()) return;
  for (const std::string& name : config->scheduleItems) {
    if (!FindDatabaseItem(name)) return;
  }
  stored.id = config->id;
  stored.scheduleItems = config->scheduleItems;
  stored.hasSchedule = true;
  if (!config->visibleDays.empty()) stored.visibleDays = config->visibleDays;
  if (config->scheduleMoney.size() == config->scheduleItems.size())
    stored.scheduleMoney = config->scheduleMoney;
  _storage.Flush();
  OnScheduleCreatedEvent({.Id = config->id});
}

void GiftsProvider::InitializeGifts() {
  _gifts = _data->gifts;
  const GiftsStorage& stored = _storage.GetData();
  if (!stored.hasSchedule) return;
  if (stored.scheduleItems.empty())
    return CrashLogger::Log("[Gifts] Schedule is set but schedule items are missing");
  std::vector<GiftDayItem*> scheduled;
  for (const std::string& name : stored.scheduleItems) {
    if (GiftDayItem* gift = FindDatabaseItem(name)) scheduled.push_back(gift);
  }
  if (!scheduled.empty()) _gifts = std::move(scheduled);
  if (stored.scheduleMoney.size() != stored.scheduleItems.size()) return;
  for (size_t i = 0; i < std::min(_gifts.size(), stored.scheduleMoney.size()); ++i)
    _gifts[i]->SetMoneyValue(stored.scheduleMoney[i]);
}

GiftDayItem* GiftsProvider::FindDatabaseItem(const std::string& name) const {
  if (_data->giftsDatabase.empty()) CrashLogger::Log("[Gifts] GiftsDatabase is null");
  for (GiftDayItem* gift : _data->giftsDatabase) {
    if (!gift) {
      CrashLogger::Log("[Gifts] GiftsDatabase contains a null entry");
    } else if (gift->Name() == name) {
      return gift;
    }
  }
  return nullptr;
}

int64_t GiftsProvider::GetSecondsSinceLast() {
  GiftsStorage& stored = _storage.GetData();
  if (core::MendDeadline(stored.lastReceivedTime, core::Times::UtcNowDateTimeSeconds()))
    _storage.RequestFlush();
  return core::Times::GetElapsed(stored.lastReceivedTime);
}

std::vector<GiftData> GiftsProvider::CreateOrderedGifts() {
  Resolve();
  const GiftsStorage& stored = _storage.GetData();
  const int current = GetCurrentDay();
  const bool isReady = stored.lastReceivedTime < 1 || GetSecondsSinceLast() >= _data->oneGiftWaitDuration;
  std::vector<GiftData> rows;
  for (int day = 1; day <= int(_gifts.size()); ++day) {
    const bool isVisible = stored.hasSchedule && std::ranges::count(stored.visibleDays, day) > 0;
    const GiftState state = day == current       ? (isReady ? GiftState::Ready : GiftState::Progress)
                            : day == current + 1 ? GiftState::Next
                            : day < current      ? GiftState::Received
                            : isVisible          ? GiftState::FutureVisible
                                                 : GiftState::Future;
    rows.push_back({day, _gifts[size_t(day) - 1], state});
  }
  return rows;
}
bool GiftsProvider::HasReadyGift() {
  return std::ranges::count(CreateOrderedGifts(), GiftState::Ready, &GiftData::State) > 0;
}

int GiftsProvider::GetActiveLootBoxesCount() const {
  return int(std::ranges::count_if(
      _data->lootBoxes, [this](const GiftPickupItem* box) { return !_inventory.HasAnyItem(box->item); }));
}

// The free drops of the shop take their place.
void GiftsProvider::OnGotLastDailyReward() {
  const UniteShopCategoryData* drops = _shop ? _shop->GetData().dailyDropCategory : nullptr;
  if (!drops || !_timers) return;
  for (const ProductItemData* product : drops->products) {
    if (!product->HasTimer()) continue;
    _timers->StopTimer(product->productTimer->id);
    _timers->StartTimer(product->productTimer->id, product->productTimer->cooldown);
  }
}

}  // namespace shop
