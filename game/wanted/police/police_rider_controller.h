#pragma once
// Tells police vehicles where to go: to where the player will be, to where he was seen last, on a search through the
// streets around, or on patrol. Steering and shooting are their drivers' work.

#include "engine/async/routine.h"
#include "game/wanted/police/police_world.h"

namespace wanted {

class ArrestGuards;
class PoliceUnitRegistry;
struct WantedRuntimeState;

class PoliceRiderController : public engine::Tracked {
 public:
  PoliceRiderController(const WantedSettings& settings, WantedRuntimeState& state, PoliceUnitRegistry& units,
                        const ArrestGuards& guards, const PoliceWorld& world);
  void Dispose();

  void UpdateBrains(float delta);
  void UpdateChasingPaths(float delta);
  void SetStartingSettings(const Rider& rider);  // it joins the pursuit, if there is one
  void SetNeutralSettings(const Rider& rider);

 private:
  using Path = npc::PathHandler::Path;

  static engine::Routine ShowOnMap(engine::Ref<PoliceRiderController> self, Rider rider);
  engine::Vec3 PredictTarget();
  void UpdateChasingPath(const Rider& chaser, engine::Vec3 target, bool hasWalkedLong);
  bool KeepsItsRoute(const npc::PoliceRider& rider, engine::Vec3 target) const;
  bool TryLetCrewOut(npc::PoliceRider& rider, engine::Vec3 target) const;
  bool TrySurround(const Rider& chaser, bool isSeen) const;
  engine::Vec3 OwnSideInTheAir(const Rider& helicopter) const;
  bool TryKeepToStreets(const Rider& rider, engine::Vec3 target);
  void DriveStraightTo(npc::PoliceRider& rider, engine::Vec3 target) const;

  // --- searching and patrolling (police_rider_routes.cpp) ---
  void OnRiderReachedDestination(const Rider& rider);
  void Search(const Rider& rider);
  engine::Vec3 DrawSearchPoint(const Rider& rider) const;
  void OnSearchPath(const Rider& rider, engine::Vec3 searchedAround, const Path& road);
  void Wander(const Rider& rider);
  void AssignWanderPath(const Rider& rider);
  bool TryFollowRoad(npc::PoliceRider& rider, const Path& road) const;
  void SailTo(npc::PoliceRider& boat, engine::Vec3 target) const;
  void SailAround(npc::PoliceRider& boat, engine::Vec3 center) const;

  const WantedSettings& _settings;
  WantedRuntimeState& _runtimeState;
  PoliceUnitRegistry& _unitRegistry;
  const ArrestGuards& _guards;
  const PoliceWorld& _world;
  Every _vehicleRepathTimer;
  std::vector<std::weak_ptr<npc::PoliceRider>> _awaitingPath;  // the next one last
  engine::Vec3 _repathTarget;
  engine::Vec3 _lastPlayerPosition;  // at the last repath
};

}  // namespace wanted
