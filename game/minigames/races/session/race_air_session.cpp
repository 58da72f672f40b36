/*
 * Runs an air race from the countdown to the last finisher. While the countdown lasts the launches
 * move everybody; BeginRace releases them and hands the player his controls. From then on
 * UpdateFrame takes each spawned participant through recovery, flight and finish, in that order.
 * The player's brain keeps his progress while he flies, and flies for him before the start and
 * after the finish. UpdateFrame goes on after the player's result, so that the others can finish.
 */
#include "game/minigames/races/session/race_air_session.h"

#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using engine::Pose;
using engine::Vec3;
using Self = RaceAirSession;

float RaceAirParticipant::Distance() const {
  return IsSpawned() ? Progress().DistanceOf(Vehicle->Position()) : 0;
}

float Self::PlayerTargetDistance() const {
  return _player ? std::max(_player->Progress().TargetGate().Distance - _player->Distance(), 0.0f) : 0;
}

// --- who holds the player's controls ---

float Self::PlayerAirInput() const {
  if (!_player) return 0;
  return (_isRunning ? _services.Player.GetVehicleInput() : _player->Brain->GetVehicleInput())
      ->GetAccelerationAir();
}

void Self::SendAirSlider(bool forced) {
  const float value = _player->Brain->GetVehicleInput()->GetAccelerationAir();
  // The last value starts empty, so the first call sends in any case. Later ones send only a
  // change, unless forced.
  if (std::exchange(_lastPlayerAirInput, value) == value && !forced) return;
  if (_request.SetPlayerAirSlider) _request.SetPlayerAirSlider(value);
}

void Self::GiveControlsToBrain() {
  PlayerVehicle()->Vehicle()->SetInput(_player->Brain->GetVehicleInput());
  SendAirSlider(true);
}

// With the lever where it keeps him flying.
void Self::GiveControlsToPlayer() {
  // The player's input takes over the brain's value before it is connected; otherwise the aircraft
  // would jump to wherever his lever was last left.
  vehicles::VehicleInputSystem::SetVerticalAir(_player->Brain->GetVehicleInput()->GetAccelerationAir());
  SendAirSlider(true);
  PlayerVehicle()->Vehicle()->SetInput(_services.Player.GetVehicleInput());
  _routeTracker->Reset();
}

// --- the race ---

void Self::UpdateCountdown(float remainingSeconds) {
  if (!_isPrepared || _isRunning || _result) return;
  for (Participant& participant : _participants) participant.Launch->UpdateCountdown(remainingSeconds);
}

void Self::ResumeFlight(Participant& participant) {
  // Starts the next flown stretch here. With the old position, a move to a recovery place could
  // count as a flight through the ring between the two.
  participant.PreviousPosition = participant.Vehicle->Position();
  participant.Progress().ResetMissedCheckpoint();
  participant.Brain->ResetAfterRecovery();
  participant.Brain->PrepareFlight(LaunchSpeed());
}

bool Self::BeginRace() {
  // Tested before the first launch is released, so a refusal leaves all of them on rails.
  if (!_isPrepared || _isRunning || _result || !_player->IsAlive() || !_player->IsPlayerSeated())
    return false;
  for (Participant& participant : _participants) {
    participant.Launch->Release();
    ResumeFlight(participant);
    // The player's brain is not started: he flies himself, and it only keeps his progress and
    // input.
    if (&participant != _player) participant.Brain->StartRace();
  }
  GiveControlsToPlayer();
  _isRunning = true;
  _startingGrid->Dispose();
  return true;
}

void Self::UpdateFrame(float deltaTime) {
  if (_disposed || deltaTime <= 0 || (!_isRunning && !_result)) return;
  if (_isRunning) _elapsedTime += deltaTime;
  for (Participant& participant : _participants) {
    // The player's finish raises an event whose listener may dispose the session in the middle of
    // this loop, so the flag is read again for each participant.
    if (!_disposed && participant.IsSpawned()) UpdateParticipant(participant, deltaTime);
  }
  if (!_isRunning || !_player->IsSpawned()) return;
  _routeTracker->UpdatePosition(_player->Vehicle->Position(), deltaTime);
  _trackSpawner.UpdateVisuals(_player->Progress(), HasMissedCheckpoint());
}

