#pragma once
// One air race. All start in flight; a ring counts for who flies through it; behind the finish the player's aircraft
// flies on by itself.

#include <deque>

#include "game/minigames/races/ai/race_air_driver_brain.h"
#include "game/minigames/races/session/race_air_launch.h"
#include "game/minigames/races/session/race_participant.h"
#include "game/minigames/races/tracks/race_air_track_spawner.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/world/city/pieces/city_solids.h"

namespace engine {
class FeedbackPlayer;
}  // namespace engine

namespace minigames {

class RaceAirSession final : public IRaceSession, public std::enable_shared_from_this<RaceAirSession> {
 public:
  RaceAirSession(const RaceAirTrackData& track, const RaceSessionServices& services,
                 RaceSessionRequest request);
  ~RaceAirSession() override;

  engine::Task<bool> PrepareAsync() override;
  void UpdateCountdown(float remainingSeconds) override;
  bool BeginRace() override;
  void UpdateFrame(float deltaTime) override;
  bool RecoverPlayer() override { return CanRecoverPlayer() && TryRecover(*_player); }
  void Dispose() override;

  const RaceTrackData& Track() const override { return _track; }
  const RaceRoute& Route() const override { return *_request.Route; }
  const std::vector<core::UnitSettings*>& BotModels() const override { return _request.BotModels; }
  const std::string& PreparationFailure() const override { return _preparationFailure; }
  bool IsPrepared() const override { return _isPrepared; }
  bool IsRunning() const override { return _isRunning; }
  bool IsReplacingPlayerVehicle() const override { return _isReplacingPlayerVehicle; }
  const std::optional<RaceResult>& Result() const override { return _result; }
  float ElapsedTime() const override { return _elapsedTime; }
  int ParticipantsCount() const override { return int(_participants.size()); }
  std::span<const RaceStanding> GetStandings() override;

  npc::CarUnit* PlayerVehicle() const override { return _player ? _player->Vehicle.Get() : nullptr; }
  const IRaceProgress* PlayerProgress() const override { return _player ? &_player->Progress() : nullptr; }
  float PlayerTargetDistance() const override;
  bool HasMissedCheckpoint() const override {
    return _isRunning && _player->Progress().HasMissedCheckpoint();
  }
  bool IsOutsideRoute() const override { return _isRunning && _routeTracker->IsOutside(); }
  float RouteReturnTime() const override { return _routeTracker ? _routeTracker->RemainingTime() : 0; }
  bool HasRouteExpired() const override { return _isRunning && _routeTracker->HasExpired(); }
  bool CanRecoverPlayer() const override;

  // Where the lift or throttle of his aircraft stands, whoever holds it.
  float PlayerAirInput() const;

 private:
  struct Participant : RaceParticipant {
    using RaceParticipant::RaceParticipant;

    std::unique_ptr<IRaceAirDriver> Brain;  // the player has one too
    std::optional<RaceAirLaunch> Launch;
    engine::Vec3 PreviousPosition;

    RaceAirProgress& Progress() const { return Brain->Progress(); }
    bool IsAlive() const { return IsSpawned() && !IsDestroyed(); }
    float Distance() const;  // metres along the track
  };

  // --- race_air_session_launch.cpp ---
  bool IsOver() const { return _lifetime.IsCancelled(); }
  bool Fail(std::string reason);  // always false
  std::string FindRefusal() const;
  engine::Task<bool> PrepareParticipantsAsync();
  engine::Task<bool> ClearLaunchAsync();
  engine::Task<bool> SpawnParticipantAsync(size_t index);
  Participant& AddParticipant(npc::CarUnit& vehicle, size_t index);
  bool SeatPlayer();
  float LaunchSpeed() const { return _driverConfigs.front()->LaunchSpeed; }
  engine::Vec3 LaunchVelocity() const { return _track.Start.Pose.Rotation.Forward() * LaunchSpeed(); }

  // --- race_air_session.cpp ---
  void UpdateParticipant(Participant& participant, float deltaTime);
  bool UpdateRecovery(Participant& participant, float deltaTime);  // false when he cannot race in this frame
  void FinishPlayer();
  void ResumeFlight(Participant& participant);
  void GiveControlsToPlayer();
  void GiveControlsToBrain();
  void SendAirSlider(bool forced);
  bool TryRecover(Participant& participant);
  std::optional<engine::Pose> FindRecoveryPose(const Participant& participant);

  const RaceAirTrackData& _track;
  const RaceSessionServices _services;
  const RaceSessionRequest _request;
  const std::vector<const RacesAirDriverConfig*> _driverConfigs;  // the first one launches everybody
  engine::CancellationSource _lifetime;
  RaceAirTrackSpawner _trackSpawner;
  std::optional<RaceRouteTracker> _routeTracker;
  std::vector<RaceTrackPose> _startPoses, _endPoses;  // of the launches, the player's first
  std::optional<RaceStartingGrid> _startingGrid;
  world::SolidsHold _ground;  // opponents dodge houses far from the player too
  std::deque<Participant> _participants;
  Participant* _player = nullptr;
  std::vector<RaceStanding> _standings;
  engine::Ref<engine::FeedbackPlayer> _checkpointSound;
  std::optional<RaceResult> _result;
  std::optional<float> _lastPlayerAirInput;
  std::string _preparationFailure;
  int _finishedCount = 0;
  float _elapsedTime = 0;
  bool _isPrepared = false, _isRunning = false, _isReplacingPlayerVehicle = false, _disposed = false;
};

class RacesAirHandler final : public IRaceHandler {
 public:
  explicit RacesAirHandler(const RaceSessionServices& services) : _services(services) {}
  RacingMeetingTransport Transport() const override { return RacingMeetingTransport::Air; }
  std::shared_ptr<IRaceSession> CreateSession(RaceSessionRequest request) override;

 private:
  const RaceSessionServices _services;
};

}  // namespace minigames
