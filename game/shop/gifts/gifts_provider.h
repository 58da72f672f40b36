#pragma once
// Gives gifts of every kind; whoever calls it saves. It also knows which gift waits on which day: the next one can be
// taken a fixed time after the last, however long the player stays away.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/shop/gifts/gift_data.h"
#include "game/shop/gifts/gifts_applier.h"
#include "game/state/storage/storage.h"

namespace shop {

class DiscountGiftGroupData;
class GiftDayItem;
class GiftPickupItem;
struct DailyGiftsRemoteConfig;
struct GiftsStorage;

class GiftsProvider : public engine::Tracked {
 public:
  GiftsProvider(state::InventoryMachine& inventory, state::PlayerProvider& player,
                state::Storage<GiftsStorage>& storage, GiftsServiceData* data, state::EventMachine& events);
  void Initialize(ShopProvider& shop, TimerProvider& timers);
  void AddListeners();
  void RemoveListeners();

  engine::Event<const GiftDayItem&> OnGiftAppliedEvent;
  engine::Event<const DiscountGiftGroupData&> OnDiscountGiftAppliedEvent;
  engine::Event<const GiftEventData&> OnScheduleCreatedEvent;

  // --- giving. `instantShow`: what can be held goes into his hands. ---
  void ApplyGifts(const GiftDayItem& gift, int multiplier, bool instantShow);
  void ApplyPickupGift(const GiftPickupItem& pickup, int multiplier);
  void ApplyItem(state::ItemObject* item, int amount, bool instantShow);
  void ApplyDiscountGift(const DiscountGiftGroupData& group);
  // He has all of it that one can have only once, and there is such a thing in it.
  bool IsOwned(const GiftDayItem* gift) const;
  bool IsUseful(const GiftDayItem& gift) const;  // he has a weapon for each kind of ammunition in it
  void NotifyGiftApplied(const GiftDayItem& gift) {
    OnGiftAppliedEvent(gift);
  }  // handed over by somebody else

  // --- the gifts of the days, from day 1 ---
  const DailyGiftsRemoteConfig* RemoteConfig() const;
  const GiftsServiceData& GetData() const { return *_data; }
  state::Storage<GiftsStorage>& GetStorage() { return _storage; }
  int GetCurrentDay() const;
  const std::vector<GiftDayItem*>& GetGifts();
  GiftDayItem* GetDailyItem(int day);  // null after the last
  bool HasGifts();
  std::vector<GiftData> CreateOrderedGifts();
  bool HasReadyGift();
  int64_t GetSecondsSinceLast();        // 0 before the first
  int GetActiveLootBoxesCount() const;  // that he has not opened yet

 private:
  enum class Ownership { Missing, Consumable, Owned };
  Ownership OwnershipOf(const engine::Asset* thing) const;
  void Resolve();
  void MendRecord();
  void InitializeSchedule();
  void InitializeGifts();
  GiftDayItem* FindDatabaseItem(const std::string& name) const;
  void OnGotLastDailyReward();
  void OnRecordLoaded() { _isResolved = false; }  // a new game has a schedule of its own

  state::InventoryMachine& _inventory;
  state::PlayerProvider& _player;
  state::Storage<GiftsStorage>& _storage;
  GiftsServiceData* _data;
  state::EventMachine& _events;
  GiftsApplier _applier;
  ShopProvider* _shop = nullptr;
  TimerProvider* _timers = nullptr;
  std::vector<GiftDayItem*> _gifts;
  bool _isResolved = false;
};

}  // namespace shop
