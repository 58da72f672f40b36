#pragma once
// Keeps as many police in the pursuit as the level's rule asks for. It only orders them; the registry lets them go.
// Every request and every cancellation begins a new version, and spawns of an older one give up at their next check.

#include <map>
#include <span>

#include "game/wanted/police/police_world.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

class PoliceUnitRegistry;
struct WantedRuntimeState;

// Where the police come from.
class IPoliceSpawner {
 public:
  using CanSpawn = std::function<bool()>;  // the unit is still wanted
  virtual ~IPoliceSpawner() = default;
  virtual engine::Task<bool> TrySpawnPedestrianAsync(WantedResource resource, CanSpawn canSpawn) = 0;
  // When it says true, `onComplete` is called once, with or without a new vehicle.
  virtual bool TrySpawnVehicle(const WantedResource& resource, CanSpawn canSpawn,
                               std::function<void()> onComplete) = 0;
  virtual bool IsPlayerOnWater() const = 0;
  virtual bool ShouldSpawnBoats() = 0;  // in place of what drives
};

class PoliceResourceController : public engine::Tracked {
 public:
  PoliceResourceController(const WantedSettings& settings, const WantedRuntimeState& state,
                           const PoliceUnitRegistry& units, IPoliceSpawner& spawner);

  // With reinforcement: police come even though nobody sees the player.
  void RequestUpdate();
  void ReplaceReleased();  // the same, but those who are already on their way still come
  void CancelUpdate();
  void Update(float delta);

 private:
  struct Order {
    bool isReinforcement = false;
    int version = 0;
  };
  Order CurrentOrder() const { return {_isReinforcementRequested, _resourcesUpdateVersion}; }
  bool CanSpawnPolice(Order order) const;
  IPoliceSpawner::CanSpawn CheckFor(Order order);

  // These are true when nothing is missing any more.
  bool UpdatePedestrianResources();
  bool UpdateVehicleResources(Order order);
  bool SpawnVehiclesGroup(const WantedResource& resource, int count, Order order);

  int CountOfficers(std::span<const WantedResource> resources) const;
  int CountVehicles(std::span<const WantedResource> resources) const;  // also those on their way
  static engine::Task<> SpawnPedestriansGroupAsync(engine::Ref<PoliceResourceController> self,
                                                   WantedResource resource, int count);
  std::span<const WantedResource> GetVehicleResources() const;
  bool IsInChase(const npc::PoliceRider& rider) const;
  void RemovePendingVehicle(const WantedResource* resource, Order order);

  const WantedSettings& _settings;
  const WantedRuntimeState& _runtimeState;
  const PoliceUnitRegistry& _unitRegistry;
  IPoliceSpawner& _spawnController;
  std::map<const WantedResource*, int> _pendingVehiclesCounter;  // ordered and not yet there
  int _pendingVehiclesVersion = 0, _resourcesUpdateVersion = 0;
  bool _isReinforcementRequested = false, _isResourcesUpdateRequested = false, _spawningPedestrians = false;
  Every _resourcesUpdateTimer;
};

}  // namespace wanted
