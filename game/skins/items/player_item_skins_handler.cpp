#include "game/skins/items/player_item_skins_handler.h"

#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/shop/rent/rent_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/pattern_tile.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/story/tutorial/tutorial_provider.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"
#include "game/world/hiding/hiding_activity_view.h"

namespace skins {

using engine::Node;
using state::ItemObject;
using Handler = PlayerItemSkinsHandler;

Handler::PlayerItemSkinsHandler(ItemSkinsProvider& skins, weapons::ItemManager& itemManager,
                                player::PlayerHandler& playerHandler, state::InventoryMapperProvider& mapper,
                                vehicles::ManualSpawnerController& spawner)
    : _skins(skins),
      _applier(skins.Config()),
      _itemManager(itemManager),
      _playerHandler(playerHandler),
      _mapper(mapper),
      _spawner(spawner),
      _wrecks([this](Node& vehicle) { OnVehicleBurned(vehicle); },
              [this](Node& vehicle) { OnVehicleRepaired(vehicle); }) {}

void Handler::AddListeners() {
  _itemManager.OnWeaponChangedEvent.Add(this, &Handler::OnWeaponChanged);
  _playerHandler.OnPlayerVehicleEnterEvent.Add(this, &Handler::OnVehicleEntered);
  _playerHandler.OnPlayerVehicleExitEvent.Add(this, &Handler::OnVehicleExited);
  _spawner.OnVehicleSpawnedEvent.Add(this, &Handler::OnVehicleSpawned);
  _skins.OnEquippedChangedEvent.Add(this, &Handler::OnEquippedChanged);
  _skins.OnEnabledChangedEvent.Add(this, &Handler::OnEnabledChanged);
  world::HidingActivityView::OnMaterialsChangedEvent.Add(this, &Handler::OnMaterialsChanged);
  OnWeaponChanged(nullptr);
}

void Handler::RemoveListeners() {
  _itemManager.OnWeaponChangedEvent.Remove(this, &Handler::OnWeaponChanged);
  _playerHandler.OnPlayerVehicleEnterEvent.Remove(this, &Handler::OnVehicleEntered);
  _playerHandler.OnPlayerVehicleExitEvent.Remove(this, &Handler::OnVehicleExited);
  _spawner.OnVehicleSpawnedEvent.Remove(this, &Handler::OnVehicleSpawned);
  _skins.OnEquippedChangedEvent.Remove(this, &Handler::OnEquippedChanged);
  _skins.OnEnabledChangedEvent.Remove(this, &Handler::OnEnabledChanged);
  world::HidingActivityView::OnMaterialsChangedEvent.Remove(this, &Handler::OnMaterialsChanged);
  _pickedWhileRented.clear();
  RevertVehicle();
  _spawned.clear();
  _wrecks.UnwatchAll();
  _applier.RevertAll();
}

bool Handler::Shows(const Node* object) const {
  return object && (object == _vehicle.Get() || _spawned.contains(object));
}

ItemObject* Handler::GetItemInHand() const { return _vehicleItem ? _vehicleItem : _itemManager.GetWeapon(); }

// --- which pattern -----------------------------------------------------------------------------------------

bool Handler::IsRentedWeapon(const ItemObject* item) const {
  return dynamic_cast<const state::WeaponObject*>(item) && IsRented && IsRented(*item);
}

const ItemSkinPattern* Handler::GetShown(const ItemObject* item) const {
  return IsRentedWeapon(item) && !_pickedWhileRented.contains(item) ? _skins.GetRarestOwned(item)
                                                                    : _skins.GetEquipped(item);
}

void Handler::MarkPicked(const ItemObject* item) {
  if (!IsRentedWeapon(item) || !_pickedWhileRented.insert(item).second) return;
  if (_weapon && _weapon->item == item) ApplyToWeapon();
}

void Handler::RefreshRented() {
  std::erase_if(_pickedWhileRented, [this](const ItemObject* item) { return !IsRentedWeapon(item); });
  ApplyToWeapon();
}

void Handler::ApplyTo(Node* root, ItemObject* item, bool burned) {
  if (!root) return;
  const ItemSkinPattern* pattern = GetShown(item);
  const std::optional<engine::PatternFit> fit = pattern ? FitOf(*item) : std::nullopt;
  if (fit) {
    _applier.Apply(*root, *fit, *pattern, burned);
  } else {
    _applier.Revert(root);
  }
}

void Handler::ApplyToWeapon() {
  if (_weapon) ApplyTo(&_weapon->GetNode(), _weapon->item, false);
}

// A wreck stays as the fire has left it.
void Handler::ApplyVehicle(Node* vehicle, ItemObject* item) {
  if (!_wrecks.IsBurned(vehicle)) ApplyTo(vehicle, item, false);
}

// --- the weapon in his hands -------------------------------------------------------------------------------

weapons::ItemSettings* Handler::FindWeapon(int itemId) const {
  for (auto* weapon : _itemManager.GetNode().GetBelow<weapons::ItemSettings>(true)) {
    if (weapon->item && weapon->item->id == itemId) return weapon;
  }
  return nullptr;
}

void Handler::OnWeaponChanged(weapons::ItemSettings* weapon) {
  if (_weapon) _applier.Revert(&_weapon->GetNode());
  _weapon = weapon ? weapon : FindWeapon(_itemManager.GetCurrentItemId());
  ApplyToWeapon();
}

// --- his vehicles ------------------------------------------------------------------------------------------

void Handler::OnVehicleEntered() {
  RevertVehicle();
  vehicles::IEnterableVehicle* vehicle = _playerHandler.GetCurrentVehicle();
  if (!vehicle) return;
  _vehicle = vehicle->GetVehicleGo();
  const npc::UnitData* data = _playerHandler.GetCurrentVehicleData();
  _vehicleItem = data && data->settings ? _mapper.GetItemObjectByUnitSettings(data->settings) : nullptr;
  _wrecks.Watch(_vehicle.Get(), vehicle->GetDamageSystem());
  ApplyVehicle(_vehicle.Get(), _vehicleItem);
}

void Handler::RevertVehicle() {
  engine::Ref<Node> released;
  if (_vehicle && !_spawned.contains(_vehicle.Get())) {
    if (_applier.IsApplied(_vehicle.Get())) {
      Keep(*_vehicle, _vehicleItem);
    } else {
      _wrecks.Unwatch(_vehicle.Get());
      released = _vehicle;
    }
  }
  _vehicle.Clear();
  _vehicleItem = nullptr;
  if (released) OnVehicleReleasedEvent(*released);
}

void Handler::Keep(Node& vehicle, ItemObject* item) {
  _spawned[&vehicle] = {vehicle, item};
  if (vehicle.GetComponent<ItemSkinVehicleKeeper>()) return;
  vehicle.AddComponent<ItemSkinVehicleKeeper>().OnDisabledEvent.Add(this, &Handler::OnSpawnedReleased);
}

void Handler::OnSpawnedReleased(Node& vehicle) {
  if (!_spawned.erase(&vehicle)) return;
  _applier.Revert(&vehicle);
  _wrecks.Unwatch(&vehicle);
}

void Handler::OnVehicleSpawned(npc::CarUnit& unit) {
  vehicles::IEnterableVehicle* enterable = unit.EnterableVehicle();
  Node* vehicle = enterable ? enterable->GetVehicleGo() : nullptr;
  ItemObject* item = unit.Template() ? _mapper.GetItemObjectByUnitSettings(unit.Template()) : nullptr;
  if (!vehicle || !item || !_skins.Config().TryGetEntry(item)) return;
  Keep(*vehicle, item);
  _wrecks.Watch(vehicle, unit.Damage());
  ApplyVehicle(vehicle, item);
}

// --- changes -----------------------------------------------------------------------------------------------

void Handler::OnEquippedChanged(ItemObject* item) {
  if (IsRentedWeapon(item)) _pickedWhileRented.insert(item);
  if (_weapon && _weapon->item == item) {
    ApplyToWeapon();
    _itemManager.RefreshIcon();
  }
  if (_vehicleItem == item) ApplyVehicle(_vehicle.Get(), item);
  for (auto& [node, kept] : _spawned) {
    if (kept.item == item) ApplyVehicle(kept.vehicle.Get(), item);
  }
}

void Handler::OnEnabledChanged() {
  ApplyToWeapon();
  _itemManager.RefreshIcon();
  ApplyVehicle(_vehicle.Get(), _vehicleItem);
  for (auto& [node, kept] : _spawned) ApplyVehicle(kept.vehicle.Get(), kept.item);
}

void Handler::OnMaterialsChanged(Node& object) {
  if (!Shows(&object)) return;
  ApplyTo(&object, &object == _vehicle.Get() ? _vehicleItem : _spawned.at(&object).item,
          _wrecks.IsBurned(&object));
}

void Handler::OnVehicleBurned(Node& vehicle) {
  if (Shows(&vehicle)) _applier.SetBurned(vehicle, true);
}
void Handler::OnVehicleRepaired(Node& vehicle) {
  if (Shows(&vehicle))
    ApplyVehicle(&vehicle, &vehicle == _vehicle.Get() ? _vehicleItem : _spawned.at(&vehicle).item);
}

// --- the scene ---------------------------------------------------------------------------------------------

namespace {

const scene::SceneObject<Handler> row(
    "PlayerItemSkinsHandler",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      auto handler = std::make_unique<Handler>(
          *services.ItemSkinsProvider, *game.PlayerWalkingCamera->ItemManager(), *game.PlayerHandler,
          *services.InventoryMapperProvider, *game.ManualSpawnerController);
      handler->IsRented = [&game](const ItemObject& item) {
        return game.RentProvider->IsRentingProduct(&item) && !game.InventoryMachine->HasPersistentItem(&item);
      };
      // While he learns something, nothing about skins comes in between.
      services.ItemSkinsProvider->UiHiddenCheck = [game = engine::Ref(game)] {
        return game && (game->ProviderContainer->TutorialProvider->PlayingTutorial() ||
                        (game->DumpsterTutorial && game->DumpsterTutorial->IsActive()));
      };
      return handler;
    },
    nullptr, &scene::GamePlayHandler::PlayerItemSkinsHandler);

// What he borrows shows the rarest pattern that he has for it, until he picks one.
class RentedSkins : public engine::Tracked {
 public:
  explicit RentedSkins(scene::GamePlayHandler& game) : _game(game) {}
  void AddListeners() { _game.RentProvider->OnCountChangedEvent.Add(this, &RentedSkins::OnCountChanged); }
  void RemoveListeners() {
    _game.RentProvider->OnCountChangedEvent.Remove(this, &RentedSkins::OnCountChanged);
  }

 private:
  void OnCountChanged(int) { _game.PlayerItemSkinsHandler->RefreshRented(); }
  scene::GamePlayHandler& _game;
};
const scene::SceneObject<RentedSkins> rented("RentedSkins", [](scene::GamePlayHandler& game) {
  return std::make_unique<RentedSkins>(game);
});

}  // namespace
}  // namespace skins
