#include "game/shop/purchases/purchase_director.h"

#include "game/scene/payments/payment.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/player_record/player_provider.h"

namespace shop {
namespace {

using state::PurchasableObject;
using state::PurchasableType;

class InventoryPurchaseDirector : public IPurchaseDirector {
 public:
  explicit InventoryPurchaseDirector(state::InventoryMachine& inventory) : _inventory(inventory) {}
  void Apply(const PurchasableObject* purchasable, const PurchaseOptions& options) override {
    _inventory.AddItem(purchasable->item, purchasable->count * options.Multiplier, options.Source);
  }

 private:
  state::InventoryMachine& _inventory;
};

class SkinPurchaseDirector : public IPurchaseDirector {
 public:
  SkinPurchaseDirector(state::InventoryMachine& inventory, state::EventMachine& events,
                       state::PlayerProvider& player, state::InventoryMapperProvider& mapper)
      : _inventory(inventory), _events(events), _player(player), _mapper(mapper) {}

  void Apply(const PurchasableObject* purchasable, const PurchaseOptions&) override {
    if (!TryKit(purchasable->item)) TrySkin(purchasable->item);
  }

 private:
  bool TryKit(state::ItemObject* item) {
    const skins::SkinKit* kit = _mapper.GetSkinKitByItemObject(item);
    if (!kit) return false;
    _inventory.AddItem(item, 1);
    for (skins::SkinElement* element : kit->elements) Own(*element);
    return true;
  }
  void TrySkin(const state::ItemObject* item) {
    auto* object = dynamic_cast<const state::SkinObject*>(item);
    auto* skin = object ? dynamic_cast<skins::ISkinData*>(object->content) : nullptr;
    if (!skin) return;
    Own(*skin);
    _events.FireSkinPutOn(skin);
  }
  void Own(skins::ISkinData& skin) {
    _player.AddSkinItem(skin.ID());
    _events.FireSkinPurchased(&skin);
  }

  state::InventoryMachine& _inventory;
  state::EventMachine& _events;
  state::PlayerProvider& _player;
  state::InventoryMapperProvider& _mapper;
};

class HealthPurchaseDirector : public IPurchaseDirector {
 public:
  HealthPurchaseDirector(state::EventMachine& events, state::InventoryMapperProvider& mapper)
      : _events(events), _mapper(mapper) {}
  void Apply(const PurchasableObject* purchasable, const PurchaseOptions&) override {
    _events.FireHealthPurchased(purchasable->count);
    _events.FireServicePayed(
        {.PaymentService = core::PaymentService::Health, .PaymentTitle = purchasable->Key()});
    if (FoodItem* food = _mapper.GetFoodItemByPurchasableObject(purchasable)) _events.FireFoodPurchased(food);
  }

 private:
  state::EventMachine& _events;
  state::InventoryMapperProvider& _mapper;
};

class BattlePassLevelPurchaseDirector : public IPurchaseDirector {
 public:
  explicit BattlePassLevelPurchaseDirector(state::EventMachine& events) : _events(events) {}
  void Apply(const PurchasableObject* purchasable, const PurchaseOptions&) override {
    if (purchasable) _events.FireBattlePassLevelPurchase(purchasable->count);
  }

 private:
  state::EventMachine& _events;
};

}  // namespace

PurchaseDirector::PurchaseDirector(state::InventoryMachine& inventory, state::InventoryMapperProvider& mapper,
                                   state::PlayerProvider& player, state::EventMachine& events)
    : _defaultDirector(std::make_unique<InventoryPurchaseDirector>(inventory)) {
  _directors[PurchasableType::Skin] =
      std::make_unique<SkinPurchaseDirector>(inventory, events, player, mapper);
  _directors[PurchasableType::Health] = std::make_unique<HealthPurchaseDirector>(events, mapper);
  _directors[PurchasableType::BattlePassLevel] = std::make_unique<BattlePassLevelPurchaseDirector>(events);
}

void PurchaseDirector::Apply(const PurchasableObject* purchasable, const PurchaseOptions& options) {
  if (!purchasable) return;
  auto found = _directors.find(purchasable->purchasableType);
  (found == _directors.end() ? *_defaultDirector : *found->second).Apply(purchasable, options);
}

}  // namespace shop
