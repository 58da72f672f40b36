#pragma once
// One car race: the track in the world, the player and his opponents, their places, and putting back who is stuck.

#include "game/minigames/races/race_car_hold.h"
#include "game/minigames/races/session/race_session_base.h"
#include "game/minigames/races/tracks/race_course.h"
#include "game/minigames/races/tracks/race_track_spawner.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"

namespace minigames {

class RaceCarDriverBrain;

struct RaceCarParticipant : RaceParticipant {
  RaceCarParticipant(npc::CarUnit& car, const RaceCarTrackData& track, const RaceRoute& route,
                     const RaceSessionServices& services)
      : RaceParticipant(car, services), Progress(track), Route(route, Progress) {}

  RaceProgress Progress;
  RaceRouteProgress Route;
  std::optional<RaceCarHold> Hold;            // until the start
  std::shared_ptr<RaceCarDriverBrain> Brain;  // of an opponent

  int PassedGates() const { return Progress.PassedGates(); }
  float Distance() const;  // metres along the way to his next gate; below 0 before it begins, as on the grid
};

class RaceSession final : public RaceSessionBase<RaceCarTrackData, RaceCarParticipant>,
                          public std::enable_shared_from_this<RaceSession> {
 public:
  static constexpr float SpawnOffset = 1.3f;  // metres above the road at which a car is put

  RaceSession(const RaceCarTrackData& track, const RaceSessionServices& services, RaceSessionRequest request);
  ~RaceSession() override;

  engine::Task<bool> PrepareAsync() override;
  void UpdateCountdown(float) override {}  // the cars are held until the start
  bool BeginRace() override;
  void UpdateFrame(float deltaTime) override;
  void Dispose() override;

  const std::string& PreparationFailure() const override { return _startingGrid.FailureReason(); }

  const IRaceProgress* PlayerProgress() const override { return _player ? &_player->Progress : nullptr; }
  float PlayerTargetDistance() const override { return _player ? _player->Route.RemainingDistance() : 0; }
  bool HasMissedCheckpoint() const override { return _checkpointTracker && _checkpointTracker->IsMissed(); }

 private:
  // --- race_session_grid.cpp ---
  bool IsRequestSound() const;
  engine::Pose GridPose(size_t slot) const;
  engine::Task<bool> PrepareParticipantsAsync();
  engine::Task<bool> SpawnPlayerAsync();
  engine::Task<bool> SpawnOpponentAsync(size_t slot);
  Participant& AddParticipant(npc::CarUnit& car, size_t slot);
  bool AddDriver(Participant& opponent);
  void HoldPlayer();

  // --- race_session.cpp ---
  void UpdatePlayer(float deltaTime);
  void UpdateParticipant(Participant& participant, float deltaTime);
  void OnGateEntered(const RaceGateView& gate, vehicles::IVehicle& vehicle);
  void OnPlayerPassedGate();
  bool TryRecover(Participant& participant) override;
  std::optional<float> FindRecoveryDistance(const Participant& participant);
  engine::Pose GetRecoveryPose(const Participant& participant, float distance) const;

  RaceTrackSpawner _trackSpawner;
  RaceStartingGrid _startingGrid;
  std::shared_ptr<void> _closedRoads;
  npc::SpawnAreaReservations::Reservation _course;
  std::optional<RaceCheckpointTracker> _checkpointTracker;
  vehicles::AIVehicleInput _finishedPlayerDriver;  // he only brakes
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
