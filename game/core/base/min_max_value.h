#pragma once

namespace engine {
class Archive;
}

namespace core {

// A range to draw from or to stay in.
struct MinMaxValue {
  float min = 0, max = 0;

  constexpr MinMaxValue() = default;
  constexpr MinMaxValue(float low, float high) : min(low), max(high) {}
  float Min() const { return min; }
  float Max() const { return max; }
  void SetMin(float value) { min = value; }
  void SetMax(float value) { max = value; }
  int MinInt() const { return int(min); }  // towards zero
  int MaxInt() const { return int(max); }
  float Random() const;   // both ends can come
  int RandomInt() const;  // from MinInt to MaxInt, both can come
  float Clamp(float value) const;
  int Clamp(int value) const;
  void Fields(engine::Archive& a);
};

}  // namespace core
