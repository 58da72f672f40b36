#pragma once
// One air race. All start in flight; a ring counts for who flies through it; behind the finish the player's aircraft
// flies on by itself.

#include "game/minigames/races/ai/race_air_driver_brain.h"
#include "game/minigames/races/session/race_air_launch.h"
#include "game/minigames/races/session/race_session_base.h"
#include "game/minigames/races/tracks/race_air_track_spawner.h"

namespace minigames {

struct RaceAirParticipant : RaceParticipant {
  using RaceParticipant::RaceParticipant;

  std::unique_ptr<IRaceAirDriver> Brain;  // the player has one too
  std::optional<RaceAirLaunch> Launch;
  engine::Vec3 PreviousPosition;

  RaceAirProgress& Progress() const { return Brain->Progress(); }
  int PassedGates() const { return Progress().PassedGates(); }
  float Distance() const;  // metres along the track
};

class RaceAirSession final : public RaceSessionBase<RaceAirTrackData, RaceAirParticipant>,
                             public std::enable_shared_from_this<RaceAirSession> {
 public:
  RaceAirSession(const RaceAirTrackData& track, const RaceSessionServices& services,
                 RaceSessionRequest request);
  ~RaceAirSession() override;

  engine::Task<bool> PrepareAsync() override;
  void UpdateCountdown(float remainingSeconds) override;
  bool BeginRace() override;
  void UpdateFrame(float deltaTime) override;
  void Dispose() override;

  const std::string& PreparationFailure() const override { return _preparationFailure; }

  const IRaceProgress* PlayerProgress() const override { return _player ? &_player->Progress() : nullptr; }
  float PlayerTargetDistance() const override;
  bool HasMissedCheckpoint() const override {
    return _isRunning && _player->Progress().HasMissedCheckpoint();
  }

  // Where the lift or throttle of his aircraft stands, whoever holds it.
  float PlayerAirInput() const;

 private:
  // --- race_air_session_launch.cpp ---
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
  bool TryRecover(Participant& participant) override;
  std::optional<engine::Pose> FindRecoveryPose(const Participant& participant);

  const std::vector<const RacesAirDriverConfig*> _driverConfigs;  // the first one launches everybody
  RaceAirTrackSpawner _trackSpawner;
  std::vector<RaceTrackPose> _startPoses, _endPoses;  // of the launches, the player's first
  std::optional<RaceStartingGrid> _startingGrid;
  std::optional<float> _lastPlayerAirInput;
  std::string _preparationFailure;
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
