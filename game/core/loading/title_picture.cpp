/*
 * Paints an evening bay from boxes, discs and triangles, anew in each call of Draw. Draw sets up a
 * Brush with the ratio of width to height and the clock's time, then calls its methods from back
 * to front, since later shapes cover earlier ones: the sea hides the foot of the far town and the
 * lower part of the sun. FarTown and House take turns on one random generator, so their order
 * decides the look. Clouds, water and palm leaves move by the time alone.
 */
#include "game/core/loading/title_picture.h"

#include <array>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/ui/pictures/painter.h"

namespace core {

using engine::Color;
using engine::Rect;
using engine::Vec2;

namespace {

// Places are shares of the picture's height, from its lower left corner; the picture is `width` wide.
constexpr float kSeaLevel = 0.36f, kShore = 0.2f, kRoad = 0.17f;

constexpr Color kSkyTop = Color::Hex(0x41518F), kHorizon = Color::Hex(0xF7A877), kSun = Color::Hex(0xFFE0A6);
constexpr Color kSea = Color::Hex(0x27557F), kFoam = Color::Hex(0xF5FBFA), kSand = Color::Hex(0xD9A97C);
constexpr Color kAsphalt = Color::Hex(0x4D4B5E), kMarking = Color::Hex(0xF4E9C9),
                kPavement = Color::Hex(0xA98F8F);
constexpr Color kFar = Color::Hex(0xB98A93), kDusk = Color::Hex(0x4A4A86), kLit = Color::Hex(0xFFC478);
constexpr Color kTrunk = Color::Hex(0x5E4558), kLeaf = Color::Hex(0x2F5E5F), kDark = Color::Hex(0x14203A);
constexpr std::array kWalls = {Color::Hex(0xE8C9A0), Color::Hex(0xE6A78C), Color::Hex(0xB9D3C2),
                               Color::Hex(0xA9C4DA), Color::Hex(0xE6B8B0), Color::Hex(0xCFC7E0)};
constexpr std::array kNeon = {Color::Hex(0xFF5FA2), Color::Hex(0x42D9E8), Color::Hex(0xFFB347)};
constexpr std::array kCars = {Color::Hex(0xE4572E), Color::Hex(0xF3A712), Color::Hex(0x76B041)};

// Pulls a wall 42 percent of the way to dusk, so that houses of different colours share one light.
Color InTheEvening(Color wall) { return Color::Lerp(wall, kDusk, 0.42f); }

}  // namespace

// Lives for one Draw and keeps only a reference to the painter. Its methods take shares of the
// height, which At, Box and Disc turn into the units of the area.
struct TitlePicture::Brush {
  engine::Painter& painter;
  Rect area;
  float width, time;

  // Both axes scale by the height, so discs stay round in any format. In an area of 1920 by 1080,
  // x runs from 0 to about 1.78 and a step of 0.1 is 108 units either way.
  Vec2 At(float x, float y) const { return {area.x + x * area.height, area.y + y * area.height}; }
  void Box(float x, float y, float w, float h, Color color, float radius = 0, float softness = 0) const {
    float s = area.height;
    painter.Panel({area.x + x * s, area.y + y * s, w * s, h * s}, color, radius * s, 0, softness * s);
  }
  // A square whose corner radius is half its side comes out as a circle.
  void Disc(float x, float y, float radius, Color color, float softness = 0) const {
    Box(x - radius, y - radius, 2 * radius, 2 * radius, color, radius, softness);
  }
  // Splits the corners into a fan around the first: four corners give the triangles 0 1 2 and 0 2
  // 3, six points in all. Corners go in order around the shape, and at least two must be given;
  // two yield no triangle.
  void Shape(std::initializer_list<std::pair<Vec2, Color>> corners) const {  // convex
    std::vector<engine::UiPoint> points;
    auto first = corners.begin();
    auto point = [&](const std::pair<Vec2, Color>& c) {
      points.push_back({At(c.first.x, c.first.y), {}, c.second});
    };
    for (auto second = first + 1; second + 1 != corners.end(); ++second) {
      point(*first);
      point(*second);
      point(*(second + 1));
    }
    painter.Triangles(points, nullptr);
  }
  void Gradient(float y, float top, Color below, Color above) const {
    Shape({{{0, y}, below}, {{width, y}, below}, {{width, top}, above}, {{0, top}, above}});
  }

