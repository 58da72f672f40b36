#pragma once
// The page on which the player calls the vehicles that he owns, each at most once in a while.

#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"

namespace vehicles {
class ManualSpawnerController;
}  // namespace vehicles

namespace ui {

class AppMyVehiclesSettings;
class MyVehicleItemView;
class PhoneScreen;

class AppMyVehicles : public engine::Tracked {
 public:
  using Vehicle = const state::NonConsumableObject*;

  AppMyVehicles(vehicles::ManualSpawnerController& spawner, const state::InventorySettings& inventory,
                const state::InventoryMapperProvider& mapper, const AppMyVehiclesSettings& settings)
      : _spawner(spawner), _inventory(inventory), _mapper(mapper), _settings(settings) {}
  engine::Event<> OnVehicleCameEvent;  // one that he has called stands in the street
  void Bind(PhoneScreen& phone);
  std::vector<Vehicle> Owned() const;
  bool OwnsCar() const;
  bool HasCalledOne() const { return !_spawnTimers.empty(); }
  void CreateContent();

  // Cooldowns go on in a pause and end with the scene.
  bool HasActiveCooldown(Vehicle item) const { return GetCooldownPercent(item) > 0; }
  float GetCooldownPercent(Vehicle item) const;  // from 1 down to 0
  void StartCooldown(Vehicle item);

  // The cooldown starts even when there is no place for the vehicle.
  void SpawnVehicle(Vehicle item);
  void OnVehicleClicked(MyVehicleItemView& view);
  core::IconScope& Icons() { return _icons; }

 private:
  vehicles::ManualSpawnerController& _spawner;
  const state::InventorySettings& _inventory;
  const state::InventoryMapperProvider& _mapper;
  const AppMyVehiclesSettings& _settings;
  std::unordered_map<Vehicle, float> _spawnTimers;  // unscaled time of the last call
  engine::Ref<PhoneScreen> _phone;
  core::IconScope _icons{"PhoneVehicles"};
};

}  // namespace ui
