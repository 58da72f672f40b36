#pragma once
// The line that a race follows, from the start through every gate. Distances in metres.

#include <memory>
#include <vector>

#include "engine/math/vec.h"

namespace minigames {

class RaceTrackData;

class RaceRoute {
 public:
  using Path = std::vector<engine::Vec3>;

  // From one gate to the next.
  class Section {
   public:
    static constexpr float ProjectionTolerance = 1e-6f;  // m²

    explicit Section(Path points);  // at least two

    float Length() const { return _distances.back(); }
    engine::Vec3 ApproachDirection() const { return _approachDirection; }  // of its last stretch
    size_t GetPointIndex(float distance) const;  // of the point that ends the stretch there
    engine::Vec3 GetPosition(float distance) const;
    // How far along it the position lies, between two distances. Of equally near places the one next to `previous`.
    float Project(engine::Vec3 position, float minimum, float maximum, float previous) const;
    void AppendTo(Path& points, float start, float end) const;
    bool IsInsideCorridor(engine::Vec3 position, float halfWidth, bool useAltitude) const;

   private:
    Path _points;
    std::vector<float> _distances;  // from the first point to each
    engine::Vec3 _approachDirection;
  };

  RaceRoute(const RaceTrackData& track, std::vector<Path> legs);

  const RaceTrackData& Track;
  std::vector<Section> Sections;       // each leads to the gate of its number
  std::shared_ptr<const Path> Points;  // all in one, for the maps

  bool IsInsideCorridor(engine::Vec3 position, float halfWidth, bool useAltitude) const;
};

using RaceRouteRef = std::shared_ptr<const RaceRoute>;

}  // namespace minigames
