#pragma once
// How fast an opponent dares to go. Speeds in km/h, distances in metres, angles in degrees.

#include <span>

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace vehicles {
class DriverSettings;
}  // namespace vehicles

namespace minigames {

struct RaceCarDrivingSettings {
  float ExitDistance = 10;        // behind a gate, where he aims before he turns to the next
  float CornerSpeed = 50;         // in a right angle
  float BrakingDeceleration = 6;  // m/s²
  float BrakingMargin = 6;        // before a corner, where he has slowed down already
  void Fields(engine::Archive& a);
};

class RacesCarDriverConfig : public engine::Asset {
 public:
  vehicles::DriverSettings* CarDriverSettings = nullptr;
  RaceCarDrivingSettings CarDriving;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

struct RaceCarSpeedPlanner {
  using Points = std::span<const engine::Vec3>;

  static float GetCornerSpeed(float maxSpeed, float angle, const RaceCarDrivingSettings& settings);
  // From which he can still brake for a corner so far ahead.
  static float GetAllowedSpeed(float maxSpeed, float angle, float distance,
                               const RaceCarDrivingSettings& settings);
  // What all corners from this point on allow.
  static float GetRouteSpeed(Points points, int index, engine::Vec3 position, engine::Vec3 forward,
                             float maxSpeed, const RaceCarDrivingSettings& settings);
  static float GetDistance(Points points, int index, int targetIndex, engine::Vec3 position);
};

}  // namespace minigames
