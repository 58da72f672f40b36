/*
 * Turns boxes, pictures and triangles into one list of vertices and a list of batches, each a run
 * of those vertices with one clip and at most one texture. A shape asks Use for its batch before
 * it appends vertices, because a new batch starts at the current end of the list, and adds their
 * number to the batch's count. Radius, border and softness travel in the vertices, so boxes that
 * differ in them can share a batch.
 */
#include "engine/render/ui_canvas.h"

namespace engine {
namespace {

void Pack(const Color& color, uint8_t out[4]) {
  const float parts[] = {color.r, color.g, color.b, color.a};
  for (int i = 0; i < 4; ++i) out[i] = uint8_t(Clamp01(parts[i]) * 255 + 0.5f);
}

Rect Overlap(const Rect& a, const Rect& b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.Right(), b.Right()) - x),
          std::max(0.0f, std::min(a.Top(), b.Top()) - y)};
}

constexpr Rect kEverything{-1e6f, -1e6f, 2e6f, 2e6f};

}  // namespace

// A plain box, picture A, another plain box and picture B give two batches under one clip: the
// first takes on A's texture, its plain parts marked by `textured` 0, and B opens the second. A
// changed clip also opens a new one.
UiCanvas::Batch& UiCanvas::Use(const TextureRef& texture) {
  Rect clip = _clips.empty() ? kEverything : _clips.back();
  Batch* last = _batches.empty() || !(_batches.back().clip == clip) ? nullptr : &_batches.back();
  if (last && texture && !last->texture) last->texture = texture;  // only plain parts so far
  if (!last || (texture && last->texture != texture))
    last = &_batches.emplace_back(Batch{texture, clip, uint32_t(_vertices.size()), 0});
  return *last;
}

void UiCanvas::Quad(Rect area, Color bottom, Color top, Rect uv, float radius, float border, float softness,
                    const TextureRef& texture) {
  Rect clip = _clips.empty() ? kEverything : _clips.back();
  // Softness 0 grows the box by 1 pixel on each side, softness 8 by 4.5.
  float grow = std::max(softness, 1.0f) * 0.5f + 0.5f;  // the soft edge lies half outside
  Rect outer{area.x - grow, area.y - grow, area.width + 2 * grow, area.height + 2 * grow};
  Rect seen = Overlap(outer, clip);
  // Leaves before Use, so that an unseen box opens no batch.
  if (seen.width <= 0 || seen.height <= 0 || area.width <= 0 || area.height <= 0) return;
  Batch& batch = Use(texture);
  Vec2 middle = area.Center(), half(area.width * 0.5f, area.height * 0.5f);
  radius = std::min(radius, std::min(half.x, half.y));
  auto point = [&](float x, float y) {
    Vertex v;
    v.position = {outer.x + outer.width * x, outer.y + outer.height * y};
    Vec2 share((v.position.x - area.x) / area.width, (v.position.y - area.y) / area.height);
    // The grown corners lie outside the area, and clamping keeps neighbouring parts of the texture
    // out.
    v.uv = {uv.x + uv.width * Clamp01(share.x), uv.y + uv.height * Clamp01(share.y)};
    Pack(y > 0 ? top : bottom, v.color);
    v.local = v.position - middle;
    v.half = half;
    v.radius = radius;
    v.border = border;
    v.softness = softness;
    v.textured = texture ? 1 + grey : 0;
    return v;
  };
  Vertex a = point(0, 0), b = point(1, 0), c = point(1, 1), d = point(0, 1);
  _vertices.insert(_vertices.end(), {a, b, c, a, c, d});
  batch.count += 6;
}

void UiCanvas::Box(Rect area, Color color, float radius, float border, float softness) {
  Quad(area, color, color, {}, radius, border, softness, nullptr);
}

void UiCanvas::Gradient(Rect area, Color bottom, Color top, float radius) {
  Quad(area, bottom, top, {}, radius, 0, 0, nullptr);
}

void UiCanvas::Picture(Rect area, const TextureRef& texture, Color tint, Rect uv, float radius) {
  Quad(area, tint, tint, uv, radius, 0, 0, texture);
}

void UiCanvas::TurnedBox(Vec2 middle, Vec2 size, Vec2 right, const std::array<Color, 4>& colors, float radius,
                         float border, float softness) {
  constexpr Vec2 kCorners[4] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  // `up` is `right` turned a quarter counter-clockwise. `right` needs length 1, or the box is
  // scaled. Only `position` is turned; `local` stays upright, as in Quad.
  Vec2 half = size * 0.5f, up(-right.y, right.x);
  float grow = std::max(softness, 1.0f) * 0.5f + 0.5f;
  Use(nullptr).count += 6;
  for (size_t corner : {0, 1, 2, 0, 2, 3}) {
    Vertex& v = _vertices.emplace_back();
    v.local = kCorners[corner] * (half + Vec2(grow, grow));
    v.position = middle + right * v.local.x + up * v.local.y;
    Pack(colors[corner], v.color);
    v.half = half;
    v.radius = std::min(radius, std::min(half.x, half.y));
    v.border = border;
    v.softness = softness;
  }
}

void UiCanvas::Triangles(const UiPoint* points, int count, const TextureRef& texture) {
  if (count < 3) return;
  Batch& batch = Use(texture);
  // Points that make no whole triangle are dropped: of 7, 6 are drawn.
  for (int i = 0; i < count / 3 * 3; ++i) {
    Vertex v;
    v.position = points[i].position;
    v.uv = points[i].uv;
    Pack(points[i].color, v.color);
    v.textured = texture ? 1 + grey : 0;
    _vertices.push_back(v);
  }
  batch.count += uint32_t(count / 3 * 3);
}

// Each entry is already cut by those below it, so the top one alone is the clip in force.
void UiCanvas::PushClip(Rect area) { _clips.push_back(_clips.empty() ? area : Overlap(area, _clips.back())); }

void UiCanvas::PopClip() {
  if (!_clips.empty()) _clips.pop_back();
}

}  // namespace engine
