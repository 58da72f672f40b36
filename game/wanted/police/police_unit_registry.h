#pragma once
// Every police unit of the scene, and when it goes back to its pool. Active units take part in the pursuit. Reserved
// ones are left over from an earlier one: they patrol, join the next if they are near, and otherwise go unseen.
//
// Whatever a unit does may move all of them between the lists (its shot ends the pursuit): walk a copy.

#include <functional>

#include "game/npc/spawning/releaser.h"
#include "game/wanted/police/police_world.h"

namespace wanted {

struct WantedRuntimeState;

// What units are told when they change lists.
struct PoliceOrders {
  std::function<void(const Officer&)> pedestrian;
  std::function<void(const Rider&)> rider;
};

class PoliceUnitRegistry : public engine::Tracked {
 public:
  PoliceUnitRegistry(const WantedSettings& settings, const PoliceWorld& world);
  void Dispose();

  engine::Event<const Rider&> RiderLeftCar, RiderReachedDestination;

  const std::vector<Officer>& Pedestrians() const { return _pedestrians; }
  const std::vector<Officer>& PedestriansReserve() const { return _pedestriansReserve; }
  const std::vector<Rider>& Riders() const { return _riders; }
  const std::vector<Rider>& RidersReserve() const { return _ridersReserve; }
  std::vector<Rider> AllRiders() const;  // the active ones first
  bool HasBoats() const;
  // Among the active ones; -1 for any other.
  int GetRiderIndex(const Rider& rider) const;
  bool IsOwnVehicle(const engine::Node* node) const;  // driven by one of them
  bool ContainsRider(const Rider& rider) const { return GetRiderIndex(rider) >= 0; }

  void AddPedestrian(Officer pedestrian, bool isWanted);
  void AddRider(Rider rider, bool isWanted);
  bool TryReplaceRider(const Rider& rider, Rider replacement);

  // Clears away the dead, lets near patrols join, and releases far ones.
  void ProcessBackground(bool isWanted, const PoliceOrders& restore);
  void RestoreReservedUnits(bool isWanted, const PoliceOrders& restore);
  void ReserveActiveUnits(const PoliceOrders& reserve);
  // Soon after a new star, vehicles that have fallen behind make room for new ones.
  bool UpdateDynamicRespawn(float now, const WantedRuntimeState& state);  // whether any have gone
  void ReleaseStrandedBoats(bool isPlayerOnWater, float now);

 private:
  template <class Unit, class Condition>
  void ReleaseIf(std::vector<Unit>& list, Condition isDue);
  template <class Role>
  bool HasLainUnseen(Role& unit, float front, float back) const;
  template <class Role>
  bool HasWanderedOff(Role& unit) const;
  bool IsInView(engine::Vec3 position, float front, float back) const;

  void Release(npc::PolicePedestrian& pedestrian);
  void Release(npc::PoliceRider& rider);
  void Listen(npc::PoliceRider& rider);
  void StopListening(npc::PoliceRider& rider);
  void UnsubscribeRider(npc::PoliceRider& rider);
  void OnRiderLeftCar(npc::PoliceRider& rider);
  void OnRiderReachedDestination(npc::PoliceRider& rider);

  const WantedSettings& _settings;
  const PoliceWorld& _world;
  std::vector<Officer> _pedestrians, _pedestriansReserve;
  std::vector<Rider> _riders, _ridersReserve;
  // For units that somebody else releases.
  npc::ReleaseObserver<npc::CarUnit, npc::PoliceRider> _ridersObserver, _ridersReserveObserver;
  npc::ReleaseObserver<npc::HumanBotUnit, npc::PolicePedestrian> _pedestriansObserver,
      _pedestriansReserveObserver;
  engine::Ref<engine::Node> _playersVehicle;  // that he drives, or drove last
  float _lastPlayerOnWaterTime = 0;
};

}  // namespace wanted
