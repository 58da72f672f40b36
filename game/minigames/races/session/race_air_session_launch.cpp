// How an air race is put into the sky, and taken out again.

#include <fmt/format.h>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/session/race_air_session.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/minigames/races/tracks/race_track_spawner.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using core::UnitSettings;
using engine::Vec3;
using npc::CarUnit;
using Self = RaceAirSession;

namespace {

// Start poses and launches both reckon back from the end poses by this time, so each aircraft
// reaches its end pose just as the countdown runs out.
constexpr float kLaunchTime = RaceSessionRequest::CountdownDuration;

bool CanFly(const UnitSettings* model) {
  return RacingMeetingTransportExtensions::Supports(RacingMeetingTransport::Air, model);
}

}  // namespace

std::shared_ptr<IRaceSession> RacesAirHandler::CreateSession(RaceSessionRequest request) {
  auto* track = dynamic_cast<const RaceAirTrackData*>(request.Track);
  // A request without a player model gets null too, because the constructor reads the model's
  // category.
  return track && request.PlayerModel
             ? std::make_shared<RaceAirSession>(*track, _services, std::move(request))
             : nullptr;
}

// The base takes the request over first, so the members below read _request and no longer the
// parameter. The driver configurations are those for the category of the player's model.
Self::RaceAirSession(const RaceAirTrackData& track, const RaceSessionServices& services,
                     RaceSessionRequest request)
    : RaceSessionBase(track, services, std::move(request)),
      _driverConfigs(track.GetDriverConfigs(_request.PlayerModel->unitCategory)),
      _trackSpawner(services.Config.AirTrackElementsConfig,
                    services.Config.TrackElementsConfig->CheckpointVisuals) {
  // Without a route there is no tracker. FindRefusal turns such a request away, which is why
  // GiveControlsToPlayer can use the tracker unchecked.
  if (_request.Route) _routeTracker.emplace(*_request.Route, services.Config.AirRouteLimits, true);
}

Self::~RaceAirSession() = default;

engine::Task<bool> Self::PrepareAsync() {
  // Keeps the session alive across the waits, even if its owner lets go of it meanwhile.
  const auto self = shared_from_this();
  _preparationFailure.clear();
  try {
    _isPrepared = co_await PrepareParticipantsAsync();
  } catch (const engine::Cancelled&) {
    // Cancellation ends as a plain false with a reason; other exceptions go on to the caller.
    Fail("Air race preparation was cancelled.");
  }
  co_return _isPrepared;
}

// The first reason stays, so the general message of an outer step does not replace the precise one
// of an inner step. Disposal outranks cancellation, and both outrank the reason passed in.
bool Self::Fail(std::string reason) {
  if (IsOver()) reason = "Air race preparation was cancelled.";
  if (_disposed) reason = "Air race session was disposed during preparation.";
  if (_preparationFailure.empty())
    _preparationFailure = reason.empty() ? "Air race preparation failed." : reason;
  return false;
}

// Returns an empty string when the race can be prepared. It runs before anything is spawned, and
// the later steps rely on it: they take the first driver configuration, swap the first two end
// poses and use the route without asking again.
std::string Self::FindRefusal() const {
  const core::UnitCategory category = _request.PlayerModel->unitCategory;
  if (IsOver() || !CanFly(_request.PlayerModel) || !_request.CanStart())
    return "Air race is no longer available for the selected track and vehicle.";
  // Written as a negation so that a length that is not a number is refused as well.
  if (!(_track.Spline().Length() > 0))
    return "Air track spline must have at least two nodes and positive length.";
  if (!_services.Config.AirTrackElementsConfig)
    return "Air track elements configuration is missing from the session config.";
  if (_driverConfigs.empty())
    return fmt::format("Air track has no driver configurations for {0}.", engine::NameOf(category));
  if (_track.OpponentsCount() < 1 || _track.OpponentsCount() != int(BotModels().size())) {
    return fmt::format(
        "Air starting grid has {0} positions and {1} opponents; "
        "at least two positions and one opponent per non-player position are required.",
        _track.racerStarts.size(), BotModels().size());
  }
  // Compares addresses: a route built on another copy of the same track is refused.
  if (!_request.Route || &Route().Track != &_track)
    return "Air route is missing or belongs to a different track.";
  if (std::ranges::count(_driverConfigs, nullptr) > 0)
    return "Air track driver configuration list contains an empty entry.";
  // All drivers share the configurations picked for the player's category, so opponents of another
  // category would get unsuitable ones.
  if (!std::ranges::all_of(BotModels(),
                           [&](auto* model) { return CanFly(model) && model->unitCategory == category; })) {
    return fmt::format(
        "Air opponent model is missing, specialized, or does not match the player's {0} category.",
        engine::NameOf(category));
  }
  if (IsExistingVehicleUnfit())
    return "Existing player vehicle is unavailable, destroyed, or does not match the selected model.";
  return {};
}