  void Sky() const {
    Gradient(kSeaLevel, 0.62f, kHorizon, Color::Hex(0xC9838C));
    Gradient(0.62f, 1, Color::Hex(0xC9838C), kSkyTop);
    float sun = width * 0.5f;
    // The centre lies at 0.42 and the inner disc has a radius of 0.115, so it reaches down to
    // 0.305, below the sea level of 0.36. Sea is painted later and cuts it off there.
    Disc(sun, kSeaLevel + 0.06f, 0.3f, kSun.WithAlpha(0.22f), 0.2f);
    Disc(sun, kSeaLevel + 0.06f, 0.19f, kSun.WithAlpha(0.35f), 0.1f);
    Disc(sun, kSeaLevel + 0.06f, 0.115f, kSun);
    for (int i = 0; i < 4; ++i) {  // clouds
      // The remainder lets a cloud start again on the left. x runs from -0.35 to width + 0.15 and
      // a cloud is 0.32 wide, so it jumps only while it is wholly outside the picture.
      float x =
          std::fmod(width * 0.29f * float(i) + 0.12f + time * (0.004f + 0.0015f * float(i)), width + 0.5f) -
          0.35f;
      float y = 0.64f + 0.075f * float((i * 3) % 4);
      Color color = Color::Lerp(kHorizon, kFoam, 0.25f).WithAlpha(0.5f);
      Box(x, y, 0.32f, 0.035f, color, 0.0175f);
      Box(x + 0.06f, y + 0.02f, 0.17f, 0.04f, color, 0.02f);
    }
  }

  void Sea() const {
    Gradient(kShore, kSeaLevel, kSea, Color::Lerp(kSea, kHorizon, 0.55f));
    // Nine strips go from 0.346 just under the horizon down to 0.216 just above the shore, while
    // their opacity falls from 0.75 to 0.25.
    for (int i = 0; i < 9; ++i) {  // the sun's path
      float depth = float(i) / 8,
            w = 0.21f - 0.013f * float(i) + 0.02f * std::sin(time * 1.1f + float(i) * 1.9f);
      float x = width * 0.5f + 0.012f * std::sin(time * 0.7f + float(i) * 2.4f);
      Box(x - w / 2, kSeaLevel - 0.014f - depth * 0.13f, w, 0.007f, kSun.WithAlpha(0.75f - 0.5f * depth),
          0.0035f);
    }
    // The foam swells between 0.202 and 0.21 at its top. The sand must follow it, as it covers all
    // up to 0.2 and leaves only the moving edge.
    Box(-0.1f, kShore - 0.03f, width + 0.2f, 0.036f + 0.004f * std::sin(time * 0.8f), kFoam.WithAlpha(0.7f),
        0.018f);
    Box(0, kRoad, width, kShore - kRoad, kSand);
  }

  // The far side of the bay.
  void FarTown(engine::Rng& random) const {
    // A step is 0.05 to 0.09 and a building 0.055 wide, so neighbours may overlap or leave a gap.
    // The step is drawn for skipped places too.
    for (float x = -0.02f; x < width; x += random.Range(0.05f, 0.09f)) {
      float toMiddle = std::fabs(x - width / 2) / (width / 2);
      if (toMiddle < 0.3f) continue;  // the bay is open where the sun goes down
      // toMiddle grows from 0 in the middle to about 1 at the sides, so the skyline rises
      // outwards, from at most 0.1 to at most about 0.27.
      float h = random.Range(0.05f, 0.1f) + 0.17f * toMiddle * random.Value();
      Box(x, kSeaLevel - 0.01f, 0.055f, h + 0.01f, Color::Lerp(kFar, kDusk, 0.15f + 0.2f * toMiddle), 0.006f);
      for (int i = 0; i < 3; ++i) {
        Box(x + 0.01f + 0.014f * float(i), kSeaLevel + h * random.Range(0.3f, 0.8f), 0.006f, 0.008f,
            kLit.WithAlpha(0.7f));
      }
    }
  }

