/*
 * Lists the player's vehicles and calls one to him on a click. OnVehicleClicked goes through
 * SpawnVehicle, which checks the cooldown, asks the spawner and notes the time in _spawnTimers;
 * the percentage shown and the next check are both computed from that time.
 */
#include "game/ui/phone/app_my_vehicles.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/ui/phone/apps_settings.h"
#include "game/ui/phone/my_vehicle_item_view.h"
#include "game/ui/phone/phone_screen.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace ui {

void AppMyVehicles::Bind(PhoneScreen& phone) { _phone = phone; }

std::vector<AppMyVehicles::Vehicle> AppMyVehicles::Owned() const {
  std::vector<Vehicle> owned;
  for (const state::ItemObject* item : _inventory.allItems) {
    auto* vehicle = dynamic_cast<Vehicle>(item);
    // The type is tested as well as the class, since a NonConsumableObject need not be a vehicle.
    bool isVehicle = vehicle && vehicle->nonConsumableType == state::NonConsumableType::Vehicle;
    if (isVehicle && _inventory.inventory->HasPersistentItem(item)) owned.push_back(vehicle);
  }
  return owned;
}

bool AppMyVehicles::OwnsCar() const {
  return std::ranges::any_of(Owned(), [this](Vehicle item) {
    const core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(item);
    return unit && unit->IsAutomobile();
  });
}

void AppMyVehicles::CreateContent() {
  _icons.Dispose();
  _icons.MarkOpened();
  _phone->myVehiclesList->Init(Owned(), this);
}

float AppMyVehicles::GetCooldownPercent(Vehicle item) const {
  auto timer = _spawnTimers.find(item);
  // A vehicle not yet called has no cooldown, and a setting of zero or less turns cooldowns off
  // and would break the division below.
  if (timer == _spawnTimers.end() || _settings.SpawnCooldown() <= 0) return 0;
  // With a cooldown of 30 s, a call 12 s ago gives 1 - 0.4 = 0.6; from 30 s on the result is 0.
  return 1 - engine::Clamp01((engine::TheClock().UnscaledTime() - timer->second) / _settings.SpawnCooldown());
}

// Entries stay after the cooldown has run out, and HasCalledOne relies on that.
void AppMyVehicles::StartCooldown(Vehicle item) { _spawnTimers[item] = engine::TheClock().UnscaledTime(); }

void AppMyVehicles::SpawnVehicle(Vehicle item) {
  core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(item);
  if (!unit || HasActiveCooldown(item)) return;
  auto coming = _spawner.TrySpawnVehicle(unit);
  coming.Then([self = engine::Ref(this), coming] {
    if (self && !coming.Error() && coming.Result()) self->OnVehicleCameEvent();
  });
  _phone->clickFeedbacks->PlayFeedbacks();
  // Started at once, without waiting for the spawner's answer, so a second click meanwhile is
  // refused.
  StartCooldown(item);
}

void AppMyVehicles::OnVehicleClicked(MyVehicleItemView& view) {
  SpawnVehicle(view.GetItem());
  view.UpdateState();
}

}  // namespace ui
