#pragma once
// One shared source of random numbers, so that a run with the same seed is the same run.

#include <cstdint>

#include "engine/math/vec.h"

namespace engine {

class Rng {
 public:
  explicit Rng(uint64_t seed = 1) { Seed(seed); }
  void Seed(uint64_t seed) {
    _state = 0;
    Next();
    _state += seed;
    Next();
  }
  uint32_t Next() {  // PCG32
    uint64_t old = _state;
    _state = old * 6364136223846793005ull + 1442695040888963407ull;
    uint32_t shifted = uint32_t(((old >> 18u) ^ old) >> 27u), turn = uint32_t(old >> 59u);
    return (shifted >> turn) | (shifted << ((32 - turn) & 31));
  }
  // A whole number from `low` to below `high`; `low` when there is none.
  int Range(int low, int high) {
    if (high <= low) return low;
    return int(low + int64_t(uint64_t(Next()) * uint64_t(int64_t(high) - low) >> 32));
  }
  // A number from `low` to `high`, both included.
  float Range(float low, float high) { return low + (high - low) * Value(); }
  // From 0 to 1, both included.
  float Value() { return float(Next() >> 8) / float((1u << 24) - 1); }
  bool Chance(float probability) { return Value() < probability || probability >= 1; }
  Vec2 InsideCircle() {
    float angle = Range(0.0f, 2 * kPi), radius = std::sqrt(Value());
    return {std::cos(angle) * radius, std::sin(angle) * radius};
  }
  Vec3 OnSphere() {
    float z = Range(-1.0f, 1.0f), angle = Range(0.0f, 2 * kPi), flat = std::sqrt(std::max(0.0f, 1 - z * z));
    return {std::cos(angle) * flat, z, std::sin(angle) * flat};
  }
  Vec3 InsideSphere() { return OnSphere() * std::cbrt(Value()); }

 private:
  uint64_t _state = 0;
};

}  // namespace engine
