/*
 * Skins a boat from a row of cross sections. Hull goes over neighbouring pairs and lays the outer
 * sides, rim, inner sides, deck and bottom between them, then closes the stern from outside and
 * inside. The bow gets no end wall, so it closes only if the last section narrows to nothing.
 * Foredeck lays a separate roof over a run of such sections. Both expect them in order of rising
 * z.
 */
#include "game/vehicles/model/hull.h"

namespace vehicles {

using engine::Surface;
using engine::Vec3;

void Hull(engine::MeshBuilder& b, const std::vector<HullSection>& sections, uint32_t color, uint32_t deck,
          float sunk) {
  constexpr float board = 0.06f;  // thickness of the rim
  auto quad = [&](Vec3 a, Vec3 c, Vec3 d, Vec3 e, Vec3 out) {
    Vec3 normal = Vec3::Cross(c - a, e - a);
    // Where a and c fall together, as at a stern without width at its rim, the first triangle is
    // empty, so the other half gives the normal.
    if (normal.SqrLength() < 1e-10f) normal = Vec3::Cross(d - a, e - a);
    normal = normal.Normalized();
    if (Vec3::Dot(normal, out) < 0) normal = -normal;
    b.Quad(b.Point(a, normal), b.Point(c, normal), b.Point(d, normal), b.Point(e, normal));
  };
  auto paint = [&](uint32_t rgb) {
    // Colour 0 stands for the tint.
    if (rgb) {
      b.Paint(rgb, Surface::Paint);
    } else {
      b.PaintWithTint();
    }
  };
  auto floorOf = [&](const HullSection& s) {  // its half width: the sides slant inwards
    // Needs a rim above the keel. With top 1, bottom 0.6, rim 0.8, keel 0 and sunk 0.4, the deck
    // lies halfway down, where the half width is 0.8; less the board that leaves 0.74.
    return std::max(0.0f, engine::Lerp(s.top, s.bottom, sunk / (s.rim - s.keel)) - board);
  };
  for (size_t i = 0; i + 1 < sections.size(); ++i) {
    const HullSection &s = sections[i], &t = sections[i + 1];
    float in = std::max(0.0f, s.top - board), next = std::max(0.0f, t.top - board);
    float floor = floorOf(s), nextFloor = floorOf(t);
    for (float side : {-1.0f, 1.0f}) {
      paint(color);
      quad({side * s.top, s.rim, s.z}, {side * t.top, t.rim, t.z}, {side * t.bottom, t.keel, t.z},
           {side * s.bottom, s.keel, s.z}, {side, -0.2f, 0});
      b.Paint(0xF7F3E8);
      quad({side * s.top, s.rim, s.z}, {side * t.top, t.rim, t.z}, {side * next, t.rim, t.z},
           {side * in, s.rim, s.z}, {0, 1, 0});
      quad({side * in, s.rim, s.z}, {side * next, t.rim, t.z}, {side * nextFloor, t.rim - sunk, t.z},
           {side * floor, s.rim - sunk, s.z}, {-side, 0, 0});
    }
    b.Paint(deck);
    quad({-floor, s.rim - sunk, s.z}, {-nextFloor, t.rim - sunk, t.z}, {nextFloor, t.rim - sunk, t.z},
         {floor, s.rim - sunk, s.z}, {0, 1, 0});
    paint(color);
    quad({-s.bottom, s.keel, s.z}, {-t.bottom, t.keel, t.z}, {t.bottom, t.keel, t.z}, {s.bottom, s.keel, s.z},
         {0, -1, 0});
  }
  const HullSection& stern = sections.front();
  // Still in the hull's colour, which the loop set last.
  quad({-stern.top, stern.rim, stern.z}, {stern.top, stern.rim, stern.z}, {stern.bottom, stern.keel, stern.z},
       {-stern.bottom, stern.keel, stern.z}, {0, 0, -1});
  b.Paint(0xF7F3E8);
  // 1 cm ahead of the outer wall, so that the two don't share a plane.
  float floor = floorOf(stern), inside = stern.z + 0.01f;
  quad({-stern.top, stern.rim, inside}, {stern.top, stern.rim, inside}, {floor, stern.rim - sunk, inside},
       {-floor, stern.rim - sunk, inside}, {0, 0, 1});
}

void Foredeck(engine::MeshBuilder& b, std::span<const HullSection> sections, uint32_t color) {
  // The lift keeps it off the rim's own plane. The ridge rises by a tenth of the half width, so it
  // runs out flat where the bow comes to a point.
  constexpr float lift = 0.01f, arch = 0.1f;
  b.Paint(color, Surface::Paint);
  for (size_t i = 0; i + 1 < sections.size(); ++i) {
    for (float side : {-1.0f, 1.0f}) {
      auto edge = [&](const HullSection& s) {
        return b.Point({side * s.top, s.rim + lift, s.z}, Vec3(side * 0.25f, 1, 0).Normalized());
      };
      auto ridge = [&](const HullSection& s) {
        return b.Point({0, s.rim + lift + s.top * arch, s.z}, Vec3::Up());
      };
      uint32_t corners[] = {ridge(sections[i]), edge(sections[i]), edge(sections[i + 1]),
                            ridge(sections[i + 1])};
      b.Quad(corners[0], corners[1], corners[2], corners[3]);
    }
  }
}

}  // namespace vehicles
