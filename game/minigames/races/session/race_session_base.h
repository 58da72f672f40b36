#pragma once
// What a race on the road and one in the air have in common: the field of racers, their places, the result, and when
// the player may be put back on the route.

#include <algorithm>
#include <deque>

#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/minigames/races/session/race_participant.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/npc/units/car_unit.h"
#include "game/world/city/pieces/city_solids.h"

namespace minigames {

// `Racer` is a RaceParticipant who also knows his PassedGates() and his Distance().
template <class TrackData, class Racer>
class RaceSessionBase : public IRaceSession {
 public:
  const RaceTrackData& Track() const override { return _track; }
  const RaceRoute& Route() const override { return *_request.Route; }
  const std::vector<core::UnitSettings*>& BotModels() const override { return _request.BotModels; }
  bool IsPrepared() const override { return _isPrepared; }
  bool IsRunning() const override { return _isRunning; }
  bool IsReplacingPlayerVehicle() const override { return _isReplacingPlayerVehicle; }
  const std::optional<RaceResult>& Result() const override { return _result; }
  float ElapsedTime() const override { return _elapsedTime; }
  int ParticipantsCount() const override { return int(_participants.size()); }

  std::span<const RaceStanding> GetStandings() override {
    _standings.clear();
    for (const Participant& p : _participants) {
      const bool isThere = p.IsSpawned();
      _standings.push_back({p.Vehicle ? p.Vehicle->ID() : 0, p.Name, &p == _player, p.FinishedPosition,
                            isThere ? p.PassedGates() : -1, isThere ? p.Distance() : 0});
    }
    std::sort(_standings.begin(), _standings.end());
    for (const Participant& p : _participants) p.ShowPlace(_standings);
    return _standings;
  }

  npc::CarUnit* PlayerVehicle() const override { return _player ? _player->Vehicle.Get() : nullptr; }
  bool IsOutsideRoute() const override { return _isRunning && _routeTracker->IsOutside(); }
  float RouteReturnTime() const override { return _routeTracker ? _routeTracker->RemainingTime() : 0; }
  bool HasRouteExpired() const override { return _isRunning && _routeTracker->HasExpired(); }

  bool CanRecoverPlayer() const override {
    if (!_isRunning || !_player->IsAlive() || HasRouteExpired()) return false;
    if (IsOutsideRoute()) return true;
    return !_player->Protection->IsProtected() && (HasMissedCheckpoint() || _player->Recovery.IsStuck());
  }
  bool RecoverPlayer() override { return CanRecoverPlayer() && TryRecover(*_player); }

 protected:
  using Participant = Racer;

  RaceSessionBase(const TrackData& track, const RaceSessionServices& services, RaceSessionRequest request)
      : _track(track),
        _services(services),
        _request(std::move(request)),
        _lifetime({_request.CancellationToken}) {}

  virtual bool TryRecover(Participant& participant) = 0;

  bool IsOver() const { return _lifetime.IsCancelled(); }
  bool IsPlayerSeated() const { return _player && _player->IsPlayerSeated(); }
  // Asked as the session ends: a vehicle that he came in, or has sat in, is not taken from him.
  bool KeepsPlayerVehicle() const {
    return _request.ExistingPlayerVehicle || _isRunning || _result || IsPlayerSeated();
  }
  bool IsExistingVehicleUnfit() const {
    const npc::CarUnit* existing = _request.ExistingPlayerVehicle.Get();
    return existing &&
           (!existing->IsSpawned() || existing->IsDead() || existing->Template() != _request.PlayerModel);
  }
  std::vector<core::UnitSettings*> AllModels() const {  // the player's first
    std::vector<core::UnitSettings*> models = BotModels();
    models.insert(models.begin(), _request.PlayerModel);
    return models;
  }

  void AddCheckpointSound() {
    engine::Node& node = engine::Node::Create("Race gate sound");
    _checkpointSound = node.AddComponent<engine::FeedbackPlayer>(_services.Config.CheckpointSound);
  }
  void RefreshGeometry() {  // before a search for room among the racers
    for (const Participant& each : _participants) {
      if (each.IsSpawned())
        each.Protection->RefreshGeometry(_services.Config.Recovery().PenetrationTolerance);
    }
  }
  void RecordResult() {
    _result = {&_track, _player->FinishedPosition, ParticipantsCount(), _elapsedTime};
    _isRunning = false;
  }

  const TrackData& _track;
  const RaceSessionServices _services;
  const RaceSessionRequest _request;
  engine::CancellationSource _lifetime;
  std::optional<RaceRouteTracker> _routeTracker;  // none without a route, and then the race never starts
  world::SolidsHold _ground;                      // opponents need it far from the player too
  std::deque<Participant> _participants;
  Participant* _player = nullptr;
  engine::Ref<engine::FeedbackPlayer> _checkpointSound;
  std::optional<RaceResult> _result;
  int _finishedCount = 0;
  float _elapsedTime = 0;
  bool _isPrepared = false, _isRunning = false, _isReplacingPlayerVehicle = false, _disposed = false;

 private:
  std::vector<RaceStanding> _standings;
};

}  // namespace minigames
