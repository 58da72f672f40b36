#pragma once
// What the walls around the eye hide. In a street that is most of the town, and what is hidden need not be drawn.
// For each direction it keeps how steeply one must look up to see over the walls. Only for the renderer.

#include <array>

#include "engine/math/vec.h"
#include "engine/render/scenery/static_batch.h"

namespace engine {

class Skyline {
 public:
  static constexpr float kReach = 200;  // m: farther walls hide little

  // Begin, add the blocks, finish; then ask.
  void Begin(Vec3 eye);
  void Add(const SolidBlock& block);
  void Finish();

  // Never true for something of which a part can be seen.
  bool Hides(const Bounds& bounds) const;

 private:
  static constexpr int kDirections = 512;
  // Walls hide only what lies behind them, so there is a line for each of these distances. Metres.
  static constexpr std::array<float, 10> kRings{8, 14, 22, 32, 45, 62, 85, 115, 150, kReach};

  // The directions from the eye to the left and the right end of something, counted on past a full turn.
  struct Span {
    float from, to;
  };
  static Span SpanOf(const std::array<Vec2, 4>& corners);

  Vec3 _eye;
  std::array<std::array<float, kDirections>, kRings.size()> _slopes{};  // metres up for each metre away
};

}  // namespace engine
