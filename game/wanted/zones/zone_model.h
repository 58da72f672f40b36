#pragma once
// One guarded zone: whether the player owns it, its guards, its turrets, and the theft of its vehicles.

#include <deque>

#include "game/core/screens/subscriptions.h"
#include "game/core/time/worker.h"
#include "game/wanted/zones/zone_soldiers.h"
#include "game/wanted/zones/zone_view.h"

namespace scene {
class DamageHandler;
}
namespace state {
class InventorySlot;
}
namespace vehicles {
class IEnterableVehicle;
}

namespace wanted {

class ZoneWeapon;

// What the zones use of the scene.
struct ZoneWorld {
  core::ICoroutineHandler& coroutines;
  player::PlayerHandler& player;
  scene::DamageHandler& damage;
  state::InventoryObject& inventory;
  state::InventoryMapperProvider& mapper;
  npc::UnitManager<npc::HumanBotUnit>& people;
  std::function<ZoneSoldiers::Bots()> getBots;  // may be empty
};

class ZoneModel : public engine::Tracked {
 public:
  // Metres from its spot. A vehicle that has been moved farther is nobody's.
  static constexpr float StolenVehicleMaxOffset = 15;

  ZoneModel(ZoneView& view, const ZonesSettings& settings, const ZoneWorld& world);
  ~ZoneModel();
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame();

  engine::Event<ZoneModel&, vehicles::IEnterableVehicle&> OnVehicleStolen;
  engine::Event<ZoneModel&> OnPurchased;
  engine::Event<const ZoneStepData&> OnStepEvent;

  ZoneType Type() const { return _view->Type; }
  bool IsOwned() const;
  bool IsVehicleOwned(const core::UnitSettings* vehicle) const;
  bool IsVehicleLocked(const core::UnitSettings* vehicle) const;  // no garage takes it
  bool Contains(engine::Vec3 point) const { return _view->IsInside(point); }
  const ZoneSoldiers& Soldiers() const { return _soldiers; }

 private:
  struct ParkingSpot {
    engine::Vec3 position;  // of its group
    const core::UnitSettings* vehicle;
  };

  void OnItemCreated(state::InventorySlot& slot);
  void Unlock();
  void CheckTheft(vehicles::IEnterableVehicle* vehicle);
  void Relay(const ZoneStepData& step) { OnStepEvent(step); }
  void StartShooting() { _shootingWorker.Start(); }
  void StopShooting() { _shootingWorker.Stop(); }
  void Shoot();

  const engine::Ref<ZoneView> _view;
  const ZoneWorld _world;
  ZoneSoldiers _soldiers;
  std::vector<ParkingSpot> _spots;
  std::deque<std::unique_ptr<ZoneWeapon>> _defensiveWeapons;  // the first has the next turn
  core::Worker _shootingWorker;
  core::Subscriptions _listening;
};

}  // namespace wanted
