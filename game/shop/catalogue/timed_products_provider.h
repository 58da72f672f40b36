#pragma once
// Free drops: one thing drawn from a product's lots, once in a while.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/shop/purchases/purchase_director.h"

namespace shop {

class TimedProductData;
struct TimedProductLotData;

class TimedProductsProvider {
 public:
  static constexpr int BonusMultiplier = 2;

  TimedProductsProvider(TimerProvider& timers, state::EventMachine& events,
                        state::InventoryMachine& inventory, state::PlayerProvider& player,
                        state::InventoryMapperProvider& mapper, state::SaveMachine& save);

  engine::Event<const state::PurchasableObject&> OnGrantedEvent;  // for the advert once more

  bool CanClaimProduct(const TimedProductData* data) const;
  // Gives the drop at once; the loot that is shown offers the same again for an advert.
  bool ClaimProduct(const ProductItemData& product);

  // The lot at this place between 0 and 1; light ones come first.
  static const TimedProductLotData* Draw(const TimedProductData& data, float place);

 private:
  void Grant(const state::PurchasableObject* entry);

  TimerProvider& _timers;
  state::EventMachine& _events;
  state::SaveMachine& _save;
  PurchaseDirector _director;
};

}  // namespace shop
