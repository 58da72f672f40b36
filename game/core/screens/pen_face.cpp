#include "game/core/screens/pen_face.h"

#include <cmath>

namespace core {
namespace {

using engine::Color;
using engine::Vec2;

constexpr Color kInk = Color::Hex(0x14203A);

void DrawMouth(const Pen& pen, Vec2 lip, float size, const Mood& mood) {
  const Color dark = Color::Hex(0x5A1B2E), tongue = Color::Hex(0xFF6F86);
  if (mood.oh) return pen.Oval(lip - Vec2(0, size * 0.22f), Vec2(0.2f, 0.25f) * size, dark, dark);
  const Vec2 radii(size * (0.34f + 0.16f * mood.laugh), size * (0.2f + 0.62f * mood.laugh));
  std::vector<Vec2> mouth;
  for (int i = 0; i <= 14; ++i) {
    const float angle = engine::kPi * (1 + float(i) / 14);
    mouth.push_back(lip + Vec2(std::cos(angle), std::sin(angle)) * radii);
  }
  pen.Shape(mouth, dark);
  if (mood.laugh > 0.3f) pen.Oval(lip - Vec2(0, radii.y * 0.72f), radii * Vec2(0.5f, 0.2f), tongue, tongue);
}

void DrawClosedEye(const Pen& pen, Vec2 eye, float radius, float width) {
  auto lid = [&](float x) { return eye + Vec2(x, x * x - 0.6f) * radius; };
  pen.Disc(eye, radius, Color::Hex(0xF7E2BE));
  for (float x = -0.8f; x < 0.7f; x += 0.4f) pen.Line(lid(x), lid(x + 0.4f), width, kInk);
}

}  // namespace

void DrawFace(const Pen& pen, Vec2 at, float size, const Mood& mood) {
  for (float side : {-1.0f, 1.0f}) {
    const float radius = size * (side < 0 ? 0.5f : 0.44f);
    const Vec2 eye = at + Vec2(side * size * 0.47f, side * size * 0.03f);
    if (mood.asleep) {
      DrawClosedEye(pen, eye, radius, size * 0.1f);
      continue;
    }
    const float pupil = radius * 0.52f * mood.wide;
    const Vec2 look = eye + mood.look * (radius - pupil - size * 0.03f);
    pen.Disc(eye, radius + size * 0.05f, kInk);
    pen.Disc(eye, radius, {});
    pen.Disc(look, pupil, kInk);
    pen.Disc(look + Vec2(-pupil, pupil) * 0.35f, pupil * 0.3f, {});
  }
  if (mood.laugh >= 0) DrawMouth(pen, at - Vec2(0, size * 0.62f), size, mood);
}

}  // namespace core