  // Takes its random numbers in a fixed order: wall, one for each upper window, then neon. Another
  // draw, or another count of floors or columns, changes the houses that follow.
  void House(engine::Rng& random, float x, float w, float h, int floors) const {
    Color wall = InTheEvening(kWalls[size_t(random.Range(0, int(kWalls.size())))]);
    // The top 0.06 stays free of floors. A height of 0.27 with 3 floors gives 0.07 each; row 0 is
    // left to the shop, so windows start at row 1.
    float ground = kRoad + 0.012f, floor = (h - 0.06f) / float(floors);
    Box(x, ground, w, h, wall, 0.008f);
    Box(x - 0.006f, ground + h - 0.012f, w + 0.012f, 0.018f, Color::Lerp(wall, kDark, 0.4f), 0.006f);
    Box(x + w * 0.62f, ground + h, 0.028f, 0.03f, Color::Lerp(wall, kDark, 0.5f), 0.004f);
    // Whole columns only, spread over the full width: 0.16 gives 3 columns with a gap of about
    // 0.053. A house narrower than 0.05 gets no windows.
    int columns = int(w / 0.05f);
    float gap = w / float(columns);
    for (int row = 1; row < floors; ++row) {
      for (int column = 0; column < columns; ++column) {
        float wx = x + gap * (float(column) + 0.5f) - 0.013f, wy = ground + floor * float(row) + 0.02f;
        bool isLit = random.Chance(0.55f);
        Box(wx - 0.003f, wy - 0.003f, 0.032f, 0.044f, Color::Lerp(wall, kFoam, 0.35f), 0.004f);
        Box(wx, wy, 0.026f, 0.038f, isLit ? kLit : Color::Lerp(kDusk, kDark, 0.3f), 0.003f);
      }
    }
    // A shop below, with its awning and its sign.
    Color neon = kNeon[size_t(random.Range(0, int(kNeon.size())))];
    Box(x + 0.012f, ground, w - 0.024f, floor * 0.72f, kLit, 0.005f);
    for (float stripe = x + 0.004f; stripe < x + w - 0.02f; stripe += 0.034f) {
      Box(stripe, ground + floor * 0.62f, 0.017f, 0.03f, neon, 0.003f);
      Box(stripe + 0.017f, ground + floor * 0.62f, 0.017f, 0.03f, kFoam, 0.003f);
    }
    Box(x + w * 0.2f, ground + floor * 0.62f + 0.045f, w * 0.6f, 0.012f, neon.WithAlpha(0.35f), 0.006f,
        0.012f);
    Box(x + w * 0.2f, ground + floor * 0.62f + 0.048f, w * 0.6f, 0.006f, neon, 0.003f);
  }

  // The trunk bends with the square of the height: with a lean of 0.05 it is 0.0125 aside halfway
  // up and 0.05 at the top. After the loop, last is the crown where the leaves begin.
  void Palm(float x, float h, float lean) const {
    Vec2 last{x, kRoad + 0.01f};
    for (int i = 1; i <= 6; ++i) {
      float t = float(i) / 6, half = 0.0085f - 0.004f * t;
      Vec2 next{x + lean * t * t, kRoad + 0.01f + h * t};
      Shape({{{last.x - half, last.y}, kTrunk},
             {{last.x + half, last.y}, kTrunk},
             {{next.x + half, next.y}, kTrunk},
             {{next.x - half, next.y}, kTrunk}});
      last = next;
    }
    // The place enters the phase, so palms do not sway in step. Only top and tip get the sway; the
    // root of a leaf stays on the trunk.
    float sway = 0.012f * std::sin(time * 0.9f + x * 9);
    constexpr float kReach[] = {-1, 1, -0.92f, 0.92f, -0.55f, 0.55f},
                    kRise[] = {0.02f, 0.02f, 0.3f, 0.3f, 0.6f, 0.6f};
    for (int leaf = 0; leaf < 6; ++leaf) {  // each bends over and hangs down
      Color color = Color::Lerp(kLeaf, kHorizon, leaf % 3 == 0 ? 0.04f : 0.15f);
      Vec2 top{last.x + kReach[leaf] * h * 0.28f + sway, last.y + kRise[leaf] * h * 0.34f + 0.02f};
      Vec2 tip{last.x + kReach[leaf] * h * 0.5f + sway, last.y + (kRise[leaf] - 0.42f) * h * 0.4f};
      Vec2 from = last;
      for (int i = 1; i <= 8; ++i) {
        float t = float(i) / 8, u = 1 - t;
        // A quadratic curve from the crown to the tip, pulled towards top, in eight pieces.
        Vec2 to = last * (u * u) + top * (2 * u * t) + tip * (t * t);
        // A piece starts as thick as the one before it ended, because t - 0.125 is the previous t.
        // The last one ends at 0, in a point.
        float thin = 0.017f * std::sin(3.1f * (t - 0.125f)) + 0.003f,
              thinTo = i == 8 ? 0 : 0.017f * std::sin(3.1f * t) + 0.003f;
        Shape({{{from.x, from.y - thin}, color},
               {{to.x, to.y - thinTo}, color},
               {{to.x, to.y + thinTo * 0.4f}, color},
               {{from.x, from.y + thin * 0.4f}, color}});
        from = to;
      }
    }
  }

