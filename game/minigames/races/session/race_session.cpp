/*
 * Runs a car race from the start signal until the last opponents are in. UpdateFrame first moves
 * the player's clock and trackers, then takes each unfinished racer through his recovery check and
 * his driver's update. Gates report to OnGateEntered, which advances the racer's progress, hands
 * out finishing places and closes the race for the player. TryRecover, reached from the frame
 * update or at the player's request, looks for a free place on the present section and moves the
 * car there.
 */
#include "game/minigames/races/session/race_session.h"

#include "engine/feedback/feedback.h"
#include "game/minigames/races/ai/race_car_driver_brain.h"
#include "game/minigames/races/session/races_session_config.h"

namespace minigames {

using engine::Pose;
using engine::Vec3;

// The route begins at the start: measured on it alone, the whole grid would tie, and the player lead from its end.
float RaceCarParticipant::Distance() const {
  if (Route.Distance() > 0) return Route.Distance();
  // The section's first metre gives the direction. A car 12 m behind the start gets -12, so the
  // grid is ranked by how far back each one stands; a value above 0 is cut to 0.
  const Vec3 start = Route.Section().GetPosition(0), way = Route.Section().GetPosition(1) - start;
  return std::min(Vec3::Dot(Vehicle->Position() - start, way.Normalized()), 0.0f);
}

bool RaceSession::BeginRace() {
  if (!_isPrepared || _isRunning || _result || !IsPlayerSeated() || PlayerVehicle()->IsDead()) return false;
  for (Participant& participant : _participants) participant.Hold.reset();
  _routeTracker->Reset();
  _isRunning = true;
  for (Participant& participant : _participants) {
    if (participant.Brain) participant.Brain->StartRace();
  }
  _startingGrid.Dispose();
  return true;
}

void RaceSession::UpdateFrame(float deltaTime) {
  if (_disposed || (!_isRunning && !_result)) return;
  if (_isRunning) UpdatePlayer(deltaTime);
  // Asked after the player's update, which may just have used up his time off the route. Once he
  // has a result this is false, and the opponents drive on to their own places.
  if (HasRouteExpired()) return;
  for (Participant& participant : _participants) {
    if (!_disposed && !participant.Progress.IsFinished()) UpdateParticipant(participant, deltaTime);
  }
}

void RaceSession::UpdatePlayer(float deltaTime) {
  const Vec3 position = _player->Vehicle->Position();
  _elapsedTime += deltaTime;
  _player->Route.UpdatePosition(position);
  _checkpointTracker->UpdatePosition(position);
  // Comes after the checkpoint tracker's update, because HasMissedCheckpoint reads that tracker.
  _trackSpawner.UpdateVisuals(_player->Progress, HasMissedCheckpoint());
  _routeTracker->UpdatePosition(position, deltaTime);
}

void RaceSession::UpdateParticipant(Participant& participant, float deltaTime) {
  RaceCarDriverBrain* brain = participant.Brain.get();
  if (!participant.IsSpawned()) {
    if (brain) brain->StopRace();
    return;
  }
  if (brain) participant.Route.UpdatePosition(participant.Vehicle->Position());
  const bool destroyed = participant.IsDestroyed();
  if (participant.Protection->IsProtected() && !destroyed) {
    // Wipes stuck time and any open request, so the slow moments after a recovery do not set off
    // the next one.
    participant.Recovery.Reset();
  } else {
    const bool due = participant.Recovery.Update(deltaTime, participant.Vehicle->Vehicle()->GetSpeed(),
                                                 destroyed, brain != nullptr);
    if (due && TryRecover(participant)) return;
  }
  if (brain) destroyed ? brain->StopRace() : brain->UpdateFrame(deltaTime);
}

void RaceSession::OnGateEntered(const RaceGateView& gate, vehicles::IVehicle& vehicle) {
  if (_disposed || HasRouteExpired() || (!_isRunning && !_result)) return;
  auto racer = std::ranges::find_if(
      _participants, [&](const Participant& p) { return p.IsSpawned() && p.Vehicle->Vehicle() == &vehicle; });
  if (racer == _participants.end() || racer->IsDestroyed()) return;
  const bool passed = racer->Brain
                          ? racer->Brain->TryPassGate(gate.LapIndex, gate.CheckpointIndex, gate.IsFinish)
                          : racer->Progress.TryPass(gate.LapIndex, gate.CheckpointIndex, gate.IsFinish);
  if (!passed) return;
  // Comes after the progress has moved on, so that the route is measured towards the new gate.
  racer->Route.Reset(racer->Vehicle->Position());
  if (racer->Progress.IsFinished()) racer->FinishedPosition = ++_finishedCount;
  if (&*racer == _player) OnPlayerPassedGate();
}

void RaceSession::OnPlayerPassedGate() {
  _trackSpawner.UpdateVisuals(_player->Progress, false);
  _checkpointTracker->Reset(_player->Vehicle->Position());
  _checkpointSound->PlayFeedbacks();
  if (!_player->Progress.IsFinished()) return;
  // Result and finishing place must stand before OnFinishedEvent, whose listeners may read them.
  // It also ends _isRunning, which stops the player's clock.
  RecordResult();
  _player->Vehicle->Vehicle()->SetInput(&_finishedPlayerDriver);
  OnFinishedEvent();
}

// --- recovery ---

bool RaceSession::TryRecover(Participant& participant) {
  const std::optional<float> distance = FindRecoveryDistance(participant);
  if (!distance) {
    participant.Recovery.Retry();
    return false;
  }
  const Pose pose = GetRecoveryPose(participant, *distance);
  // The driver is stopped while the car is moved and starts again only when the route knows the
  // new place.
  if (participant.Brain) participant.Brain->StopRace();
  participant.BeginRecovery(_participants);
  participant.Vehicle->Respawn(pose.position, pose.rotation);
  participant.Route.Reset(pose.position, *distance);
  if (participant.Brain) participant.Brain->StartRace();
  if (&participant == _player) {
    _checkpointTracker->Reset(pose.position);
    _routeTracker->Reset();
  }
  return true;
}

// The nearest free place before his next gate.
std::optional<float> RaceSession::FindRecoveryDistance(const Participant& participant) {
  const RaceRecoverySettings& settings = _services.Config.Recovery();
  RefreshGeometry();
  const RaceRoute::Section& section = participant.Route.Section();
  const Vec3 position = participant.Vehicle->Position();
  // Keeps clear of both gates: with 15 m, a section of 100 m leaves 15 to 85. One of 20 m leaves
  // just its middle, 10, as low and high meet there.
  const float low = std::min(settings.RecoveryDistance, section.Length() / 2), high = section.Length() - low;
  const float closest = section.Project(position, low, high, participant.Route.Distance());

  std::vector<float> candidates{closest};
  // From closest = 40 with a step of 7.5 and limits of 15 and 85, this adds 32.5, 25 and 17.5,
  // then 47.5 up to 77.5. The limits themselves follow below. Without a step, only closest and the
  // limits are tried.
  if (const float step = settings.RecoverySearchStep; step > 0) {
    for (float along = closest - step; along > low; along -= step) candidates.push_back(along);
    for (float along = closest + step; along < high; along += step) candidates.push_back(along);
  }
  if (low < closest) candidates.push_back(low);
  if (high > closest) candidates.push_back(high);
  // Nearest in a straight line from the car, not along the road; equal ones are ordered by their
  // way from closest.
  std::ranges::stable_sort(candidates, {}, [&](float along) {
    return std::pair((section.GetPosition(along) - position).SqrLength(), std::fabs(along - closest));
  });
  for (float along : candidates) {
    if (participant.HasRoomAt(GetRecoveryPose(participant, along), engine::kAllLayers, _participants))
      return along;
  }
  return std::nullopt;
}

Pose RaceSession::GetRecoveryPose(const Participant& participant, float distance) const {
  const RaceRoute::Section& section = participant.Route.Section();
  const float reach = _services.Config.Recovery().DirectionSampleDistance;
  // The road's direction is taken across the place, at 40 m from 38 to 42 by default, and
  // flattened so that the car is put down level. If the two points nearly coincide seen from
  // above, the next gate's direction serves instead.
  Vec3 heading = (section.GetPosition(distance + reach) - section.GetPosition(distance - reach)).Flat();
  if (heading.SqrLength() < 0.001f) heading = participant.Progress.Target().Rotation.Forward().Flat();
  return {section.GetPosition(distance) + Vec3::Up() * SpawnOffset, engine::Quat::LookRotation(heading)};
}

}  // namespace minigames
