#pragma once
// What the interface hands to the renderer: textured triangles in the order in which they lie over each other.
// The renderer draws them as they come: alpha blended, no depth test on the screen.

#include <cstdint>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

struct OverlayVertex {
  Vec2 position;  // pixels from the lower left corner of the screen; on a layer of the world, its own units
  Vec2 uv;        // 0 to 1, v = 0 is the texture's first row
  uint8_t color[4] = {255, 255, 255, 255};  // sRGB, straight alpha; multiplies the texture
};

// A texture of the renderer; 0 is plain white.
using OverlayTexture = int;

// Triangles that share a texture and a clipping rectangle.
struct OverlayRun {
  OverlayTexture texture = 0;
  uint32_t firstIndex = 0, indexCount = 0;
  bool clips = false;
  Rect clip;  // pixels from the lower left corner
};

struct OverlayLayer {
  std::vector<OverlayVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<OverlayRun> runs;
  uint32_t version = 0;  // one more with every change of the above: until then buffers can be kept
  // On the screen, or a sheet in the world that solid things hide.
  bool inWorld = false;
  Vec3 origin, right{1, 0, 0}, up{0, 1, 0};  // place of (0, 0) and the length of one unit along each side
  int layer = 0;                             // of its node, for the cameras' masks
};

// The renderer's side. Without a picture every call is allowed and does nothing.
class Overlay {
 public:
  virtual ~Overlay() = default;
  // Four bytes a pixel (red, green, blue, straight alpha), the first row first; smooth when scaled.
  virtual OverlayTexture CreateTexture(int width, int height, const uint8_t* pixels) = 0;
  virtual void UpdateTexture(OverlayTexture texture, int x, int y, int width, int height, const uint8_t* pixels) = 0;
  virtual void DestroyTexture(OverlayTexture texture) = 0;
  // What to draw from now on, the lowest first. The layers stay where they are until the next call.
  virtual void SetLayers(const std::vector<const OverlayLayer*>& layers) = 0;
};

}  // namespace engine
