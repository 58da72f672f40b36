#pragma once
// The map of the town's lamps: one look-up gives the ground any number of lamps and the soft shade at the
// foot of houses. It is made of square tiles, one for each piece of the city, that come and go with it.

#include <cstdint>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

struct TownLamp {
  Vec3 position;
  Color light;       // linear; may be above 1
  float radius = 5;  // m: bright to here, gone at three times as far
};

struct TownShade {  // the footprint of a house, a tree, a wall
  Rect area;        // x and z
  float strength = 1;
};

struct LightTile {
  static constexpr float kTexel = 0.4f;  // m
  int x = 0, z = 0;                      // of its corner, in texels
  int size = 0;                          // texels along each side
  std::vector<uint8_t> pixels;           // lamp light (square root of half of it) and openness
};

// On any thread. Corner and size in metres; include what stands up to 20 m outside of it.
LightTile BakeLightTile(Vec2 corner, float size, const std::vector<TownLamp>& lamps,
                        const std::vector<TownShade>& shades);

// Holds a tile in the town's map while it is active.
class TownLight : public Component {
 public:
  explicit TownLight(LightTile tile) : tile(std::move(tile)) {}
  const LightTile tile;
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
