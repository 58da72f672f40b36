#pragma once
// What the flow and the screens know of one race, whatever it is raced with. The flow calls PrepareAsync,
// UpdateCountdown in every frame of the countdown, BeginRace, UpdateFrame in every frame after it, and Dispose.

#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "game/minigames/races/race_progress.h"
#include "game/minigames/races/rewards/race_result.h"
#include "game/minigames/races/tracks/race_route.h"
#include "game/minigames/races/tracks/race_starting_grid.h"

namespace npc {
class PathHandler;
class RidersHandler;
}  // namespace npc
namespace player {
class PlayerHandler;
}  // namespace player
namespace vehicles {
class ManualSpawnerController;
}  // namespace vehicles
namespace world {
class CitySolids;
}  // namespace world

namespace minigames {

class RacesSessionConfig;

struct RaceSessionServices {
  const RacesSessionConfig& Config;
  state::PlayerMachine& PlayerMachine;
  player::PlayerHandler& Player;
  npc::SpawnManager& Spawns;
  vehicles::ManualSpawnerController& ManualSpawner;
  npc::PathHandler& Paths;
  npc::RidersHandler& Traffic;
  world::CitySolids& Solids;
};

struct RaceSessionRequest {
  static constexpr float CountdownDuration = 3;  // seconds

  const RaceTrackData* Track = nullptr;
  RaceRouteRef Route;
  core::UnitSettings* PlayerModel = nullptr;
  std::vector<core::UnitSettings*> BotModels;
  std::function<bool()> CanStart;                   // track and model are still open to him
  engine::Ref<npc::CarUnit> ExistingPlayerVehicle;  // of that model: he races in it
  engine::CancellationToken CancellationToken;
  RaceStartingGrid::ReleaseObstacles ReleaseObstacles;
  std::function<void(float)> SetPlayerAirSlider;  // only moves the lever on the screen
};

// Kept by shared_ptr: it may be disposed from within its own calls.
class IRaceSession {
 public:
  virtual ~IRaceSession() = default;

  engine::Event<> OnFinishedEvent;  // for the player; the others race on

  virtual engine::Task<bool> PrepareAsync() = 0;  // true when all stand on the grid and the player is seated
  virtual void UpdateCountdown(float remainingSeconds) = 0;
  virtual bool BeginRace() = 0;
  virtual void UpdateFrame(float deltaTime) = 0;
  virtual bool RecoverPlayer() = 0;
  virtual void Dispose() = 0;

  virtual const RaceTrackData& Track() const = 0;
  virtual const RaceRoute& Route() const = 0;
  virtual const std::vector<core::UnitSettings*>& BotModels() const = 0;
  virtual const std::string& PreparationFailure() const = 0;  // for the log
  virtual bool IsPrepared() const = 0;
  virtual bool IsRunning() const = 0;
  virtual bool IsReplacingPlayerVehicle() const = 0;  // his leaving a vehicle is the session's own doing
  virtual const std::optional<RaceResult>& Result() const = 0;
  virtual float ElapsedTime() const = 0;
  virtual int ParticipantsCount() const = 0;
  virtual std::span<const RaceStanding> GetStandings() = 0;  // until the next call
  int GetPlayerPosition() { return RaceStanding::GetPlayerPosition(GetStandings()); }

  // --- the player; the first two are null until he has his vehicle ---
  virtual npc::CarUnit* PlayerVehicle() const = 0;
  virtual const IRaceProgress* PlayerProgress() const = 0;
  virtual float PlayerTargetDistance() const = 0;  // metres
  virtual bool HasMissedCheckpoint() const = 0;
  virtual bool IsOutsideRoute() const = 0;
  virtual float RouteReturnTime() const = 0;  // seconds left
  virtual bool HasRouteExpired() const = 0;
  virtual bool CanRecoverPlayer() const = 0;
};

// Makes the sessions of one transport.
class IRaceHandler {
 public:
  virtual ~IRaceHandler() = default;
  virtual RacingMeetingTransport Transport() const = 0;
  virtual bool CanStart() const { return true; }
  virtual std::shared_ptr<IRaceSession> CreateSession(
      RaceSessionRequest request) = 0;  // null for another kind of track
};

}  // namespace minigames
