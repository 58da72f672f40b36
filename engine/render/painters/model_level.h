#pragma once
// One level of detail as the graphics card wants it. Only for the renderer.

#include <array>

#include "engine/render/model.h"

namespace engine {

// Surfaces that share a shader program; a mesh is sorted by them.
// From some way off all but the ground are drawn together, in this order: panes before the walls that they lie on.
enum class SurfaceGroup { Ground, Glossy, Plain, Shining, Nature };
constexpr int kSurfaceGroups = 5;
SurfaceGroup GroupOf(Surface surface);

// One copy of a model. 68 bytes.
struct Instance {
  Vec4 rows[3];     // its place in the world
  uint8_t tint[4];  // square root of linear light; alpha: opacity
  float boneRow = 0, glow = 1;
  uint8_t cover[4] = {};     // what lies over the colours, as the tint; alpha: how much of them it hides
  uint8_t emission[4] = {};  // square root of a quarter of the light that is added
};
static_assert(sizeof(Instance) == 68);

struct Model::Level {
  struct Packed {  // 32 bytes
    Vec3 position;
    uint32_t normal;   // 10 bits each
    uint8_t color[4];  // square root of linear light; alpha 0: the tint
    uint8_t kind[4];   // surface, variation, bone
    Vec2 uv;
  };

  Level(const Mesh& mesh, float distance);
  ~Level();
  // Puts it on the graphics card if it isn't there; false when there is nothing to draw.
  bool Bind();
  // After Bind: where the copies that are drawn next lie in a buffer of instances.
  static void UseCopies(unsigned buffer, size_t first);
  int TriangleCount() const { return int(indices.size() / 3); }
  size_t Bytes() const {
    const size_t own = vertices.capacity() * sizeof(Packed) + indices.capacity() * sizeof(uint32_t);
    return _array ? 2 * own : own;
  }

  std::vector<Packed> vertices;
  std::vector<uint32_t> indices;
  std::array<uint32_t, kSurfaceGroups + 1> ranges{};  // where each group's indices begin
  float distance = 0;

  // Of the picture that is being drawn.
  std::vector<Instance> copies;
  float nearest = 0;

 private:
  unsigned _array = 0, _vertexBuffer = 0, _indexBuffer = 0, _context = 0;
};

// As the packed colours are stored.
void PackColor(const Color& color, uint8_t out[4]);

}  // namespace engine