void Self::UpdateParticipant(Participant& participant, float deltaTime) {
  const bool isPlayer = &participant == _player;
  // A finisher keeps flying under his brain, but is no longer recovered or placed.
  if (participant.FinishedPosition > 0) {
    participant.Brain->UpdateFrame(deltaTime);
    if (isPlayer) SendAirSlider(false);
    return;
  }
  if (!UpdateRecovery(participant, deltaTime)) return;

  RaceAirProgress& progress = participant.Progress();
  const Vec3 position = participant.Vehicle->Position();
  // Taken over in each racing frame, so that TryPass sees the whole stretch since the last one and
  // a fast aircraft cannot skip a ring between two frames.
  const Vec3 previous = std::exchange(participant.PreviousPosition, position);
  if (!isPlayer) {
    participant.Brain->UpdateFrame(deltaTime);
  } else if (progress.TryPass(previous, position)) {
    _trackSpawner.UpdateVisuals(progress, false);
    _checkpointSound->PlayFeedbacks();
  }
  if (!progress.IsFinished()) return;
  // Finishers of the same frame are placed in list order, and the player is first in the list.
  // With one already home, he gets 2 and a bot in that frame gets 3.
  participant.FinishedPosition = ++_finishedCount;
  if (isPlayer) FinishPlayer();
}

void Self::FinishPlayer() {
  // The result is recorded before the event, so listeners can read it. The event comes last
  // because a listener may dispose the session.
  RecordResult();
  _player->Brain->ResetAfterRecovery();  // he takes over at the speed that it has now
  _player->Brain->StopRace();
  GiveControlsToBrain();
  OnFinishedEvent();
}

// --- recovery ---

bool Self::UpdateRecovery(Participant& participant, float deltaTime) {
  const bool isAlive = participant.IsAlive();
  // Protection holds off a new recovery only while he is alive; a wreck goes on to the timer
  // below.
  if (isAlive && participant.Protection->IsProtected()) {
    participant.Recovery.Reset();
    return true;
  }
  // The speed goes in as the aircraft reports it, though that is not km/h.
  const bool isDue = participant.Recovery.Update(deltaTime, participant.Vehicle->Vehicle()->GetSpeed(),
                                                 !isAlive, &participant != _player);
  // Somebody alive for whom no free place was found races on. A recovered one sits out the rest of
  // this frame, and a wreck waits.
  return !(isDue && TryRecover(participant)) && isAlive;
}

bool Self::TryRecover(Participant& participant) {
  const std::optional<Pose> pose = FindRecoveryPose(participant);
  if (!pose) {
    participant.Recovery.Retry();
    return false;
  }
  engine::Node& node = *participant.Vehicle->Transform();
  node.SetActive(true);
  participant.BeginRecovery(_participants);
  node.SetPose(pose->position, pose->rotation);
  engine::RigidBody& body = *participant.Vehicle->Vehicle()->GetRigidBody();
  body.SetVelocity(pose->rotation.Forward() * LaunchSpeed());
  body.SetAngularVelocity({});
  ResumeFlight(participant);
  if (&participant == _player) GiveControlsToPlayer();
  return true;
}

// The nearest free place on the curve, between his last ring and his next.
std::optional<Pose> Self::FindRecoveryPose(const Participant& participant) {
  const RaceRecoverySettings& settings = _services.Config.Recovery();
  const float from = participant.Progress().Previous().Distance,
              to = participant.Progress().TargetGate().Distance;
  // Rings at 1000 and 1600 m with a RecoveryDistance of 100 allow 1100 to 1500. Rings only 120 m
  // apart cut the margin to 60, which leaves the middle alone.
  const float margin = std::min(settings.RecoveryDistance, (to - from) / 2), low = from + margin,
              high = to - margin;
  // Whoever flew past his next ring without passing it is put back before it, so he can try again.
  const float closest = engine::Clamp(participant.Distance(), low, high);
  std::vector<float> candidates{closest, high};
  for (float along = low; along < high && settings.RecoverySearchStep > 0;
       along += settings.RecoverySearchStep)
    candidates.push_back(along);
  // At 1240 m with a step of 100 the order is 1240, 1200, 1300, 1100, 1400, 1500. With a step of
  // zero only the closest place and the far end are tried.
  std::ranges::stable_sort(candidates, {}, [&](float along) { return std::fabs(along - closest); });

  RefreshGeometry();
  for (float along : candidates) {
    const auto [position, rotation] = _track.Spline().GetPose(_track.Spline().GetProgress(along));
    if (participant.HasRoomAt({position, rotation}, engine::kAllLayers, _participants))
      return Pose{position, rotation};
  }
  return std::nullopt;
}

}  // namespace minigames
