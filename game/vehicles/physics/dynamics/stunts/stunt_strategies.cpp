/*
 * Measures slides, jumps and turns in the air, step by step. Each Update reads the vehicle, adds
 * to running totals and starts the stunt once they count, or calls Finish when it is over.
 * Canceling or resetting clears the totals, so rewards must be read while the completion is being
 * announced.
 */
#include "game/vehicles/physics/dynamics/stunts/stunt_strategies.h"

#include <algorithm>

#include "game/core/text/strings.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Vec3;

StuntStrategy::StuntStrategy(const IStuntVehicle& vehicle) : _vehicle(vehicle) {
  // The listeners capture this, so a strategy must stay at its address once it is built.
  _state.OnCanceled.Add([this] { Clear(); });
  _state.OnReset.Add([this] { Clear(); });
}

void StuntStrategy::Finish() {
  _state.Complete();
  // A stunt that never started can't complete, so its leftovers are cleared here. One that stays
  // Complete keeps its totals for a combo that is still running.
  if (_state.State() != StuntState::Complete) Clear();
}

void DriftStrategy::Update(float deltaTime) {
  constexpr float kLeastSlide = 5;  // m/s
  float slide = std::fabs(_vehicle.LocalVelocity().x), rate = TimeMaster::StepRate();
  // Bridges short gaps between slides: with a delay of 10 and a rate of 2 the drift ends on the
  // fifth step after the last real slide. Leaving the ground ends it at once.
  _finishTime =
      slide > kLeastSlide ? StuntManager::driftConnectDelayStatic : std::max(_finishTime - rate, 0.0f);
  if (!_vehicle.IsGrounded()) _finishTime = 0;
  if (_finishTime <= 0) return Finish();
  _driftScore += StuntManager::driftScoreRateStatic * slide * rate;
  _driftDist += _vehicle.Speed() * deltaTime;
  if (_driftScore > 0) _state.Start();
}

StuntData DriftStrategy::GetData() const { return {core::Strings::GetDriftStuntTitle(), _driftScore, 1}; }

void JumpStrategy::RequireGroundedStart() {
  // Time in the air doesn't count until the vehicle has been seen on the ground, so being put down
  // from above makes no jump.
  _hasGroundedReference = false;
  _lastGroundedPosition = _vehicle.Position();
  Clear();
}

void JumpStrategy::Update(float deltaTime) {
  if (_vehicle.IsGrounded()) {
    _lastGroundedPosition = _vehicle.Position();
    if (_hasGroundedReference) Finish();
    _hasGroundedReference = true;
  } else if (_hasGroundedReference) {
    // The straight line from the last grounded point, measured anew each step, whereas the time
    // adds up.
    _distance = Vec3::Distance(_lastGroundedPosition, _vehicle.Position());
    _time += deltaTime;
    if (Score() > 0) _state.Start();
  }
}

StuntData JumpStrategy::GetData() const { return {core::Strings::GetJumpStuntTitle(), Score(), 1}; }

void FlipStrategy::Clear() {
  _stunts.clear();
  _doneStunts.clear();
}

void FlipStrategy::Update(float deltaTime) {
  if (_vehicle.IsGrounded()) return Finish();
  Vec3 axis = _vehicle.LocalAngularVelocity().Normalized();
  // A precision of 0.8 accepts an axis up to about 37 degrees off.
  auto isDoing = [&](const Stunt& stunt) { return Vec3::Dot(stunt.rotationAxis, axis) >= stunt.precision; };
  for (const Stunt& stunt : StuntManager::stuntsStatic) {
    auto isSame = [&](const Turning& turning) { return turning.stunt.name == stunt.name; };
    // Each stunt is listed once by name and stays listed when the axis drifts away; its progress
    // just pauses.
    if (isDoing(stunt) && std::ranges::none_of(_stunts, isSame)) _stunts.push_back({stunt});
  }
  for (size_t i = 0; i < _stunts.size(); ++i) {
    Turning& turning = _stunts[i];
    if (isDoing(turning.stunt))
      turning.progress += _vehicle.AngularVelocity().Length() * deltaTime * engine::kRadToDeg;
    // Kept as indices because _stunts may grow and move its elements. Their order is that of
    // completion, which the titles follow.
    if (turning.Turns() > 0 && std::ranges::count(_doneStunts, i) == 0) _doneStunts.push_back(i);
  }
  if (!_doneStunts.empty()) _state.Start();
}

StuntData FlipStrategy::GetData() const {
  StuntData data{.Count = std::max(int(_doneStunts.size()), 1)};
  for (const Turning& turning : _stunts) {
    // With Turns() at 0 this adds nothing; at 2, a progress of 720 degrees counts double.
    data.Score +=
        turning.stunt.multiplier * float(turning.Turns()) * turning.progress * turning.stunt.scoreRate;
  }
  for (size_t index : _doneStunts) {
    const Turning& turning = _stunts[index];
    data.Title += (index == _doneStunts.front() ? "" : kSeparator) + turning.stunt.GetTitle();
    if (turning.Turns() > 1) data.Title += " x " + std::to_string(turning.Turns());
  }
  return data;
}

float FlipStrategy::GetBoost() const {
  float boost = 0;
  for (const Turning& turning : _stunts) {
    // Unlike the score, this rewards unfinished turns too: 90 degrees at a boostAdd of 10 and a
    // multiplier of 1 give 9.
    boost += turning.progress * turning.stunt.boostAdd * turning.stunt.multiplier * 0.01f;
  }
  return boost;
}

}  // namespace vehicles
