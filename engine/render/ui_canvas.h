#pragma once
// Draws the interface on top of the picture. Pixels of the screen, from its lower left corner; what is drawn
// first lies below. The list starts empty in every frame.

#include <array>
#include <cstdint>
#include <vector>

#include "engine/math/vec.h"
#include "engine/render/texture.h"

namespace engine {

struct UiPoint {
  Vec2 position, uv;
  Color color;
};

class UiCanvas {
 public:
  // A filled box with round corners. With a border width, only the border is drawn. `softness` blurs the edge
  // over so many pixels, for shadows.
  void Box(Rect area, Color color, float radius = 0, float border = 0, float softness = 0);
  // From the lower to the upper colour.
  void Gradient(Rect area, Color bottom, Color top, float radius = 0);
  void Picture(Rect area, const TextureRef& texture, Color tint = {}, Rect uv = {0, 0, 1, 1},
               float radius = 0);
  // The same box, turned: `right` is the direction of its lower edge. Colours from its lower left corner,
  // counter-clockwise.
  void TurnedBox(Vec2 middle, Vec2 size, Vec2 right, const std::array<Color, 4>& colors, float radius,
                 float border, float softness);
  // Any triangles, three points each; without a texture they are plain.
  void Triangles(const UiPoint* points, int count, const TextureRef& texture = nullptr);

  float grey = 0;  // 0 to 1: how much of their colour the pictures drawn next lose

  // Nothing outside the area is drawn, nor outside of the areas pushed before it.
  void PushClip(Rect area);
  void PopClip();

 private:
  friend class UiPainter;
  struct Vertex {
    Vec2 position, uv;
    uint8_t color[4];
    Vec2 local, half;  // from the middle of a box; half its size
    float radius = 0, border = 0, softness = 0;
    float textured = 0;  // 1: wears its batch's texture; up to 2: greyer
  };
  struct Batch {
    TextureRef texture;  // plain parts lie among those that wear it
    Rect clip;
    uint32_t first = 0, count = 0;
  };
  void Quad(Rect area, Color bottom, Color top, Rect uv, float radius, float border, float softness,
            const TextureRef& texture);
  // What is drawn next belongs to this batch: one draw call for as many parts as can share it.
  Batch& Use(const TextureRef& texture);

  std::vector<Vertex> _vertices;
  std::vector<Batch> _batches;
  std::vector<Rect> _clips;
};

}  // namespace engine
