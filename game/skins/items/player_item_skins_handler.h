#pragma once
// Shows his patterns on what is his: the weapon in his hands, the vehicle that he drives, and those that he has called or
// left. Such a vehicle keeps its pattern until it is switched off.

#include <functional>
#include <map>
#include <set>
#include <unordered_map>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/skins/items/item_skin_applier.h"
#include "game/skins/items/item_skin_wreck_watch.h"
#include "game/state/modes/exploration_state.h"

namespace npc {
class CarUnit;
}
namespace player {
class PlayerHandler;
}
namespace vehicles {
class ManualSpawnerController;
}
namespace weapons {
class ItemManager;
class ItemSettings;
}  // namespace weapons

namespace skins {

class PlayerItemSkinsHandler : public engine::Tracked {
 public:
  PlayerItemSkinsHandler(ItemSkinsProvider& skins, weapons::ItemManager& itemManager,
                         player::PlayerHandler& playerHandler, state::InventoryMapperProvider& mapper,
                         vehicles::ManualSpawnerController& spawner);
  void AddListeners();
  void RemoveListeners();

  // He left it, and it wears nothing of his.
  engine::Event<engine::Node&> OnVehicleReleasedEvent;
  // Whether he has only rented it. Such a weapon shows the rarest pattern that he owns, until he picks one.
  std::function<bool(const state::ItemObject&)> IsRented;

  ItemSkinApplier& Applier() { return _applier; }
  state::ItemObject* VehicleItem() const { return _vehicleItem; }
  engine::Node* VehicleObject() const { return _vehicle.Get(); }
  bool Shows(const engine::Node* object) const;
  state::ItemObject* GetItemInHand() const;  // what he drives, else the weapon
  const ItemSkinPattern* GetShown(const state::ItemObject* item) const;
  void MarkPicked(const state::ItemObject* item);
  void RefreshRented();

 private:
  struct Kept {
    engine::Ref<engine::Node> vehicle;
    state::ItemObject* item;
  };

  void OnWeaponChanged(weapons::ItemSettings* weapon);
  void OnVehicleEntered();
  void OnVehicleExited(state::VehicleExitReason) { RevertVehicle(); }
  void OnVehicleSpawned(npc::CarUnit& unit);
  void OnEquippedChanged(state::ItemObject* item);
  void OnEnabledChanged();
  void OnMaterialsChanged(engine::Node& object);
  void OnVehicleBurned(engine::Node& vehicle);
  void OnVehicleRepaired(engine::Node& vehicle);
  void OnSpawnedReleased(engine::Node& vehicle);

  bool IsRentedWeapon(const state::ItemObject* item) const;
  weapons::ItemSettings* FindWeapon(int itemId) const;
  void ApplyTo(engine::Node* root, state::ItemObject* item, bool burned);
  void ApplyToWeapon();
  void ApplyVehicle(engine::Node* vehicle, state::ItemObject* item);
  void Keep(engine::Node& vehicle, state::ItemObject* item);
  void RevertVehicle();

  ItemSkinsProvider& _skins;
  ItemSkinApplier _applier;
  weapons::ItemManager& _itemManager;
  player::PlayerHandler& _playerHandler;
  state::InventoryMapperProvider& _mapper;
  vehicles::ManualSpawnerController& _spawner;
  ItemSkinWreckWatch _wrecks;
  std::unordered_map<const engine::Node*, Kept> _spawned;
  std::set<const state::ItemObject*> _pickedWhileRented;
  engine::Ref<weapons::ItemSettings> _weapon;
  engine::Ref<engine::Node> _vehicle;
  state::ItemObject* _vehicleItem = nullptr;
};

// On a vehicle that keeps its pattern: tells when it is switched off.
class ItemSkinVehicleKeeper : public engine::Component {
 public:
  engine::Event<engine::Node&> OnDisabledEvent;
  void OnDisabled() override { OnDisabledEvent(GetNode()); }
};

}  // namespace skins
