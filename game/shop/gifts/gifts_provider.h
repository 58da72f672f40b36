#pragma once

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

class GiftDayItem;
class GiftPickupItem;
struct GiftsStorage;

// Puts gifts into the inventory; whoever calls it saves. Not built yet: the daily gifts, and skins and products as
// contents.
class GiftsProvider {
 public:
  GiftsProvider(state::InventoryMachine& inventory, state::PlayerProvider&, state::Storage<GiftsStorage>&,
                GiftsServiceData*, state::EventMachine&)
      : _inventory(inventory) {}
  void Initialize(ShopProvider&, TimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}

  engine::Event<const GiftDayItem&> OnGiftAppliedEvent;

  // `instantShow`: what can be held goes into his hands.
  void ApplyGifts(const GiftDayItem& gift, int multiplier, bool instantShow);
  void ApplyPickupGift(const GiftPickupItem& pickup, int multiplier);

  // He has all of it that one can have only once, and there is such a thing in it.
  bool IsOwned(const GiftDayItem& gift) const;
  void NotifyGiftApplied(const GiftDayItem& gift) {
    OnGiftAppliedEvent(gift);
  }  // handed over by somebody else

 private:
  state::InventoryMachine& _inventory;
};

}  // namespace shop
