#include "game/wanted/zones/zone_model.h"

#include "game/npc/spawning/groups/spawn_group.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/wanted/zones/zone_weapon.h"
#include "game/wanted/zones/zones_settings.h"

namespace wanted {

ZoneModel::ZoneModel(ZoneView& view, const ZonesSettings& settings, const ZoneWorld& world)
    : _view(view),
      _world(world),
      _soldiers(
          view, settings.Soldiers, world.people, world.player, [this] { return IsOwned(); }, world.getBots),
      _shootingWorker(&world.coroutines, settings.ShootingSettings) {
  if (view.MapDefensiveWeapons) {
    for (ZoneWeaponView* turret : view.MapDefensiveWeapons->GetBelow<ZoneWeaponView>()) {
      _defensiveWeapons.push_back(
          std::make_unique<ZoneWeapon>(*turret, world.damage, settings.ShootingObstaclesLayers.mask));
    }
  }
  _shootingWorker.SetProcessCallback([this] {
    Shoot();
    return engine::Routine();
  });
  for (const auto& container : view.MapVehicles.containers) {
    for (const npc::UniversalSpawnGroup* group : container->GetBelow<npc::UniversalSpawnGroup>()) {
      for (const npc::UnitData* unit : group->GetUnits())
        _spots.push_back({group->GetPosition(), unit->Settings()});
    }
  }
  view.ShowOwned(IsOwned());
}

ZoneModel::~ZoneModel() = default;

void ZoneModel::AddListeners() {
  _listening.Add(_view->OnPlayerEntered, this, &ZoneModel::StartShooting);
  _listening.Add(_view->OnPlayerExited, this, &ZoneModel::StopShooting);
  _listening.Add(_view->OnUnLocked, this, &ZoneModel::Unlock);
  _listening.Add(_world.player.OnPlayerDeadEvent, this, &ZoneModel::StopShooting);
  _listening.Add(_world.player.OnPlayerVehicleEnter, this, &ZoneModel::CheckTheft);
  _listening.Add(_world.inventory.OnCreated, this, &ZoneModel::OnItemCreated);
  _soldiers.AddListeners();
  _listening.Add(_soldiers.OnStepEvent, this, &ZoneModel::Relay);
}

void ZoneModel::RemoveListeners() {
  _listening.Clear();
  _soldiers.RemoveListeners();
  StopShooting();
}

void ZoneModel::UpdateFrame() {
  if (const engine::Node* player = _world.player.GetMovingTransform()) _view->UpdateFrame(player->Position());
  _soldiers.UpdateFrame();
}

// --- owning ---

bool ZoneModel::IsOwned() const { return _world.inventory.HasPersistentItem(_view->Item); }

bool ZoneModel::IsVehicleOwned(const core::UnitSettings* vehicle) const {
  const state::ItemObject* item = _world.mapper.GetItemObjectByUnitSettings(vehicle);
  return item && _world.inventory.HasPersistentItem(item);
}

bool ZoneModel::IsVehicleLocked(const core::UnitSettings* vehicle) const {
  return !IsOwned() && std::ranges::count(_spots, vehicle, &ParkingSpot::vehicle) > 0 &&
         !IsVehicleOwned(vehicle);
}

// However he came by it: at the gate, in the shop or as a gift.
void ZoneModel::OnItemCreated(state::InventorySlot& slot) {
  if (slot.Item == _view->Item && IsOwned()) _view->InvokeUnLocked();
}

void ZoneModel::Unlock() {
  StopShooting();
  _view->ShowOwned(true);
  OnPurchased(*this);
}

void ZoneModel::CheckTheft(vehicles::IEnterableVehicle* vehicle) {
  const engine::Node* object = vehicle ? vehicle->GetVehicleGo() : nullptr;
  const npc::UnitData* unit = object ? object->GetInParents<npc::UnitData>() : nullptr;
  if (!unit || !IsVehicleLocked(unit->Settings())) return;
  auto stoodThere = [&](const ParkingSpot& spot) {
    return spot.vehicle == unit->Settings() &&
           engine::Vec3::Distance(spot.position, object->Position()) <= StolenVehicleMaxOffset;
  };
  if (std::ranges::any_of(_spots, stoodThere)) OnVehicleStolen(*this, *vehicle);
}

// --- turrets ---

void ZoneModel::Shoot() {
  player::PlayerHandler& player = _world.player;
  if (player.IsDriver()) {
    const scene::IDamage* health =
        player.GetCurrentVehicle() ? player.GetCurrentVehicle()->GetDamageSystem() : nullptr;
    if (!health || health->IsDead()) return;
  }
  if (_defensiveWeapons.empty() || !player.GetMovingTransform()) return;
  std::ranges::rotate(_defensiveWeapons, _defensiveWeapons.begin() + 1);
  _defensiveWeapons.back()->Shoot(player.GetMovingTransform()->Position());
}

}  // namespace wanted
