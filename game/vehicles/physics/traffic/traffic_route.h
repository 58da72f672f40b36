#pragma once
// A path of corner points made into a smooth curve that a car can steer, sampled every half metre or so. A car in
// traffic is only a distance along it. It never changes; distances beyond it are clamped, or wrap on a loop.

#include <memory>
#include <span>
#include <vector>

#include "engine/math/vec.h"

namespace vehicles {

struct TrafficVehicleSettings;

struct TrafficRouteSample {
  engine::Vec3 Position;
  engine::Vec3 Forward;  // from rear axle to front axle
  float Distance = 0;    // m from the start
  float Curvature = 0;   // 1/m, positive to the right
};

class TrafficRoute {
 public:
  static constexpr int MaximumSamples = 32768;
  static constexpr float MaximumPreparedDeviation = 0.5f;  // m; more only where a curve would be too tight

  // Null for a path that cannot be driven: too short, too long, or turning by more than 135 degrees. The curvature
  // may be infinite and the wheelbase 0.
  static std::shared_ptr<const TrafficRoute> TryCreate(std::span<const engine::Vec3> points, bool looped,
                                                       const TrafficVehicleSettings& settings,
                                                       float maximumCurvature, float wheelbase);

  bool Looped() const { return _looped; }
  int Count() const { return int(_samples.size()); }
  float Length() const { return _samples.back().Distance; }
  const TrafficRouteSample& operator[](int index) const { return _samples[size_t(index)]; }

  TrafficRouteSample Evaluate(float distance) const;
  engine::Vec3 PositionAt(float distance) const;
  float NormalizeDistance(float distance) const;
  int FindIndex(float distance) const;  // the sample before it; there is always one after
  struct Between {
    int index;
    float fraction;  // of the way to the next sample
  };
  Between Locate(float distance) const;

  // The distance of the place nearest to `position`, seen from above: within a window, or within the first 15 m.
  bool TryProjectWindow(engine::Vec3 position, float minimum, float maximum, float maximumDistance,
                        float& distance) const;
  bool TryProjectEntry(engine::Vec3 position, float maximumDistance, float& distance) const;

  int FindNextPointIndex(float distance) const;  // of the path's points
  static constexpr int kPointsBefore = 2;
  // From so many points before the next one on, so that a route made of them has the same shape here.
  std::vector<engine::Vec3> GetRemainingPoints(float distance) const;

 private:
  class Builder;
  void PrepareHeadings(float wheelbase);

  std::vector<TrafficRouteSample> _samples;
  std::vector<engine::Vec3> _points;
  std::vector<float> _pointDistances;  // where each is passed
  bool _looped = false;
};

}  // namespace vehicles