engine::Task<bool> Self::PrepareParticipantsAsync() {
  if (std::string refusal = FindRefusal(); !refusal.empty()) co_return Fail(std::move(refusal));
  _endPoses = RaceAirLaunch::GetEndPoses(_track, *_driverConfigs.front());
  // Index 0 is the player's, so he gets the track's second start and the first opponent gets the
  // first.
  std::swap(_endPoses[0], _endPoses[1]);
  _startPoses = _endPoses;
  // At a LaunchSpeed of 60 m/s each start lies 180 m behind its end pose.
  for (RaceTrackPose& pose : _startPoses) pose.Position -= LaunchVelocity() * kLaunchTime;
  if (!co_await ClearLaunchAsync()) co_return false;

  if (!_trackSpawner.Spawn(_track)) co_return Fail("Air track elements failed to spawn.");
  AddCheckpointSound();
  for (size_t index = 0; index < _startPoses.size(); ++index) {
    if (!co_await SpawnParticipantAsync(index))
      co_return Fail(fmt::format("Air participant {0} failed to prepare.", index + 1));
  }
  // Spawning took several waits, in which the track or the model may have been closed to him.
  if (IsOver() || !_request.CanStart())
    co_return Fail("Air race became unavailable after spawning the track and participants.");
  if (!SeatPlayer()) co_return false;
  // The brain holds the controls through the countdown, until BeginRace hands them over.
  GiveControlsToBrain();
  _trackSpawner.UpdateVisuals(_player->Progress(), false);
  co_return true;
}

engine::Task<bool> Self::ClearLaunchAsync() {
  RaceRoute::Path overflown = _track.Spline().GetPath(0, 1);
  // The aircraft start before the curve does, so the player's start pose is put in front of its
  // path and the ground below the run-up is held too.
  overflown.insert(overflown.begin(), _startPoses.front().Position);
  _ground = _services.Solids.HoldAlong(overflown, _services.Config.GroundReach);
  // The solids must be there before the grid looks for obstacles among them.
  co_await _ground.Ready();
  // The empty reason is enough, since Fail puts in its own when the session is over.
  if (IsOver()) co_return Fail({});

  const std::vector<UnitSettings*> models = AllModels();
  const CarUnit* existing = _request.ExistingPlayerVehicle.Get();
  // The last argument is the stretch from a start pose to its end pose, which each aircraft covers
  // during the countdown.
  _startingGrid.emplace(_startPoses, _services.Config.StartingGrid, _services.Spawns,
                        _request.ReleaseObstacles, 0.0f, LaunchVelocity() * kLaunchTime);
  const bool isClear =
      co_await _startingGrid->PrepareAsync(models, existing ? existing->Transform() : nullptr,
                                           _services.Player.GetMovingTransform(), _lifetime.Token());
  if (isClear && !IsOver()) co_return true;
  const std::string& reason = _startingGrid->FailureReason();
  co_return Fail(reason.empty() ? "Air starting grid preparation did not complete." : reason);
}

