#pragma once
// The curve of an air track. Two measures run along it: progress, from 0 to 1 with an equal share for each stretch
// between two nodes, and distance in metres.

#include <span>
#include <vector>

#include "game/minigames/races/race_track_data.h"

namespace minigames {

struct RaceAirSplineNode {
  engine::Vec3 Position;
  engine::Vec3 InTangent, OutTangent;  // from there to the control points before and after it
};

class RaceAirSpline {
 public:
  static constexpr float FlatnessTolerance = 0.025f, MaxSampleLength = 5;  // metres
  static constexpr int MaxDepth = 12;

  struct Sample {
    float Progress = 0, Distance = 0;
    engine::Vec3 Position;
    engine::Quat Rotation;  // its up is carried along the curve without a twist
  };

  explicit RaceAirSpline(std::vector<RaceAirSplineNode> nodes = {});
  static RaceAirSpline Through(std::span<const engine::Vec3> points);  // without a kink

  std::span<const RaceAirSplineNode> Nodes() const { return _nodes; }
  std::span<const Sample> Samples() const { return _samples; }  // none with fewer than two nodes
  float Length() const { return _samples.empty() ? 0 : _samples.back().Distance; }

  engine::Vec3 GetPosition(float progress) const;
  engine::Vec3 GetDirection(float progress) const;
  RaceTrackPose GetPose(float progress) const;
  float GetDistance(float progress) const { return Convert(progress, &Sample::Progress, &Sample::Distance); }
  float GetProgress(float distance) const { return Convert(distance, &Sample::Distance, &Sample::Progress); }
  // The progress of the nearest point within a window.
  float Project(engine::Vec3 position, float minimum = 0, float maximum = 1) const;
  std::vector<engine::Vec3> GetPath(float from, float to) const;

 private:
  using Key = float Sample::*;
  struct Segment {
    engine::Vec3 p0, p1, p2, p3;
    float t = 0;
  };

  Segment GetSegment(float progress) const;
  void SampleSpan(float from, float to, int depth);
  void OrientSamples();
  size_t FindSample(float value, Key key, bool upperBound = false) const;  // that ends the stretch there
  float ShareOf(size_t stretch, float value, Key key) const;
  float Convert(float value, Key from, Key to) const;

  std::vector<RaceAirSplineNode> _nodes;
  std::vector<Sample> _samples;
};

}  // namespace minigames
