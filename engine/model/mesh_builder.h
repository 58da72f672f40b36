#pragma once
// Builds meshes from simple solids: choose a colour, choose a place, add solids.
//
//   MeshBuilder b;
//   b.Paint(0x3F7F7A);
//   b.Box({0, 0.45f, 0}, {1.8f, 0.1f, 0.5f});              // centre and size
//   {
//     auto place = b.At({0, 0.45f, -0.25f}, Quat::FromEuler(-10, 0, 0));
//     b.Box({0, 0.3f, 0}, {1.8f, 0.6f, 0.06f});            // leans back
//   }
//   Mesh bench = b.Take();
//
// Things face +z, stand on y = 0 and are built in metres. A thing on a wall stands with its back at z = 0 and looks
// out along +z. Triangles turn themselves to the side of their normals, so a mirrored place does no harm.

#include <functional>
#include <string_view>
#include <vector>

#include "engine/base/rng.h"
#include "engine/math/matrix.h"
#include "engine/model/mesh.h"

namespace engine {

using Outline = std::vector<Vec2>;  // corners in order, either way round; not closed

class MeshBuilder {
 public:
  explicit MeshBuilder(uint64_t seed = 1) : random(seed) {}

  // --- colour ---
  // 0xRRGGBB; `variation` (0..255) makes windows, leaves and paving differ from part to part.
  void Paint(uint32_t rgb, Surface surface = Surface::Matte, int variation = 0);
  // The colour is the tint of each copy of the mesh: car bodies, clothes.
  void PaintWithTint(Surface surface = Surface::Paint, int variation = 0);
  // The bone that moves what follows, for meshes with a skeleton. Build those in the rest pose.
  void SetBone(int bone) { _sample.bone = uint8_t(bone); }

  // --- place: what follows is built there, until the returned object ends ---
  class Placement {
   public:
    Placement(MeshBuilder& builder, const Matrix& place) : _builder(builder), _before(builder._place) {
      builder._place = _before * place;
    }
    ~Placement() { _builder._place = _before; }
    Placement(const Placement&) = delete;
    Placement& operator=(const Placement&) = delete;

   private:
    MeshBuilder& _builder;
    Matrix _before;
  };
  [[nodiscard]] Placement At(const Matrix& place) { return {*this, place}; }
  [[nodiscard]] Placement At(Vec3 position, const Quat& rotation = {}, Vec3 scale = {1, 1, 1}) {
    return {*this, Matrix::FromPose(position, rotation, scale)};
  }
  [[nodiscard]] Placement At(Vec3 position, float yaw) { return At(position, Quat::Yaw(yaw)); }
  // y runs from `from` towards `to`.
  [[nodiscard]] Placement Along(Vec3 from, Vec3 to);
  const Matrix& Place() const { return _place; }

  // --- boxes ---
  // Bevelled, 44 triangles. A bevel below 0 means 3 % of the size; `top` narrows the upper end in x and z.
  void Box(Vec3 center, Vec3 size, float bevel = -1, Vec2 top = {1, 1});
  // Plain, without a bevel and without its back (-z): small parts on a wall. 10 triangles.
  void Bar(Vec3 center, Vec3 size);
  // Rounded edges in so many steps, then bent by a function of the point relative to the centre.
  using Bend = std::function<Vec3(Vec3)>;
  void RoundBox(Vec3 center, Vec3 size, float radius, int steps = 2, const Bend& bend = nullptr);

  // --- round things ---
  // Turned about the y axis: radius and height of each step, from the bottom up. `from` and `to` in degrees.
  void Turned(const std::vector<Vec2>& profile, int segments, bool smooth = false, float from = 0,
              float to = 360);
  void Rod(Vec3 from, Vec3 to, float radius, float endRadius, int segments = 6);      // open at both ends
  void Capsule(Vec3 from, Vec3 to, float radius, float endRadius, int segments = 8);  // round at both ends
  void Ball(Vec3 center, Vec3 radii, int segments = 12);
  // One smooth skin along the points, with a radius for each (the last one holds for the rest).
  void Tube(const std::vector<Vec3>& path, const std::vector<float>& radii, int segments = 8,
            bool caps = true);
  // A lump: a ball of 20 * 4^detail triangles. `facets` 0: smooth, 1: flat.
  void Blob(Vec3 center, Vec3 radii, int detail = 2, float roughness = 0.1f, float facets = 0.4f);

  // --- flat things; outlines lie in x and z ---
  // From `origin` along two edges; it looks along the normal. uv runs from 0 to 1 along the edges.
  void Panel(Vec3 origin, Vec3 right, Vec3 up, Vec3 normal);
  // The same, seen from both sides.
  void Sheet(Vec3 a, Vec3 b, Vec3 c, Vec3 d);
  void Polygon(const Outline& outline, float height, const std::vector<Outline>& holes = {},
               bool facesUp = true);
  // Walls around the outline (and its holes) with a cap on top, bevelled if asked, and one below if wanted.
  void Extrude(const Outline& outline, float bottom, float top, float bevel = 0,
               const std::vector<Outline>& holes = {}, bool closedBelow = false);
  // A slab with round corners: blocks, kerbs, beds.
  void Slab(Rect area, float cornerRadius, float bottom, float top, float bevel = 0.03f);
  // A folded leaf that rises and then hangs; seen from both sides. `ragged` gives it teeth, as palms have.
  void Leaf(Vec3 root, Vec3 flatDirection, float length, float width, float rise, float droop,
            int segments = 8, bool ragged = false);
  // Letters, digits and signs made of round strokes, centred on x, standing on y = 0, read from +z. With less than
  // three segments the strokes are flat: for what is read from far away.
  void Letters(std::string_view text, float height, float strokeRadius, int segments = 6);
  static float LettersWidth(std::string_view text, float height);

  // --- single triangles ---
  uint32_t Point(Vec3 position, Vec3 normal, Vec2 uv = {});
  void Triangle(uint32_t a, uint32_t b, uint32_t c);
  void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d);
  void Add(const Mesh& mesh);  // a finished mesh, placed here

  const Mesh& Get() const { return _mesh; }
  Mesh Take() {
    Mesh mesh = std::move(_mesh);
    _mesh = {};
    return mesh;
  }

  Rng random;  // the builder's own: the same calls make the same mesh

 private:
  Mesh _mesh;
  Matrix _place;
  Vertex _sample;
};

// Cuts a polygon with holes into triangles; indices count the outline first, then the holes. Also for grounds and maps.
std::vector<uint32_t> Triangulate(const Outline& outline, const std::vector<Outline>& holes = {});
// Moves every edge inwards (outwards below 0).
Outline Inset(const Outline& outline, float distance);

}  // namespace engine
