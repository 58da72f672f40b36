#include "game/core/screens/pen.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/pictures/picture_sheet.h"
#include "engine/ui/pictures/sprite.h"

namespace core {

using engine::Color;
using engine::Flat;
using engine::Rect;
using engine::Vec2;

Pen Pen::At(Vec2 at, float turn, Vec2 scale) const {
  const float c = std::cos(turn * engine::kDegToRad), s = std::sin(turn * engine::kDegToRad);
  return {painter, place * Flat{c * scale.x, s * scale.x, -s * scale.y, c * scale.y, at.x, at.y}};
}

void Pen::Box(Rect area, Color low, Color top, float radius) const {
  painter.place = place;
  painter.Panel(area, {low, low, top, top}, radius);
}

void Pen::Frame(Rect area, Color color, float radius, float width) const {
  painter.place = place;
  painter.Panel(area, color, radius, width);
}

void Pen::Disc(Vec2 at, float radius, Color color) const {
  Box({at.x - radius, at.y - radius, 2 * radius, 2 * radius}, color, radius);
}

void Pen::Glow(Vec2 at, float radius, Color color) const {
  painter.place = place;
  painter.Panel({at.x - radius, at.y - radius, 2 * radius, 2 * radius}, color, radius, 0, radius);
}

void Pen::Line(Vec2 from, Vec2 to, float width, Color color) const {
  const Vec2 way = to - from;
  const float length = way.Length() + width;
  At((from + to) / 2, std::atan2(way.y, way.x) * engine::kRadToDeg)
      .Box({-length / 2, -width / 2, length, width}, color, width / 2);
}

void Pen::Arc(Vec2 at, float radius, float width, float share, Color color) const {
  const int steps = int(std::ceil(share * 56));
  auto on = [&](int i) {
    const float angle = 2 * engine::kPi * share * float(i) / float(steps);
    return at + Vec2(std::sin(angle), std::cos(angle)) * (radius - width / 2);
  };
  for (int i = 0; i < steps; ++i) Line(on(i), on(i + 1), width, color);
}

void Pen::Shape(const std::vector<Vec2>& outline, Color low, Color top) const {
  const size_t n = outline.size();
  const float scale = std::sqrt(std::max(1e-6f, std::fabs(place.a * place.d - place.b * place.c)));
  float bottom = 1e9f, up = -1e9f, turn = 0;
  for (size_t i = 0; i < n; ++i) {
    const Vec2 p = outline[i], next = outline[(i + 1) % n];
    bottom = std::min(bottom, p.y), up = std::max(up, p.y), turn += p.x * next.y - p.y * next.x;
  }
  auto at = [&](Vec2 p, float alpha) {
    const Color color = Color::Lerp(low, top, (p.y - bottom) / std::max(1e-3f, up - bottom));
    return engine::UiPoint{p, {}, color.WithAlpha(color.a * alpha)};
  };
  std::vector<Vec2> out(n);  // a little further out, where the colour has faded
  for (size_t i = 0; i < n; ++i) {
    const Vec2 way = (outline[(i + 1) % n] - outline[(i + n - 1) % n]).Normalized();
    out[i] = outline[i] + Vec2(way.y, -way.x) * ((turn > 0 ? 1.4f : -1.4f) / scale);
  }
  std::vector<engine::UiPoint> points;
  for (size_t i = 0; i < n; ++i) {
    const size_t k = (i + 1) % n;
    if (i > 0 && k > 0)
      points.insert(points.end(), {at(outline[0], 1), at(outline[i], 1), at(outline[k], 1)});
    points.insert(points.end(), {at(outline[i], 1), at(out[i], 0), at(out[k], 0)});
    points.insert(points.end(), {at(outline[i], 1), at(out[k], 0), at(outline[k], 1)});
  }
  painter.place = place;
  painter.Triangles(points, nullptr);
}

void Pen::Soft(const std::vector<Vec2>& through, Color low, Color top) const {
  const size_t n = through.size();
  std::vector<Vec2> outline;
  for (size_t i = 0; i < n; ++i) {
    const Vec2 a = through[(i + n - 1) % n], b = through[i], c = through[(i + 1) % n],
               d = through[(i + 2) % n];
    for (float t = 0; t < 0.99f; t += 1 / 6.0f) {
      outline.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
                         (b * 3 - a - c * 3 + d) * (t * t * t)) /
                        2);
    }
  }
  Shape(outline, low, top);
}

void Pen::Oval(Vec2 at, Vec2 radii, Color low, Color top) const {
  std::vector<Vec2> outline;
  for (int i = 0; i < 28; ++i) {
    const float angle = float(i) * 2 * engine::kPi / 28;
    outline.push_back(at + Vec2(std::cos(angle), std::sin(angle)) * radii);
  }
  Shape(outline, low, top);
}

void Pen::Picture(const std::string& name, Vec2 at, float size, Color tint) const {
  const engine::Sprite* sprite = engine::FindSprite(name);
  const int pixels = std::max(1, int(size * painter.resolution));
  if (!sprite) return;
  const auto& found = painter.Sheet().Picture(*sprite, pixels, pixels);
  painter.place = place;
  if (found.texture)
    painter.Picture({at.x - size / 2, at.y - size / 2, size, size}, found.texture, found.uv, tint);
}

void Drawing::Draw(engine::Painter& painter, Rect area) {
  const Flat before = painter.place;
  if (draw) draw(Pen{painter, before}.At(area.Center()), {area.width, area.height});
  painter.place = before;
}

engine::make::Element Drawn(std::string name, std::function<void(const Pen&, Vec2)> draw) {
  return engine::make::Element(std::move(name)).First([draw](engine::Node& node) {
    node.AddComponent<Drawing>().draw = draw;
  });
}

}  // namespace core
