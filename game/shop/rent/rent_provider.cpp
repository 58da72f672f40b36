#include "game/shop/rent/rent_provider.h"

#include <utility>

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace shop {

void RentBase::ForceFinish() {
  for (state::ItemObject* item : std::exchange(_items, {})) _inventory.RemoveItemTemporary(item);
}

void RentProvider::Dispose() {
  for (auto& rent : std::exchange(_allItems, {})) rent->ForceFinish();
}

core::SpriteReference RentProvider::GetWeaponPromoIcon(const state::ItemObject&) const {
  core::SpriteReference icon;
  icon.key = "atlases/icons", icon.part = "clock";
  return icon;
}

bool RentProvider::TryRentWeapon(state::ItemObject& item, int amount,
                                 const std::function<void(RentBase&)>& onSuccess,
                                 const std::function<void()>& onCancel, bool skipAd, bool,
                                 const RentFinishActionData&) {
  auto* weapon = dynamic_cast<state::WeaponObject*>(&item);
  if (!weapon) return false;
  if (!skipAd) {
    onCancel();
    return true;
  }
  onSuccess(RentWeapon(*weapon, amount));
  return true;
}

RentBase& RentProvider::RentWeapon(state::WeaponObject& weapon, int ammo, bool, bool, bool,
                                   const RentFinishActionData&) {
  std::vector<state::ItemObject*> lent{&weapon};
  _inventory.AddItemTemporary(&weapon, 1);
  if (ammo > 0 && weapon.ammunitionType) {
    lent.push_back(weapon.ammunitionType);
    _inventory.AddItemTemporary(weapon.ammunitionType, ammo);
  }
  _inventory.ShowItem(&weapon);
  return *_allItems.emplace_back(std::make_unique<RentBase>(_inventory, std::move(lent)));
}

static const scene::SceneObject<RentProvider> row(
    "RentProvider",
    [](scene::GamePlayHandler& game) { return std::make_unique<RentProvider>(*game.InventoryMachine); },
    nullptr, &scene::GamePlayHandler::RentProvider);

}  // namespace shop
