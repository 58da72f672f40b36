#pragma once
// Keeps a few boats under way while the player is near open water. A skipper who loses his boat comes back as a
// person: shot where he sat, thrown overboard, or swimming beside it.

#include <optional>

#include "game/npc/roles/rider_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/traffic/boats_manager_data.h"
#include "game/scene/objects/updatable.h"

namespace player {
class PlayerHandler;
}

namespace npc {

class HumanBotUnit;
class PedestriansHandler;

class BoatTrafficHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  explicit BoatTrafficHandler(const BoatsManagerData* data);
  void Init(player::PlayerHandler& player, PedestriansHandler& pedestrians, UnitManager<CarUnit>& boats,
            UnitManager<HumanActorUnit>& actors);
  void Starting() { _isStarted = _data && !_data->boats.empty() && _data->traffic.spawn; }
  void UpdateFrame() override;

  void ReleaseRider(StreetRider& rider);
  const BoatTrafficSettings& Settings() const { return _data->traffic; }
  const RoleList<StreetRider>& Riders() const { return _riders; }

 private:
  using Route = std::vector<engine::Vec3>;

  engine::Task<> TrySpawnAsync(engine::Vec3 center);
  Route FindRoute(engine::Vec3 center) const;  // empty when there is none
  Route FindTripFrom(engine::Vec3 start) const;
  engine::Task<> SpawnRiderAsync(Route route);
  bool Seat(CarUnit& boat, HumanActorUnit& actor, Route route);
  void UnsubscribeRider(StreetRider& rider);
  void OnReachedDestination(StreetRider& rider);
  void OnLeftCar(StreetRider& rider);
  engine::Task<> PutSkipperOut(engine::Ref<engine::Node> boat, bool isTakenOver, core::UnitSettings* skipper,
                               engine::Pose seat);
  engine::Task<> KeepWhileHeSwims(engine::Ref<HumanBotUnit> skipper);

  const BoatsManagerData* _data;
  player::PlayerHandler* _player = nullptr;
  PedestriansHandler* _pedestrians = nullptr;
  UnitManager<CarUnit>* _boats = nullptr;
  UnitManager<HumanActorUnit>* _actors = nullptr;

  RoleList<StreetRider> _riders, _driving;  // the second: a copy for the time of a frame
  Releaser<StreetRider> _releaser;
  std::optional<ReleaseObserver<CarUnit, StreetRider>> _externalReleaseObserver;
  engine::Vec3 _lastSpawnPosition;
  float _spawnTimer = 0;  // s until the next look
  bool _isSpawning = false, _isStarted = false;
};

}  // namespace npc
