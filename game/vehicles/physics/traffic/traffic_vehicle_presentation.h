#pragma once
// While a car glides in traffic nothing turns its wheels or sounds its engine; this does both from its motion. Far
// from the player it only adds up what the wheels owe, and lets the engine fall silent.

#include <span>
#include <vector>

#include "game/vehicles/physics/traffic/traffic_motor_parts.h"

namespace engine {
class AudioSource;
}

namespace vehicles {

class Motor;
class Wheel;

class TrafficVehiclePresentation final : public ITrafficVehiclePresentation {
 public:
  // Measures the car as its wheels stand now. All of them have a rim and a suspension.
  TrafficVehiclePresentation(engine::Node& root, std::span<Wheel* const> wheels, Motor& motor,
                             float defaultMaximumSteer);
  const TrafficVehicleSize& Size() const { return _size; }

  void Activate() override;
  void Step(const engine::Quat& roadRotation, const engine::Quat& bodyRotation, float curvature,
            float distance, float deltaTime, float viewerDistanceSquared) override;
  void Deactivate() override;

 private:
  struct WheelPose {
    Wheel* wheel;
    engine::Vec3 Center;    // of its rim, from the root
    engine::Quat Rotation;  // of its pivot while it points straight on, from the root
    float Steering = 0;     // degrees
  };
  // Since the wheels were last moved.
  struct DeferredWheels {
    float Distance = 0, Turn = 0, Elapsed = 0;  // m, radians, s
    float Curvature = 0;
    engine::Quat LocalRoad;  // the road as the swaying body sees it
  };

  bool CanSteer(const WheelPose& pose) const;
  void ApplyWheels(bool updatePose);
  void Steer(WheelPose& pose);
  void UpdateAudio(float distance, float deltaTime, float viewerDistanceSquared);

  engine::Node& _root;
  Motor& _motor;
  engine::AudioSource* const _engine;  // may be missing
  std::vector<WheelPose> _wheels;
  TrafficVehicleSize _size;
  DeferredWheels _pending;
  float _volumeGain = 1;
  bool _paused = false;
};

}  // namespace vehicles
