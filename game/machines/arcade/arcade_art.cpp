#include "game/machines/arcade/arcade_art.h"

#include <algorithm>
#include <cmath>

#include "game/core/screens/pen_face.h"

namespace machines {

using core::DrawFace;
using core::Mood;
using core::Pen;
using engine::Color;
using engine::Rect;
using engine::Vec2;

constexpr Color kInk = Color::Hex(0x14203A);

// --- Noodle ----------------------------------------------------------------------------------------------------------

void DrawNoodle(const Pen& pen, Vec2 size, const NoodleLook& look, float t) {
  const int columns = int(look.grid.x), rows = int(look.grid.y);
  const float cell = std::floor(std::min((size.x - 100) / look.grid.x, (size.y - 90) / look.grid.y));
  const Vec2 field = look.grid * cell, corner = -field / 2;
  auto at = [&](Vec2 c) { return corner + (c + Vec2(0.5f, 0.5f)) * cell; };
  auto around = [&](float out) {
    return Rect{corner.x - out, corner.y - out, field.x + 2 * out, field.y + 2 * out};
  };
  pen.Box({-size.x / 2, -size.y / 2, size.x, size.y}, Color::Hex(0x8E2F3F), Color::Hex(0xB4434A));
  const float side = (size.x + field.x) / 4 + 10;  // chopsticks wait beside the bowl
  for (float x : {-1.0f, 1.0f})
    pen.Line({side + x * 26, corner.y + 60}, {side + x * 42 - 50, 190}, 18, Color::Hex(0xF0C583));
  pen.Box(around(36), Color::Hex(0xD9D2C4), Color::Hex(0xFFFAEE), 84);
  pen.Box(around(4), Color::Hex(0xE9702F), Color::Hex(0xF49A3F), 54);
  for (int i = 0; i < columns * rows; ++i) {
    const Vec2 c = at({float(i % columns), float(i / columns)});
    if ((i + i / columns) % 2 == 0)
      pen.Box({c.x - cell / 2, c.y - cell / 2, cell, cell}, Color(1, 0.95f, 0.6f, 0.1f), cell * 0.2f);
  }
  pen.Frame(around(14), Color::Hex(0x2E6FB8), 64, 14);
  const Pen food = pen.At(at(look.food) + Vec2(0, cell * 0.08f * std::sin(t * 6)));
  food.Picture("kitchen/pepper", {}, cell * 1.6f);
  const Vec2 fear = (at(look.cells[0]) - at(look.food)).Normalized();
  DrawFace(food, {0, cell * 0.1f}, cell * 0.56f, {fear, 0.6f, 0, true});
  std::vector<Vec2> noodle{at(look.cells[0])};  // round bends, and it wriggles
  for (size_t i = 1; i + 1 < look.cells.size(); ++i) {
    const Vec2 b = at(look.cells[i]), a = (at(look.cells[i - 1]) + b) / 2,
               c = (b + at(look.cells[i + 1])) / 2;
    const Vec2 way = (c - a).Normalized();
    for (float u = 0; u < 0.9f; u += 0.25f) {
      const float wave = 0.07f * cell * std::sin((float(i) + u) * 3.6f - t * 12);
      noodle.push_back(Vec2::Lerp(Vec2::Lerp(a, b, u), Vec2::Lerp(b, c, u), u) + Vec2(-way.y, way.x) * wave);
    }
  }
  noodle.push_back(at(look.cells.back()));
  constexpr uint32_t kColors[] = {0xA8471E, 0xFFE7A6, 0xFFF9E4};
  for (int pass = 0; pass < 3; ++pass) {
    const float width = cell * (pass == 0 ? 0.92f : pass == 1 ? 0.76f : 0.18f);
    const Vec2 lift(0, pass == 2 ? cell * 0.17f : 0);
    for (size_t i = 0; i + 1 < noodle.size(); ++i)
      pen.Line(noodle[i] + lift, noodle[i + 1] + lift, width, Color::Hex(kColors[pass]));
    if (look.meal > 0 && pass < 2)
      pen.Disc(at(look.cells[size_t(look.meal)]), width * 0.7f, Color::Hex(kColors[pass]));
  }
  for (int pass = 0; pass < 2; ++pass)
    pen.Disc(noodle[0], cell * (pass ? 0.7f : 0.78f), Color::Hex(kColors[pass]));
  DrawFace(pen, noodle[0] + Vec2(0, cell * 0.28f), cell * 0.92f, {look.way, 1, 0.7f});
}

// --- Wrecking Yard ------------------------------------------------------------------------------------------

// Bands say how many hits are left; all eyes follow the ball.
constexpr uint32_t kBricks[] = {0xFFC531, 0xF2703A, 0x5F7FB8};
void DrawBrick(const Pen& pen, float cell, int strength, Vec2 ball) {
  const Color color = Color::Hex(kBricks[strength - 1]);
  const float side = cell - 6, left = -side / 2;
  pen.Box({left, left, side, side}, color * 0.66f, cell * 0.18f);
  pen.Box({left, left + cell * 0.1f, side, side - cell * 0.1f}, color, Color::Lerp(color, {}, 0.3f),
          cell * 0.18f);
  for (int i = 1; i < strength; ++i)
    pen.Box({left, cell * (0.03f - 0.15f * float(i)), side, cell * 0.07f}, color * 0.66f);
  for (float x : {-0.17f, 0.17f}) {
    pen.Disc(Vec2(x, 0.17f) * cell, cell * 0.13f, {});
    pen.Disc((Vec2(x, 0.17f) + ball * 0.05f) * cell, cell * 0.07f, kInk);
  }
}
void DrawCrumbs(const Pen& pen, float cell, int strength, float t) {
  const Color color = Color::Hex(kBricks[strength - 1]);
  for (int i = 0; i < 7; ++i) {
    const float angle = float(i) * 0.9f + 0.3f, size = cell * (0.34f - 0.03f * float(i));
    const Vec2 way(std::cos(angle) * 260, std::sin(angle) * 260 + 120);
    pen.At(way * t - Vec2(0, 700 * t * t), float(i) * 50 + t * 400)
        .Box({-size / 2, -size / 2, size, size}, color, 5);
  }
}
void DrawTruck(const Pen& pen, float width, Vec2 ball) {
  const float w = width / 2;
  for (float x : {-0.7f, 0.7f}) {
    pen.Disc({x * w, -30}, 30, Color::Hex(0x2B3040));
    pen.Disc({x * w, -30}, 13, Color::Hex(0xC3CCDA));
  }
  pen.Box({-w * 0.94f, -26, width * 0.94f, 44}, Color::Hex(0xD9541F), Color::Hex(0xF7813C), 16);
  pen.Box({-w, 12, width, 24}, Color::Hex(0xFFC531), 12);
  for (float x = -w + 26; x < w - 20; x += 36) pen.At({x, 24}, -30).Box({-7, -12, 14, 24}, kInk);
  DrawFace(pen, {0, -6}, 66, {ball, 1, -1});
}
void DrawBall(const Pen& pen, float radius, Vec2 way) {
  for (float i = 4; i > 0; --i)
    pen.Disc(way * (-0.8f * radius * i), radius * (1 - 0.14f * i), Color(1, 0.85f, 0.6f, 0.5f - 0.1f * i));
  pen.Disc({}, radius, Color::Hex(0x232B3D));
  pen.Disc(Vec2(-0.1f, 0.12f) * radius, radius * 0.82f, Color::Hex(0x4A5774));
  DrawFace(pen, {0, radius * 0.25f}, radius * 0.95f, {way, 1, 0.8f});
}
void DrawYard(const Pen& pen, Vec2 size) {
  const float low = -size.y / 2;
  const Color far = Color::Hex(0x8C2F66), near = Color::Hex(0x5B2157);
  pen.Box({-size.x / 2, low, size.x, size.y}, Color::Hex(0xE0567E), Color::Hex(0x40245F));
  pen.Disc({size.x * 0.3f, low + 210}, 150, Color::Hex(0xFFB05C));
  for (int i = 0; i < 14; ++i) {
    const float x = -size.x / 2 + float(i) * size.x / 13, up = 70 + 60 * float(i * 5 % 4);
    pen.Box({x - 90, low, 180, up}, far, 18);
    pen.Box({x - 20, low, 150, up * 0.5f}, near, 18);
  }
  for (float x : {-0.42f, 0.16f}) {
    const Pen crane = pen.At({size.x * x, low});
    crane.Line({0, 0}, {0, 430}, 20, far), crane.Line({-90, 400}, {290, 400}, 16, far);
    crane.Line({0, 440}, {290, 400}, 6, far), crane.Line({230, 400}, {230, 300}, 6, far);
    crane.Disc({230, 285}, 26, far);
  }
  pen.Box({-size.x / 2, low, size.x, 30}, Color::Hex(0x33163D));
}

// --- Gull Dash ----------------------------------------------------------------------------------------------

// About 130 wide; it has stolen something. `flap` from -1 to 1.
void DrawGull(const Pen& pen, float flap, const Mood& mood) {
  const Color white = Color::Hex(0xFDFBF4), grey = Color::Hex(0x8FA5BF), orange = Color::Hex(0xF7931E);
  pen.Picture("items/hot_dog", {2, -46}, 90);
  for (float x : {-14.0f, 14.0f}) pen.Line({x, -20}, {x, -42}, 8, orange);
  pen.Soft({{-36, 14}, {-92, 34}, {-98, 14}, {-84, 0}, {-36, -14}}, grey, grey);
  pen.Soft({{-52, 2}, {-10, 32}, {34, 34}, {50, 6}, {20, -28}, {-26, -26}}, Color::Hex(0xC9D8E6), white);
  pen.Disc({40, 24}, 33, white);
  pen.Soft({{62, 10}, {92, 4}, {104, -6}, {104, 10}, {88, 24}, {60, 30}}, Color::Hex(0xDB6F12), orange);
  pen.At({-2, 12}, -30 * flap)
      .Soft({{20, -4}, {16, 18}, {-16, 62}, {-60, 92}, {-52, 56}, {-34, 14}, {-14, -8}}, Color::Hex(0xB4C5D8),
            Color::Hex(0x6F87A5));
  DrawFace(pen, {44, 36}, 38, mood);
}
// From its lamp downwards; turned over, it hangs from above. The lamps light the gap.
void DrawTower(const Pen& pen, float height) {
  constexpr float w = 62;
  const Color red = Color::Hex(0xE4433A), white = Color::Hex(0xFDFBF4), blue = Color::Hex(0x2C4470);
  pen.Glow({0, -30}, 96, Color(1, 0.95f, 0.6f, 0.7f));
  for (int i = 0; float(i) * 74 < height; ++i)
    pen.Box({-w, -145 - float(i) * 74, 2 * w, 75}, i % 2 ? white : red);
  pen.Box({w * 0.45f, -height - 70, w * 0.55f, height}, Color(0.2f, 0.1f, 0.3f, 0.16f));
  pen.Box({-40, -70, 80, 52}, Color::Hex(0xFFB929), Color::Hex(0xFFDF6B), 8);
  pen.Box({-w - 14, -82, 2 * w + 28, 20}, blue, 10);
  pen.Box({-w + 6, -24, 2 * w - 12, 24}, blue, 12);
}
void DrawSea(const Pen& pen, Vec2 size, float t) {
  const float low = -size.y / 2, high = size.y / 2;
  pen.Box({-size.x / 2, low, size.x, size.y}, Color::Hex(0xD6F3FB), Color::Hex(0x37A4E6));
  for (int i = 0; i < 5; ++i) {
    const Vec2 at(size.x * (float(i) * 0.24f - 0.44f), high - 150 - float(i * 3 % 4) * 100);
    pen.Picture("family/cloud", at, 240, Color(1, 1, 1, 0.7f));
  }
  for (int row = 0; row < 2; ++row) {
    const Color wave = Color::Hex(row ? 0x2E93C4 : 0x74BBDD);
    const float top = low + 110 - float(row) * 26;
    pen.Box({-size.x / 2, low, size.x, top - low}, wave);
    for (float x = -size.x / 2 - 80; x < size.x / 2 + 80; x += 90)
      pen.Disc({x + std::fmod(t * (row ? 60.0f : 36.0f), 90.0f), top - 22}, 42, wave);
  }
}

// --- Dodo Run -----------------------------------------------------------------------------------------------

// About 210 high; its place is between its feet.
void DrawDodo(const Pen& pen, float t, bool jumps) {
  const Color blue = Color::Hex(0x4F72AB), light = Color::Hex(0x8FB0DC), brown = Color::Hex(0xB8551B);
  for (int i = 0; i < 2; ++i) {
    const float turn = t * 15 + float(i) * engine::kPi, step = jumps ? (i ? 1.0f : -0.8f) : std::sin(turn);
    const Vec2 hip(i ? 10.0f : -16.0f, 56);
    const Vec2 foot(hip.x + 52 * step, jumps ? 22 : 12 + std::max(0.0f, 34 * std::cos(turn)));
    const Pen shoe = pen.At(foot, 24 * step);
    pen.Line(hip, foot, 13, Color::Hex(0xF2A33A));
    shoe.Line({0, 2}, {24, 2}, 26, Color::Hex(0xE4433A)), shoe.Line({-8, -9}, {32, -9}, 8, {});
  }
  for (Vec2 tuft : {Vec2(-78, 112), Vec2(-86, 134), Vec2(-70, 148)}) pen.Disc(tuft, 20, Color::Hex(0xFDFBF4));
  pen.Soft({{-78, 104}, {-40, 148}, {20, 146}, {52, 112}, {30, 62}, {-30, 48}}, blue, light);
  pen.Line({34, 116}, {48, 166}, 46, light);
  pen.Disc({52, 172}, 39, light);
  pen.Soft({{66, 150}, {96, 146}, {116, 124}, {136, 118}, {140, 148}, {118, 182}, {74, 192}},
           Color::Hex(0xF2922B), Color::Hex(0xFFD15C));
  pen.Soft({{116, 124}, {136, 116}, {140, 148}, {126, 150}}, brown, Color::Hex(0xD9701F));
  pen.At({-14, 112}, jumps ? -50.0f : 16 * std::sin(t * 30))
      .Soft({{26, 0}, {6, 20}, {-40, 14}, {-56, -10}, {-10, -18}}, blue * 0.8f, blue);
  DrawFace(pen, {54, 190}, 46, {{0.9f, 0.1f}, 0.9f, -1});
}
void DrawCrab(const Pen& pen, float t) {
  const Color red = Color::Hex(0xE4433A), light = Color::Hex(0xFF7A5C);
  for (float side : {-1.0f, 1.0f}) {
    for (float x : {24.0f, 42.0f}) pen.Line({side * x, 24}, {side * (x + 14), 5}, 10, red * 0.8f);
    pen.Line({side * 42, 38}, {side * 66, 64}, 12, red * 0.8f);
    pen.At({side * 68, 74}, side * (8 * std::sin(t * 8) - 14), {side, 1})
        .Soft({{-16, -12}, {12, -14}, {26, 12}, {18, 38}, {4, 12}, {-8, 34}, {-24, 12}}, red, light);
  }
  pen.Oval({0, 34}, {54, 32}, red * 0.85f, light);
  DrawFace(pen, {0, 68}, 44, {{-1, 0.5f}, 1, 0.5f});
}
void DrawCastle(const Pen& pen) {
  const Color sand = Color::Hex(0xE9B65C), dark = Color::Hex(0xC68A38);
  pen.Line({0, 130}, {0, 178}, 6, kInk);
  pen.Shape({{2, 178}, {2, 148}, {44, 163}}, Color::Hex(0xE4433A));
  pen.Box({-36, 0, 72, 134}, dark, sand, 6);
  for (float x : {-62.0f, 62.0f}) pen.Box({x - 30, 0, 60, 92}, dark, sand, 6);
  for (float x : {-80.0f, -50.0f, 50.0f, 80.0f}) pen.Box({x - 12, 84, 24, 22}, sand, 5);
  for (float x : {-26.0f, 0.0f, 26.0f}) pen.Box({x - 9, 126, 18, 20}, sand, 5);
  pen.Box({-16, 0, 32, 46}, Color::Hex(0x7A4A1E), 14);
}
void DrawBeach(const Pen& pen, Vec2 size, float way) {
  const float low = -size.y / 2, ground = low + 112;
  const Color island = Color::Hex(0xC4697A);
  pen.Box({-size.x / 2, low, size.x, size.y}, Color::Hex(0xFFE3A8), Color::Hex(0xF58A5B));
  pen.Disc({size.x * 0.16f, ground + 190}, 170, Color::Hex(0xFFF1B8));
  for (float i = 0; i < 3; ++i)
    pen.Picture("family/cloud", {size.x * (i * 0.34f - 0.3f), low + size.y * (i == 1 ? 0.9f : 0.74f)}, 170,
                Color(1, 1, 1, 0.45f));
  pen.At({-20, ground + 66})
      .Shape({{0, -10}, {150, -10}, {60, 34}, {30, 90}, {-12, 90}, {-46, 34}, {-140, -10}}, island);
  pen.Box({-size.x / 2, ground, size.x, 70}, Color::Hex(0x45BFC0));
  pen.Box({-size.x / 2, ground + 65, size.x, 5}, Color(1, 1, 1, 0.6f));
  pen.Box({-size.x / 2, low, size.x, ground - low + 14}, Color::Hex(0xE3B768), Color::Hex(0xF8E0A0));
  for (int i = 0; i < 9; ++i) {
    const float x = std::fmod(float(i) * size.x / 8 + 9000 * size.x - way, size.x * 1.1f) - size.x * 0.55f;
    const float y = low + 22 + float(i * 3 % 4) * 20;
    pen.Line({x, y}, {x + 50, y}, 9, Color::Hex(0xD6A452));
  }
}

}  // namespace machines
