#pragma once

#include "engine/content/asset.h"
#include "game/vehicles/physics/dynamics/assists/body_assist.h"

namespace vehicles {

class JumpAssistData : public engine::Asset {
 public:
  float force = 100;    // m/s in one step, at most
  float distance = 5;   // m that it looks ahead at full speed
  float maxSpeed = 80;  // m/s
  float minDotAssist = 0.3f;
  float minDotDifference = 0.95f;  // ground that is nearer to level than this is no ramp

  float MaxForce() const { return force; }
  float ObstacleDistance() const { return distance; }
  float MaxSpeed() const { return maxSpeed; }
  float MinDotAssist() const { return minDotAssist; }
  float MinDotDifference() const { return minDotDifference; }
  void Fields(engine::Archive& a) override;
};

// Lifts the nose onto a ramp that it would otherwise ram. On only while the player drives.
class JumpAssist : public BodyAssist {
 public:
  static constexpr float MinForwardVelocity = 0.5f;  // cosine between heading and course

  explicit JumpAssist(const JumpAssistData& data) : _data(data) {}
  void OnFixedUpdate() override;

 private:
  const JumpAssistData& _data;
};

}  // namespace vehicles
