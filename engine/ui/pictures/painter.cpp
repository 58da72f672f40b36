#include "engine/ui/pictures/painter.h"

#include "engine/render/effects.h"

namespace engine {

Rect Painter::OnScreen(Rect area) const {
  Vec2 low = place * Vec2(area.x, area.y), high = place * Vec2(area.Right(), area.Top());
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Painter::Panel(Rect area, Color color, float radius, float border, float softness) {
  Panel(area, {color, color, color, color}, radius, border, softness);
}

void Painter::Panel(Rect area, std::array<Color, 4> colors, float radius, float border, float softness) {
  if (area.width <= 0 || area.height <= 0) return;
  if (std::all_of(colors.begin(), colors.end(), [](Color color) { return color.a <= 0; })) return;
  if (!world) {
    for (Color& color : colors) color = Faded(color);
    Vec2 right(place.a, place.b), up(place.c, place.d);
    float scale = right.Length();
    if (scale <= 0) return;
    _canvas.TurnedBox(place * area.Center(), {area.width * scale, area.height * up.Length()}, right / scale,
                      colors, radius * scale, border * scale, softness * scale);
    return;
  }
  if (softness > 0) return;  // shadows are not worth it in the world
  constexpr bool all[4] = {true, true, true, true};
  if (border > 0) return Outline(area, colors[0], radius, border, all);
  auto at = [&](Vec2 p) {
    float x = (p.x - area.x) / area.width, y = (p.y - area.y) / area.height;
    return UiPoint{
        p, {}, Color::Lerp(Color::Lerp(colors[0], colors[1], x), Color::Lerp(colors[3], colors[2], x), y)};
  };
  std::vector<Vec2> outline = RoundedOutline(area, radius, all);
  std::vector<UiPoint> points;
  for (size_t i = 0; i < outline.size(); ++i) {
    for (Vec2 p : {area.Center(), outline[i], outline[(i + 1) % outline.size()]}) points.push_back(at(p));
  }
  Triangles(points, nullptr);
}

void Painter::Outline(Rect area, Color color, float radius, float border, const bool (&corners)[4]) {
  border = std::min(border, std::min(area.width, area.height) / 2);
  Rect hole{area.x + border, area.y + border, area.width - 2 * border, area.height - 2 * border};
  std::vector<Vec2> outer = RoundedOutline(area, radius, corners);
  std::vector<Vec2> inner = RoundedOutline(hole, std::max(0.0f, radius - border), corners);
  std::vector<UiPoint> points;
  for (size_t i = 0; i < outer.size(); ++i) {
    size_t k = (i + 1) % outer.size();
    for (Vec2 p : {outer[i], outer[k], inner[i], inner[i], outer[k], inner[k]})
      points.push_back({p, {}, color});
  }
  Triangles(points, nullptr);
}

void Painter::Picture(Rect area, const TextureRef& texture, Rect uv, Color color) {
  if (color.a * alpha <= 0) return;
  if (!world && place.IsUpright()) {
    Rect seen = OnScreen(area);
    if (std::fabs(place.a - resolution) < 0.001f) {  // pixel on pixel: sharp
      seen = {std::round(seen.x), std::round(seen.y), std::round(seen.width), std::round(seen.height)};
    }
    _canvas.Picture(seen, texture, Faded(color), uv);
    return;
  }
  auto at = [&](float x, float y) {
    return UiPoint{{area.x + area.width * x, area.y + area.height * y},
                   {uv.x + uv.width * x, uv.y + uv.height * y},
                   color};
  };
  std::vector<UiPoint> points{at(0, 0), at(1, 0), at(1, 1), at(0, 0), at(1, 1), at(0, 1)};
  Triangles(points, texture);
}

void Painter::Triangles(std::vector<UiPoint>& points, const TextureRef& texture) {
  for (UiPoint& point : points) {
    point.color = Faded(point.color);
    point.position = place * point.position;
  }
  if (!world) return _canvas.Triangles(points.data(), int(points.size()), texture);
  if (world->parts.empty() || world->parts.back().texture != texture) world->parts.push_back({texture, {}});
  auto& part = world->parts.back().points;
  for (const UiPoint& point : points) part.push_back({point.position, point.uv, point.color});
}

Rect Painter::Around(Rect area) const {
  Vec2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
  for (Vec2 corner : {Vec2(area.x, area.y), Vec2(area.Right(), area.y), Vec2(area.x, area.Top()),
                      Vec2(area.Right(), area.Top())}) {
    Vec2 p = place * corner;
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Painter::PushClip(Rect area) {
  if (world) return;  // sheets in the world are never cut
  _clips.push_back(Around(area));
  _canvas.PushClip(_clips.back());
}
void Painter::PopClip() {
  if (world) return;
  _clips.pop_back();
  _canvas.PopClip();
}
bool Painter::IsCutOff(Rect area) const {
  if (_clips.empty()) return false;
  constexpr float kOver = 60;  // pixels that texts and shadows may stand out
  Rect seen = Around(area);
  const Rect& clip = _clips.back();
  return seen.x - kOver > clip.Right() || seen.Right() + kOver < clip.x || seen.y - kOver > clip.Top() ||
         seen.Top() + kOver < clip.y;
}

std::vector<Vec2> RoundedOutline(Rect area, float radius, const bool (&corners)[4], int steps) {
  // Lower left, lower right, upper right, upper left; Image names them from the upper left, clockwise.
  const Vec2 at[4] = {
      {area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}};
  constexpr int named[4] = {3, 2, 1, 0};
  constexpr Vec2 inwards[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  radius = std::min(radius, std::min(area.width, area.height) / 2);
  std::vector<Vec2> points;
  for (int i = 0; i < 4; ++i) {
    for (int k = 0; k <= steps; ++k) {  // the same number for every corner, so that two outlines pair up
      if (!corners[named[i]] || radius <= 0) {
        points.push_back(at[i]);
        continue;
      }
      float angle = (180 + 90 * float(i) + 90 * float(k) / float(steps)) * kDegToRad;
      points.push_back(at[i] + inwards[i] * radius + Vec2(std::cos(angle), std::sin(angle)) * radius);
    }
  }
  return points;
}

}  // namespace engine
