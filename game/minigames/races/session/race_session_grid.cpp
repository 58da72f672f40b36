// How a car race is put into the world, and taken out again.

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/races/ai/race_car_driver_brain.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/session/race_session.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace minigames {

using engine::Node;
using npc::CarUnit;

// The cast yields null for a missing track as well as for one of another kind, so both end in
// nullptr, just as a missing route does.
std::shared_ptr<IRaceSession> RacesCarHandler::CreateSession(RaceSessionRequest request) {
  auto* track = dynamic_cast<const RaceCarTrackData*>(request.Track);
  return track && request.Route ? std::make_shared<RaceSession>(*track, _services, std::move(request))
                                : nullptr;
}

// The request is moved into the base first, so the starting grid must read ReleaseObstacles from
// _request; the parameter is spent by then.
RaceSession::RaceSession(const RaceCarTrackData& track, const RaceSessionServices& services,
                         RaceSessionRequest request)
    : RaceSessionBase(track, services, std::move(request)),
      _trackSpawner(*services.Config.TrackElementsConfig),
      _startingGrid(track.racerStarts, services.Config.StartingGrid, services.Spawns,
                    _request.ReleaseObstacles, SpawnOffset) {
  _routeTracker.emplace(Route(), services.Config.CarRouteLimits, false);
  _finishedPlayerDriver.SetBraking(true);
}

RaceSession::~RaceSession() = default;

engine::Task<bool> RaceSession::PrepareAsync() {
  // Keeps the session alive while the coroutine is suspended, even if its owner lets go of it
  // meanwhile.
  const auto self = shared_from_this();
  try {
    _isPrepared = co_await PrepareParticipantsAsync();
  } catch (...) {
    _startingGrid.Dispose();
    throw;
  }
  // A refusal cleans up the grid just as an exception does. Cars that are already participants
  // stay until Dispose releases them.
  if (!_isPrepared) _startingGrid.Dispose();
  co_return _isPrepared;
}

// Later steps index without checks and lean on this: bot models must match the opponents in
// number, since slot n takes BotModels()[n - 1], and AddDriver needs at least one driver config to
// draw from. The route must belong to this very track object, not to an equal one.
bool RaceSession::IsRequestSound() const {
  auto isCar = [](const core::UnitSettings* model) {
    return RacingMeetingTransportExtensions::Supports(RacingMeetingTransport::Cars, model);
  };
  if (IsExistingVehicleUnfit()) return false;
  const bool isTrackComplete =
      _track.OpponentsCount() > 0 && !_track.laps.empty() && !_track.carDriverConfigs.empty();
  return isTrackComplete && &Route().Track == &_track && _track.OpponentsCount() == int(BotModels().size()) &&
         isCar(_request.PlayerModel) && std::ranges::all_of(BotModels(), isCar) && _request.CanStart();
}

engine::Pose RaceSession::GridPose(size_t slot) const {
  const RaceTrackPose& pose = _track.racerStarts[slot];
  return {pose.Position + engine::Vec3::Up() * SpawnOffset, pose.Rotation};
}

// The session can end during any wait, so IsOver is asked again after waiting. Returning false
// undoes nothing here: participants, track and ground stay with the session until it is disposed
// or dropped.
engine::Task<bool> RaceSession::PrepareParticipantsAsync() {
  if (IsOver() || !IsRequestSound()) co_return false;
  _ground = _services.Solids.HoldAlong(*Route().Points, _services.Config.GroundReach);
  co_await _ground.Ready();
  if (IsOver()) co_return false;

  const engine::Ref<Node> arrivedIn = _services.Player.GetMovingTransform();
  const std::vector<core::UnitSettings*> models = AllModels();
  const engine::Ref<Node> existing =
      _request.ExistingPlayerVehicle ? _request.ExistingPlayerVehicle->Transform() : nullptr;
  if (!co_await _startingGrid.PrepareAsync(models, existing, arrivedIn, _lifetime.Token())) co_return false;

  // The track spawner belongs to the session, so a strong pointer in its callback would keep the
  // session alive in a circle.
  auto onGate = [weak = weak_from_this()](const RaceGateView& gate, vehicles::IVehicle& vehicle) {
    if (auto self = weak.lock()) self->OnGateEntered(gate, vehicle);
  };
  if (IsOver() || !_trackSpawner.Spawn(_track, Route(), onGate)) co_return false;
  AddCheckpointSound();
  if (!co_await SpawnPlayerAsync()) co_return false;
  for (size_t slot = 1; slot < models.size(); ++slot) {
    if (!co_await SpawnOpponentAsync(slot)) co_return false;
  }
  // Asked a second time, because spawning took a while and the answer from IsRequestSound may be
  // out of date.
  if (!_request.CanStart()) co_return false;
  _player->SeatPlayer(_isReplacingPlayerVehicle, _lifetime);
  if (IsOver() || !IsPlayerSeated()) co_return false;

  for (Participant& participant : _participants) participant.Hold->Apply();
  _trackSpawner.UpdateVisuals(_player->Progress, false);
  // With one lane each way the field would pile up on oncoming cars. Only now, when the view jumps to the grid.
  _closedRoads = _services.Traffic.CloseRoads();
  _course = RaceCourse::Clear(*Route().Points, _services.Spawns, arrivedIn.Get());
  // A car he brought along stays where it was until everything else has succeeded, and is moved to
  // slot 0 only here. Its hold from SpawnPlayerAsync is dropped for the move and made anew at the
  // grid. A car spawned for the race was placed there from the start.
  if (existing) {
    _player->Hold.reset();
    _player->Vehicle->Respawn(GridPose(0).position, GridPose(0).rotation);
    _player->Refresh();  // as its opponents are; what it was like on his arrival comes back after the races
    HoldPlayer();
  }
  co_return true;
}

engine::Task<bool> RaceSession::SpawnPlayerAsync() {
  const engine::Pose pose = GridPose(0);
  CarUnit* car = _request.ExistingPlayerVehicle.Get();
  if (!car) {
    car = co_await _services.ManualSpawner.SpawnVehicle(_request.PlayerModel, pose.position, pose.rotation,
                                                        _lifetime.Token());
    // The car is no participant yet, so Dispose would not find it; it has to be given back here.
    if (IsOver()) {
      _services.ManualSpawner.ReleaseVehicle(car);
      co_return false;
    }
  }
  // _player, like the opponents' input callbacks, keeps an address inside _participants, so that
  // container must leave its elements in place as it grows.
  _player = &AddParticipant(*car, 0);
  HoldPlayer();
  _checkpointTracker.emplace(_player->Progress, _services.Config.Recovery().MissedDistance, &_player->Route);
  // Starts from the grid rather than from the car, since an existing car has not been moved there
  // yet.
  _checkpointTracker->Reset(pose.position);
  co_return true;
}

engine::Task<bool> RaceSession::SpawnOpponentAsync(size_t slot) {
  npc::SpawnManager& spawns = _services.Spawns;
  const engine::Pose pose = GridPose(slot);
  CarUnit* car =
      co_await spawns.Car.PoolAsync(BotModels()[slot - 1], pose.position, pose.rotation, _lifetime.Token());
  if (IsOver()) {
    spawns.Car.Release(car);
    co_return false;
  }
  Participant& opponent = AddParticipant(*car, slot);
  // The brain is looked up at each call, because AddDriver creates it later; until then there is
  // no input.
  opponent.Hold.emplace(
      *car, [&opponent] { return opponent.Brain ? opponent.Brain->GetVehicleInput() : nullptr; }, false);

  if (!co_await opponent.SpawnActorAsync(_lifetime.Token())) co_return false;
  if (!AddDriver(opponent)) co_return false;
  // _participants holds the slots filled so far: the opponent in slot 2 is introduced to a list of
  // the player, slot 1 and itself.
  opponent.Introduce(_participants);
  co_return true;
}

RaceSession::Participant& RaceSession::AddParticipant(CarUnit& car, size_t slot) {
  Participant& participant = _participants.emplace_back(car, _track, Route(), _services);
  participant.Route.Reset(GridPose(slot).position);
  if (_request.ExistingPlayerVehicle != &car && car.Vehicle()->HasActivator())
    car.Vehicle()->GetActivator()->ActivateVehicle();
  return participant;
}

bool RaceSession::AddDriver(Participant& opponent) {
  const auto& configs = _track.carDriverConfigs;
  // Drawn anew for each opponent, so two may share a config. The upper bound must be exclusive:
  // three configs allow the indices 0 to 2.
  const RacesCarDriverConfig& config = *configs[size_t(engine::TheRandom().Range(0, int(configs.size())))];
  opponent.Brain = std::make_shared<RaceCarDriverBrain>(config.CarDriverSettings, _services.Paths,
                                                        opponent.Progress, config.CarDriving);
  if (!opponent.Brain->EnterVehicle(opponent.Vehicle->EnterableVehicle())) return false;
  opponent.Brain->PrepareRace();
  opponent.Hold->Apply();
  return true;
}

void RaceSession::HoldPlayer() {
  _player->Hold.emplace(
      *_player->Vehicle, [&player = _services.Player] { return player.GetVehicleInput(); }, false);
}

// Works once; later calls return at the exchange. It also copes with a preparation that stopped
// halfway, so _player, the brains and the sound may each be absent.
void RaceSession::Dispose() {
  if (std::exchange(_disposed, true)) return;
  const bool keepPlayerCar = KeepsPlayerVehicle();
  if (_player) _player->MendUnderPlayer();
  _isRunning = _isPrepared = false;
  // Cancels the spawns still waiting on this token before the things they would join are taken
  // down.
  _lifetime.Cancel();
  _startingGrid.Dispose();
  for (Participant& participant : _participants) participant.Hold.reset();
  // Comes after the holds are gone, and hands the car back to the player's own input if the race
  // had a result and he still sits in it.
  if (_result && IsPlayerSeated()) PlayerVehicle()->Vehicle()->SetInput(_services.Player.GetVehicleInput());
  _trackSpawner.Dispose();
  _closedRoads.reset();
  _course.Dispose();
  if (_checkpointSound) _checkpointSound->GetNode().Destroy();
  for (Participant& participant : _participants) {
    // A brain stops before its car is released. Only the player's car can be kept.
    if (participant.Brain) participant.Brain->StopRace();
    participant.Release(&participant == _player && keepPlayerCar);
  }
  OnFinishedEvent.Clear();
  // The ground stays until the session is dropped: the next race of this visit may need the same.
}

}  // namespace minigames
