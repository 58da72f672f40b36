#pragma once
// One car race: the track in the world, the player and his opponents, their places, and putting back who is stuck.

#include <deque>

#include "game/minigames/races/race_car_hold.h"
#include "game/minigames/races/session/race_participant.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/minigames/races/tracks/race_track_spawner.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/world/city/pieces/city_solids.h"

namespace engine {
class FeedbackPlayer;
}  // namespace engine

namespace minigames {

class RaceCarDriverBrain;

class RaceSession final : public IRaceSession, public std::enable_shared_from_this<RaceSession> {
 public:
  static constexpr float SpawnOffset = 1.3f;  // metres above the road at which a car is put

  RaceSession(const RaceCarTrackData& track, const RaceSessionServices& services, RaceSessionRequest request);
  ~RaceSession() override;

  engine::Task<bool> PrepareAsync() override;
  void UpdateCountdown(float) override {}  // the cars are held until the start
  bool BeginRace() override;
  void UpdateFrame(float deltaTime) override;
  bool RecoverPlayer() override { return CanRecoverPlayer() && TryRecover(*_player); }
  void Dispose() override;

  const RaceTrackData& Track() const override { return _track; }
  const RaceRoute& Route() const override { return *_request.Route; }
  const std::vector<core::UnitSettings*>& BotModels() const override { return _request.BotModels; }
  const std::string& PreparationFailure() const override { return _startingGrid.FailureReason(); }
  bool IsPrepared() const override { return _isPrepared; }
  bool IsRunning() const override { return _isRunning; }
  bool IsReplacingPlayerVehicle() const override { return _isReplacingPlayerVehicle; }
  const std::optional<RaceResult>& Result() const override { return _result; }
  float ElapsedTime() const override { return _elapsedTime; }
  int ParticipantsCount() const override { return int(_participants.size()); }
  std::span<const RaceStanding> GetStandings() override;

  npc::CarUnit* PlayerVehicle() const override { return _player ? _player->Vehicle.Get() : nullptr; }
  const IRaceProgress* PlayerProgress() const override { return _player ? &_player->Progress : nullptr; }
  float PlayerTargetDistance() const override { return _player ? _player->Route.RemainingDistance() : 0; }
  bool HasMissedCheckpoint() const override { return _checkpointTracker && _checkpointTracker->IsMissed(); }
  bool IsOutsideRoute() const override { return _isRunning && _routeTracker.IsOutside(); }
  float RouteReturnTime() const override { return _routeTracker.RemainingTime(); }
  bool HasRouteExpired() const override { return _isRunning && _routeTracker.HasExpired(); }
  bool CanRecoverPlayer() const override;

 private:
  struct Participant : RaceParticipant {
    Participant(npc::CarUnit& car, const RaceCarTrackData& track, const RaceRoute& route,
                const RaceSessionServices& services)
        : RaceParticipant(car, services), Progress(track), Route(route, Progress) {}

    RaceProgress Progress;
    RaceRouteProgress Route;
    std::optional<RaceCarHold> Hold;            // until the start
    std::shared_ptr<RaceCarDriverBrain> Brain;  // of an opponent
  };

  // --- race_session_grid.cpp ---
  bool IsRequestSound() const;
  bool IsOver() const { return _lifetime.IsCancelled(); }
  engine::Pose GridPose(size_t slot) const;
  engine::Task<bool> PrepareParticipantsAsync();
  engine::Task<bool> SpawnPlayerAsync();
  engine::Task<bool> SpawnOpponentAsync(size_t slot);
  Participant& AddParticipant(npc::CarUnit& car, size_t slot);
  bool AddDriver(Participant& opponent);
  void HoldPlayer();
  bool IsPlayerSeated() const { return _player && _player->IsPlayerSeated(); }

  // --- race_session.cpp ---
  void UpdatePlayer(float deltaTime);
  void UpdateParticipant(Participant& participant, float deltaTime);
  void OnGateEntered(const RaceGateView& gate, vehicles::IVehicle& vehicle);
  void OnPlayerPassedGate();
  bool TryRecover(Participant& participant);
  std::optional<float> FindRecoveryDistance(const Participant& participant);
  engine::Pose GetRecoveryPose(const Participant& participant, float distance) const;

  const RaceCarTrackData& _track;
  const RaceSessionServices _services;
  const RaceSessionRequest _request;
  engine::CancellationSource _lifetime;
  RaceRouteTracker _routeTracker;
  RaceTrackSpawner _trackSpawner;
  RaceStartingGrid _startingGrid;
  world::SolidsHold _ground;
  std::shared_ptr<void> _closedRoads;
  std::deque<Participant> _participants;
  Participant* _player = nullptr;
  std::optional<RaceCheckpointTracker> _checkpointTracker;
  std::vector<RaceStanding> _standings;
  vehicles::AIVehicleInput _finishedPlayerDriver;  // he only brakes
  engine::Ref<engine::FeedbackPlayer> _checkpointSound;
  std::optional<RaceResult> _result;
  int _finishedCount = 0;
  float _elapsedTime = 0;
  bool _isPrepared = false, _isRunning = false, _isReplacingPlayerVehicle = false, _disposed = false;
};

class RacesCarHandler final : public IRaceHandler {
 public:
  explicit RacesCarHandler(const RaceSessionServices& services) : _services(services) {}
  RacingMeetingTransport Transport() const override { return RacingMeetingTransport::Cars; }
  std::shared_ptr<IRaceSession> CreateSession(RaceSessionRequest request) override;

 private:
  const RaceSessionServices _services;
};

}  // namespace minigames