  void Street() const {
    Box(0, 0, width, kRoad, kAsphalt);
    Box(0, kRoad - 0.012f, width, 0.03f, kPavement);
    Box(0, kRoad - 0.016f, width, 0.006f, Color::Lerp(kPavement, kFoam, 0.4f));
    for (float x = 0.02f; x < width; x += 0.16f) {
      // x + 0.04 is the middle of a dash; dashes within 0.48 of the picture's middle are left out.
      if (std::fabs(x + 0.04f - width / 2) > 0.48f)
        Box(x, 0.074f, 0.08f, 0.006f, kMarking.WithAlpha(0.7f), 0.003f);
    }
  }

  // x is the middle of the car. d mirrors the lights and sets the cabin back by 0.008. The body
  // comes after the cabin and the glass to cover their lower edges, and the wheels come last.
  void Car(float x, float y, Color color, bool toTheRight) const {
    float d = toTheRight ? 1.0f : -1.0f;
    Color glass = Color::Lerp(kSkyTop, kHorizon, 0.35f);
    Box(x - 0.085f, y - 0.012f, 0.17f, 0.014f, kDark.WithAlpha(0.45f), 0.007f, 0.01f);
    Box(x - 0.05f - d * 0.008f, y + 0.04f, 0.1f, 0.045f, Color::Lerp(color, kDark, 0.12f), 0.02f);
    Box(x - 0.041f - d * 0.008f, y + 0.046f, 0.038f, 0.029f, glass, 0.008f);
    Box(x + 0.003f - d * 0.008f, y + 0.046f, 0.038f, 0.029f, glass, 0.008f);
    Box(x - 0.08f, y + 0.008f, 0.16f, 0.045f, color, 0.018f);
    Box(x + d * 0.074f - 0.006f, y + 0.028f, 0.012f, 0.013f, kLit, 0.005f);
    Box(x - d * 0.076f - 0.004f, y + 0.028f, 0.008f, 0.013f, Color::Hex(0xE23D3D), 0.003f);
    for (float wheel : {-0.045f, 0.045f}) {
      Disc(x + wheel, y + 0.008f, 0.019f, kDark);
      Disc(x + wheel, y + 0.008f, 0.009f, kPavement);
    }
  }
};

void TitlePicture::Draw(engine::Painter& painter, Rect area) {
  Brush brush{painter, area, area.width / area.height, engine::TheClock().UnscaledTime()};
  // The seed repeats the town for the same format. A wider picture lets FarTown draw more numbers,
  // which changes what the houses get.
  engine::Rng random(7);  // the same town every time
  float w = brush.width;
  brush.Sky();
  brush.FarTown(random);
  brush.Sea();
  brush.Street();
  // Houses frame the bay; the middle stays free for the title.
  brush.House(random, w * 0.5f - 0.66f, 0.15f, 0.27f, 3);
  brush.House(random, w * 0.5f - 0.86f, 0.2f, 0.46f, 5);
  // At 16:9 half the width is about 0.89, so this house, from -1.13 to -0.88, is almost wholly
  // outside; it fills wider pictures.
  brush.House(random, w * 0.5f - 1.13f, 0.25f, 0.36f, 4);
  brush.House(random, w * 0.5f + 0.5f, 0.16f, 0.3f, 3);
  brush.House(random, w * 0.5f + 0.67f, 0.2f, 0.4f, 4);
  brush.House(random, w * 0.5f + 0.88f, 0.25f, 0.52f, 6);
  // After the houses, because the leaves reach half the palm's height to the side and hang before
  // the walls.
  brush.Palm(w * 0.5f - 0.47f, 0.33f, 0.05f);
  brush.Palm(w * 0.5f - 0.36f, 0.24f, -0.03f);
  brush.Palm(w * 0.5f + 0.4f, 0.3f, -0.05f);
  // Parked before the houses: the middle of the road belongs to the bar.
  brush.Car(w * 0.5f - 0.98f, 0.105f, kCars[0], true);
  brush.Car(w * 0.5f + 0.6f, 0.105f, kCars[1], false);
  brush.Car(w * 0.5f + 0.98f, 0.105f, kCars[2], false);
}

}  // namespace core
