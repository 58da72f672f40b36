#pragma once
// How a kit car is tuned. Its speeds are in the kit's own unit, 2.7 times m/s.

#include <string>
#include <vector>

#include "engine/math/vec.h"

namespace engine {
class Archive;
class AudioClip;
}  // namespace engine

namespace vehicles {

struct WheelSetting {
  float Radius = 0.4f;    // m
  float Weight = 1000;    // kg
  float Distance = 0.2f;  // m that its spring travels
};

struct CarWheels {
  bool frontWheelDrive = true, backWheelDrive = true;
  WheelSetting setting;  // the radius comes from the shape
  void Fields(engine::Archive& a);
};

// What a tyre sounds like and throws up on one kind of ground.
struct HitGround {
  std::string tag = "street";  // of the ground's node, or the name of its surface
  bool grounded = false;       // also without skidding
  engine::AudioClip *brakeSound = nullptr, *groundSound = nullptr;
  engine::Color brakeColor;
  void Fields(engine::Archive& a);
};

struct CarSetting {
  std::vector<HitGround> hitGround;
  float springs = 25000, dampers = 1500;  // N/m, N s/m
  float stiffness = 2;                    // of the tyres
  float carPower = 120,
        shiftPower = 150;    // a tenth of the torque before the gears; the second while it boosts
  float brakePower = 8000;   // N m
  float maxSteerAngle = 25;  // degrees; also the speed from which it steers less
  engine::Vec3 shiftCentre{0, -0.8f, 0};  // of its mass
  float shiftDownRPM = 1500, shiftUpRPM = 2500, idleRPM = 500;
  bool automaticGear = true;
  std::vector<float> gears = {-10, 9, 6, 4.5f, 3, 2.5f};  // reverse first
  float LimitBackwardSpeed = 60, LimitForwardSpeed = 220;
  void Fields(engine::Archive& a);
};

}  // namespace vehicles