engine::Task<bool> Self::SpawnParticipantAsync(size_t index) {
  const bool isPlayer = index == 0;
  UnitSettings* model = isPlayer ? _request.PlayerModel : BotModels()[index - 1];
  auto failWith = [&](const char* reason) { return Fail(reason + model->Key() + "."); };
  const RaceTrackPose pose = _startPoses[index];
  // A vehicle he already has is not spawned again. The launch made in AddParticipant moves it to
  // its start pose.
  CarUnit* vehicle = isPlayer ? _request.ExistingPlayerVehicle.Get() : nullptr;
  if (!isPlayer) {
    vehicle = co_await _services.Spawns.Car.PoolAsync(model, pose.Position, pose.Rotation, _lifetime.Token());
  } else if (!vehicle) {
    vehicle =
        co_await _services.ManualSpawner.SpawnVehicle(model, pose.Position, pose.Rotation, _lifetime.Token());
  }
  if (IsOver()) {
    // This vehicle is not a participant yet, so Dispose would not find it and it is released here.
    // The one the player brought along is left alone.
    if (_request.ExistingPlayerVehicle != vehicle) _services.ManualSpawner.ReleaseVehicle(vehicle);
    co_return failWith("Air race was interrupted while spawning vehicle ");
  }

  Participant& participant = AddParticipant(*vehicle, index);
  if (isPlayer) {
    _player = &participant;
    participant.Refresh();
    // The player's brain is only bound to the vehicle, because he takes the seat himself later. An
    // opponent's brain enters it and gets an actor as its visible driver.
    if (!participant.Brain->BindVehicle(vehicle->Vehicle()))
      co_return failWith("Air driver cannot control the selected player vehicle ");
  } else {
    if (!participant.Brain->EnterVehicle(vehicle->EnterableVehicle()))
      co_return failWith("Air driver could not enter opponent vehicle ");
    if (!co_await participant.SpawnActorAsync(_lifetime.Token()))
      co_return failWith("Air race was interrupted while spawning the driver for ");
    participant.Introduce(_participants);
  }
  participant.Brain->PrepareFlight(LaunchSpeed());
  co_return true;
}

Self::Participant& Self::AddParticipant(CarUnit& vehicle, size_t index) {
  // The player gets the first configuration and the opponents a random one. The launch speed still
  // comes from the first for everybody, so the field stays together until the release.
  const int drawn = index == 0 ? 0 : engine::TheRandom().Range(0, int(_driverConfigs.size()));
  Participant& participant = _participants.emplace_back(vehicle, _services);
  participant.Brain =
      RaceAirDriverBrain::Create(_track, *_driverConfigs[size_t(drawn)], vehicle.ID() + int(index),
                                 _services.Config.AirGateRadiusMargin);
  participant.PreviousPosition = _startPoses[index].Position;
  // Creating the launch puts the vehicle on rails at once, at its start pose: the end pose less
  // the launch time at launch speed.
  participant.Launch.emplace(vehicle, _endPoses[index], LaunchVelocity(), kLaunchTime);
  return participant;
}

bool Self::SeatPlayer() {
  _player->SeatPlayer(_isReplacingPlayerVehicle, _lifetime);
  // Leaving the old vehicle can end the session, so this is asked before the seat is.
  if (IsOver()) return Fail("Air race was interrupted while replacing the player's vehicle.");
  if (_player->IsPlayerSeated()) return true;
  return Fail(_services.Player.GetCurrentVehicle()
                  ? "Player could not leave the previous vehicle to enter the air race vehicle."
                  : "Player did not enter the prepared air race vehicle.");
}

void Self::Dispose() {
  if (std::exchange(_disposed, true)) return;
  // Both answers are taken first, while the vehicles and the session's flags are still as the race
  // left them.
  const bool isSeated = IsPlayerSeated();
  const bool keepPlayerVehicle = KeepsPlayerVehicle();
  if (_player) _player->MendUnderPlayer();
  _isRunning = _isPrepared = false;
  // Ends the waits of a preparation still under way. Those steps then find the session over and
  // release what they had just spawned.
  _lifetime.Cancel();
  if (_startingGrid) _startingGrid->Dispose();
  _trackSpawner.Dispose();
  if (_checkpointSound) _checkpointSound->GetNode().Destroy();
  if (isSeated) PlayerVehicle()->Vehicle()->SetInput(_services.Player.GetVehicleInput());
  // The participants are released but stay in the list, because UpdateFrame may be walking through
  // it when a listener calls this.
  for (Participant& participant : _participants) {
    // Destroying the launch gives the body its own settings back before the vehicle is returned or
    // left to the player.
    participant.Launch.reset();
    participant.Brain->ExitVehicle();
    participant.Release(&participant == _player && keepPlayerVehicle);
  }
  OnFinishedEvent.Clear();
}

}  // namespace minigames
