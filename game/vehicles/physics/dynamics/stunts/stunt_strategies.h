#pragma once
// How drifts, jumps and flips are recognised and scored.

#include "game/vehicles/physics/dynamics/stunts/stunt_combo.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_manager.h"

namespace vehicles {

// One that is complete keeps what it has measured until its combo is over, and goes on from there if it starts again.
class StuntStrategy : public IStuntStrategy {
 public:
  explicit StuntStrategy(const IStuntVehicle& vehicle);
  StateController& GetStateController() override { return _state; }

 protected:
  virtual void Clear() = 0;
  void Finish();

  const IStuntVehicle& _vehicle;
  StateController _state;
};

class DriftStrategy : public StuntStrategy {
 public:
  using StuntStrategy::StuntStrategy;
  void Update(float deltaTime) override;
  StuntData GetData() const override;

 private:
  void Clear() override { _driftDist = _driftScore = _finishTime = 0; }
  float _driftDist = 0, _driftScore = 0, _finishTime = 0;
};

class JumpStrategy : public StuntStrategy {
 public:
  using StuntStrategy::StuntStrategy;
  float JumpDistance() const { return _distance; }  // m
  float JumpTime() const { return _time; }          // s
  void RequireGroundedStart();                      // the fall after being set down is no jump
  void Update(float deltaTime) override;
  StuntData GetData() const override;

 private:
  void Clear() override { _distance = _time = 0; }
  float Score() const { return (_distance + _time) * StuntManager::jumpScoreRateStatic; }
  engine::Vec3 _lastGroundedPosition;
  float _distance = 0, _time = 0;
  bool _hasGroundedReference = false;
};

class FlipStrategy : public StuntStrategy {
 public:
  using StuntStrategy::StuntStrategy;
  float GetBoost() const;
  void Update(float deltaTime) override;
  StuntData GetData() const override;

 private:
  struct Turning {
    Stunt stunt;
    float progress = 0;  // degrees
    int Turns() const { return int(progress / stunt.angleThreshold); }
  };
  void Clear() override;
  std::vector<Turning> _stunts;
  std::vector<size_t> _doneStunts;  // of those, in the order in which they came round
};

}  // namespace vehicles
