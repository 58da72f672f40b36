// Trees, palms, hedges and flowers.

#include "game/world/models/draft.h"

namespace world {
namespace {

// Builds trees, bushes, hedges, flowers and a rock as meshes in p.b, at three levels of detail:
// near, far and the one between. Oak, Birch and StreetTree put a Crown on a Trunk, and Crown grows
// its leaves on a list of lumps, ellipsoids given by centre and radii. The order's variant picks
// colours and proportions. Where a shape calls Post or Touch it does so at every level, whatever
// detail is shown. Random numbers come from the builder's own generator, so an added draw shifts
// those after it.
struct Lump {
  Vec3 center, radii;
};

// A crown is a few lumps under a coat of leaves that lie on them like scales, darker below and lighter on top.
void Crown(Prop& p, const std::vector<Lump>& lumps, const uint32_t (&greens)[3], float leaf, int leaves) {
  // Low and high start beyond the reach of a lump, so the list must not be empty. Area sums the
  // weights by which the leaves are shared out below.
  float low = 1e9f, high = -1e9f, area = 0;
  for (const Lump& lump : lumps) {
    low = std::min(low, lump.center.y - lump.radii.y), high = std::max(high, lump.center.y + lump.radii.y);
    area += lump.radii.x * lump.radii.y;
  }
  if (p.IsFar()) {
    engine::Bounds bounds;
    for (const Lump& lump : lumps) bounds.Add(lump.center - lump.radii), bounds.Add(lump.center + lump.radii);
    p.b.Paint(greens[0], Surface::Leaf);
    p.b.Blob(bounds.Center(), bounds.Size() * 0.48f, 0, 0.1f, 0.4f);
    return;
  }
  for (size_t i = 0; i < lumps.size(); ++i) {
    // Under the leaves the lumps are dark.
    float up = (lumps[i].center.y - low) / (high - low);
    uint32_t green = Blend(greens[2], greens[1], up);
    p.b.Paint(p.IsNear() ? Blend(Blend(green, greens[2], 0.5f), kDark, 0.18f) : green, Surface::Leaf);
    // Near, the blob shrinks to 94 percent, so that the leaves, which are set on the full radii,
    // stand clear of it.
    p.b.Blob(lumps[i].center, lumps[i].radii * (p.IsNear() ? 0.94f : 1.0f), p.IsNear() || i == 0, 0.08f,
             p.IsNear() ? 0 : 0.45f);
  }
  if (!p.IsNear()) return;
  for (const Lump& lump : lumps) {
    // A bush has the weights 0.45 and 0.21, so of 130 leaves its lumps get 88 and 41; fractions
    // are cut off.
    int count = int(float(leaves) * lump.radii.x * lump.radii.y / area);
    for (int i = 0; i < count; ++i) {
      // Points spread evenly over a ball.
      float y = 1 - 2 * (float(i) + 0.5f) / float(count), angle = float(i) * 2.39996f,
            r = std::sqrt(1 - y * y);
      // As r squared is 1 - y squared, d has length 1. From point to point y sinks by equal steps
      // and the angle turns by about 137.5 degrees, so the points do not line up. The radii then
      // stretch the ball to the lump.
      Vec3 d(std::cos(angle) * r, y, std::sin(angle) * r), at = lump.center + d * lump.radii;
      bool inside = false;
      for (const Lump& other : lumps) {
        Vec3 from = at - other.center;
        Vec3 part(from.x / other.radii.x, from.y / other.radii.y, from.z / other.radii.z);
        // Measured in the other lump's radii, 1 would be its surface. The squared limit of 0.8 is
        // about 0.89 of the radius, so leaves just under the surface stay and cover the seam.
        inside |= &other != &lump && part.SqrLength() < 0.8f;
      }
      if (inside) continue;
      // Dividing by the radii gives the true normal of the ellipsoid; d itself would be off
      // wherever the radii differ.
      Vec3 out = Vec3(d.x / lump.radii.x, d.y / lump.radii.y, d.z / lump.radii.z).Normalized();
      Vec3 down =
          Vec3::ProjectOnPlane(Vec3(p.b.random.Range(-0.6f, 0.6f), -1, p.b.random.Range(-0.6f, 0.6f)), out);
      // Where out runs almost along the slanted down, nothing is left to normalise. Out is then
      // mostly vertical and cannot lie along Right, so the cross product gives a usable tangent.
      if (down.SqrLength() < 0.01f) down = Vec3::Cross(out, Vec3::Right());
      down = down.Normalized();
      Vec3 side = Vec3::Cross(out, down);
      float size = leaf * p.b.random.Range(0.8f, 1.25f), up = engine::Clamp01((at.y - low) / (high - low));
      // The random shift breaks up the bands of colour, and the clamp keeps the blend between its
      // two ends.
      uint32_t green = Blend(greens[2], greens[p.b.random.Chance(0.5f) ? 1 : 0],
                             engine::Clamp01(up * 1.1f + p.b.random.Range(-0.2f, 0.2f)));
      p.b.Paint(green, Surface::Leaf);
      Vec3 normal = (out + Vec3(0, 0.25f, 0) + down * -0.2f).Normalized();
      // The root sinks a little into the surface and the tip stands off by 0.3 of the size, which
      // lets it pass over the leaf below.
      uint32_t root = p.b.Point(at - down * size * 0.55f - out * 0.04f, normal);
      uint32_t tip = p.b.Point(at + down * size * 0.6f + out * size * 0.3f, normal);
      uint32_t left = p.b.Point(at - side * size * 0.42f, (normal - side * 0.35f).Normalized());
      uint32_t right = p.b.Point(at + side * size * 0.42f, (normal + side * 0.35f).Normalized());
      p.b.Triangle(root, left, tip);
      p.b.Triangle(root, tip, right);
    }
  }
}

void Trunk(Prop& p, uint32_t color, float height, float radius, bool branches = true) {
  if (p.IsFar()) {
    p.b.Paint(color);
    p.b.Rod({0, 0, 0}, {0, height, 0}, radius, radius, 3);
    return;
  }
  p.b.Paint(color);
  int n = p.Round(8);
  p.b.Tube({{0, 0, 0}, {0, 0.35f, 0}, {0.05f, height * 0.6f, 0.03f}, {0.1f, height, 0.05f}},
           {radius * 1.5f, radius, radius * 0.8f, radius * 0.6f}, n, false);
  if (!branches || !p.IsNear()) return;
  // With the oak's height of 3 the two branches end at 3.45 and 3.6, inside the crown's side
  // lumps, so their ends stay hidden.
  p.b.Rod({0.04f, height * 0.72f, 0}, {0.8f, height * 1.15f, 0.2f}, radius * 0.45f, radius * 0.25f, 5);
  p.b.Rod({0.04f, height * 0.76f, 0}, {-0.7f, height * 1.2f, -0.25f}, radius * 0.45f, radius * 0.25f, 5);
}

// The order counts: middle tone, lightest, darkest. Crown takes index 2 for its foot and blends
// towards the others higher up.
constexpr uint32_t kOak[3] = {0x6DB35C, 0x8CC65A, 0x3F8F5A}, kLime[3] = {0x8DBF55, 0xB2D566, 0x5FA35B},
                   kBlossom[3] = {0xF2A9BE, 0xF9CFD8, 0xD97F9C}, kFir[3] = {0x3F8F6E, 0x5BA77B, 0x2F7262};

void Oak(Prop& p, const uint32_t (&greens)[3], uint32_t bark) {
  Trunk(p, bark, 3, 0.2f);
  Crown(p,
        {{{0, 4.5f, 0}, {1.7f, 1.45f, 1.7f}},
         {{1.05f, 3.8f, 0.4f}, {1.2f, 0.95f, 1.2f}},
         {{-1.0f, 3.85f, -0.35f}, {1.25f, 1, 1.2f}},
         {{0.1f, 5.6f, 0.15f}, {1.15f, 0.95f, 1.15f}}},
        greens, 0.5f, 240);
}

// One walks below its lowest twigs.
void Fir(Prop& p) {
  p.b.Paint(kDarkWood);
  p.b.Rod({0, 0, 0}, {0, 3.6f, 0}, 0.2f, 0.15f, p.Round(8));
  int skirts = p.IsNear() ? 6 : p.IsFar() ? 1 : 3, points = p.IsNear() ? 11 : p.IsFar() ? 4 : 7;
  for (int i = 0; i < skirts; ++i) {
    float t = float(i) / float(skirts), radius = engine::LerpUnclamped(1.7f, 0.5f, t);
    // The height of a skirt makes up for their number: six skirts end at 6 + 1.6 = 7.6, three at
    // 5.4 + 2.3 = 7.7 and the single far one at 3 + 4.6 = 7.6, so the tree keeps its size between
    // levels.
    float low = 3 + t * 3.6f, top = low + (p.IsFar() ? 4.6f : 4.2f / float(skirts) + 0.9f);
    p.b.Paint(Blend(kFir[2], kFir[1], t), Surface::Leaf);
    // A star of hanging twigs, closed from below.
    Vec3 tip(0, top, 0), under(0, low + 0.35f, 0);
    for (int k = 0; k < points * 2; ++k) {
      // Even corners are the long points; odd ones lie further in and 0.22 higher. The last
      // corner, points * 2, is a full turn on and meets corner 0 again. The 0.7 per skirt keeps
      // the points of neighbours from lining up.
      auto at = [&](int corner) {
        float angle = (float(corner) + float(i) * 0.7f) * engine::kPi / float(points),
              r = corner & 1 ? radius * 0.72f : radius;
        return Vec3(std::cos(angle) * r, low + (corner & 1 ? 0.22f : 0.0f), std::sin(angle) * r);
      };
      Vec3 a = at(k), c = at(k + 1), out = ((a + c).Flat().Normalized() + Vec3(0, 0.55f, 0)).Normalized();
      p.b.Triangle(p.b.Point(a, out), p.b.Point(c, out), p.b.Point(tip, out));
      if (!p.IsFar()) {
        Vec3 down = Vec3(out.x * 0.4f, -1, out.z * 0.4f).Normalized();
        p.b.Triangle(p.b.Point(a, down), p.b.Point(c, down), p.b.Point(under, down));
      }
    }
  }
}

void Birch(Prop& p) {
  p.BreaksAs("young tree");
  Trunk(p, 0xEFEADC, 4, 0.14f, false);
  if (p.IsNear()) {
    p.b.Paint(kDark);
    for (int i = 0; i < 7; ++i) {
      float angle = float(i) * 2.1f, y = 0.5f + 0.45f * float(i);
      // Yaw takes degrees, hence the rough 57 per radian. The marks move sideways and inwards with
      // the height, to follow the lean and taper of the trunk.
      auto place = p.b.At({0.015f * float(i), y, 0}, Quat::Yaw(angle * 57));
      p.b.Panel({-0.06f, 0, 0.148f - 0.006f * float(i)}, {0.12f, 0, 0}, {0, 0.05f, 0}, {0, 0, 1});
    }
  }
  Crown(p,
        {{{0.1f, 3.9f, 0}, {1.15f, 1.1f, 1.15f}},
         {{0.05f, 5.2f, 0.1f}, {1.0f, 1.2f, 1.0f}},
         {{0.1f, 6.4f, 0}, {0.6f, 0.9f, 0.6f}}},
        kLime, 0.36f, 230);
}

void Tree(Prop& p) {
  switch (p.order.variant % 5) {
    case 0:
      Oak(p, kOak, 0x8A6244);
      break;
    case 1:
      Birch(p);
      break;
    case 2:
      Fir(p);
      break;
    case 3:
      Oak(p, kLime, 0x9A7250);
      break;
    default:
      Oak(p, kBlossom, 0x7A5648);
      break;
  }
  p.Post(0.22f, 3);
}

// Trimmed, and with an iron grate round the foot.
void StreetTree(Prop& p) {
  p.BreaksAs("young tree");
  int variant = p.order.variant % 3;
  Trunk(p, 0x8A6244, 2.9f, 0.13f, false);
  if (variant == 0) {
    Crown(p, {{{0.05f, 4.2f, 0}, {1.45f, 1.35f, 1.45f}}, {{0, 5.1f, 0}, {1.05f, 0.9f, 1.05f}}}, kOak, 0.42f,
          190);
  } else if (variant == 1) {
    Crown(p, {{{0.05f, 3.9f, 0}, {1.2f, 1.2f, 1.2f}}, {{0, 5.2f, 0}, {0.95f, 1.3f, 0.95f}}}, kLime, 0.38f,
          200);
  } else {
    Crown(p,
          {{{0.5f, 4, 0.1f}, {1.15f, 0.95f, 1.1f}},
           {{-0.5f, 4.2f, -0.1f}, {1.15f, 1, 1.1f}},
           {{0, 5, 0}, {1.1f, 0.9f, 1.1f}}},
          kOak, 0.42f, 200);
  }
  if (p.IsNear()) {
    p.b.Paint(0x6B5A4C);
    p.b.Panel({-0.55f, 0.012f, -0.55f}, {1.1f, 0, 0}, {0, 0, 1.1f}, {0, 1, 0});
    p.b.Paint(kMetal);
    for (int i = 0; i < 4; ++i) {
      auto turn = p.b.At({}, float(i) * 90);
      // A bar is 1.2 long and its outer edge lies at 0.6, so four quarter turns close the square
      // at its corners.
      p.b.Bar({0, 0.03f, 0.55f}, {1.2f, 0.06f, 0.1f});
      p.b.Rod({0.24f, 0, 0.24f}, {0.2f, 1.3f, 0.2f}, 0.02f, 0.02f, 3);
    }
  }
  p.Post(0.16f, 3);
}

void Palm(Prop& p) {
  p.BreaksAs("palm");
  int variant = p.order.variant % 3;
  float bend = variant == 0 ? 0.022f : variant == 1 ? 0.04f : 0.008f, step = variant == 2 ? 0.85f : 0.72f;
  const int rings = 9;
  std::vector<Vec3> path{{}};
  // The sideways step grows with i, so the trunk curves. For variant 1 it ends 0.45 + 0.04 * 36 =
  // 1.89 aside and 6.48 up.
  for (int i = 0; i < rings; ++i) path.push_back(path.back() + Vec3(0.05f + bend * float(i), step, 0));
  if (p.IsNear()) {
    for (int i = 0; i < rings; ++i) {
      float r = 0.2f * std::pow(0.945f, float(i));
      p.b.Paint(i & 1 ? 0xA67B55 : 0x97694A);
      auto along = p.b.Along(path[size_t(i)], path[size_t(i) + 1]);
      p.b.Turned({{r * 0.82f, -0.02f}, {r * 1.08f, step * 0.9f}, {r * 0.78f, step * 1.02f}}, 7);
    }
    p.b.Paint(0x7A5338);
    for (int i = 0; i < 4; ++i) {
      p.b.Ball(path.back() + Vec3(std::cos(float(i) * 1.6f) * 0.2f, -0.14f, std::sin(float(i) * 1.6f) * 0.2f),
               {0.14f, 0.15f, 0.14f}, 5);
    }
  } else {
    p.b.Paint(0xA67B55);
    p.b.Tube({path[0], path[rings / 2], path[rings]}, {0.2f, 0.16f, 0.12f}, p.IsFar() ? 3 : 5, false);
  }
  int leaves = p.IsNear() ? 11 : p.IsFar() ? 4 : 8;
  for (int i = 0; i < leaves; ++i) {
    float angle = float(i) * 2 * engine::kPi / float(leaves) + 0.2f * float(i % 3);
    bool high = i & 1;
    p.b.Paint(high ? 0x6CB054 : 0x478B52, Surface::Leaf);
    p.b.Leaf(path.back(), {std::cos(angle), 0, std::sin(angle)}, high ? 3.2f : 2.8f, p.IsFar() ? 0.55f : 0.5f,
             high ? 1.1f : 0.5f, 2,
             p.IsNear()  ? 6
             : p.IsFar() ? 2
                         : 3,
             p.IsNear());
  }
  p.Post(0.2f, 6);
}

// Four metres of it. A car goes through it.
void Hedge(Prop& p) {
  p.BreaksAs("hedge");
  p.b.Paint(p.IsNear() ? 0x4B8F57 : 0x5FA35B, Surface::Leaf);
  p.Box({0, 0.6f, 0}, {4.05f, 1.2f, 0.85f}, 0.14f);
  for (int i = 0; i < 110 && p.IsNear(); ++i) {
    // Scales on the top and the two long sides.
    int face = i % 5;
    // x runs evenly from -1.98 to 1.98. Both y and z are drawn for every scale, though it uses
    // just one of them.
    float x = (float(i) + 0.5f) / 110 * 4 - 2, y = p.b.random.Range(0.15f, 1.1f),
          z = p.b.random.Range(-0.4f, 0.4f);
    // Of five scales one lies on top and two on each long side: faces 1 and 3 look to +z, 2 and 4
    // to -z.
    Vec3 out = face == 0 ? Vec3(0, 1, 0) : Vec3(0, 0, face & 1 ? 1.0f : -1.0f);
    Vec3 at = face == 0 ? Vec3(x, 1.2f, z) : Vec3(x, y, out.z * 0.42f),
         down = face == 0 ? Vec3(0, 0, 1) : Vec3(0, -1, 0);
    Vec3 side = Vec3::Cross(out, down);
    float size = p.b.random.Range(0.17f, 0.26f);
    p.b.Paint(kLeaves[i % 3], Surface::Leaf);
    Vec3 normal = (out + Vec3(0, 0.3f, 0)).Normalized();
    p.b.Quad(p.b.Point(at - down * size, normal), p.b.Point(at - side * size * 0.7f, normal),
             p.b.Point(at + down * size + out * 0.1f, normal), p.b.Point(at + side * size * 0.7f, normal));
  }
  p.Touch({0, 0.6f, 0}, {4, 1.2f, 0.85f});
}

void Flowers(Prop& p, Vec3 from, Vec3 to, int count, float size) {
  constexpr uint32_t colors[] = {0xE4572E, 0xFFC531, 0xF08CA0, 0xF7F3E8, 0x9A7BC4};
  // Further off a third is left, rounded down: 7 become 2, 3 become 1 and 1 becomes none. With
  // none the loop does not run, so t is not divided by 0.
  int shown = p.IsNear() ? count : count / 3;
  for (int i = 0; i < shown; ++i) {
    float t = (float(i) + 0.5f) / float(shown);
    Vec3 at = from + (to - from) * t + Vec3(0, 0, (i & 1 ? 1.0f : -1.0f) * size * 0.5f);
    float grow = p.IsNear() ? 1 : 1.6f;
    p.b.Paint(kLeaves[i % 3], Surface::Leaf);
    p.b.Blob(at, Vec3(size, size * 0.8f, size) * grow, 0, 0.12f, 0.4f);
    if (!p.IsNear()) continue;
    p.b.Paint(colors[(i + p.order.variant) % 5], Surface::Leaf);
    for (int k = 0; k < 4; ++k) {
      float angle = float(k) * 1.57f + float(i);
      Vec3 head = at + Vec3(std::cos(angle) * size * 0.5f, size * 0.75f, std::sin(angle) * size * 0.5f);
      auto place = p.b.At(head);
      p.b.Turned({{size * 0.3f, 0}, {0, size * 0.14f}}, 5);
    }
  }
}

void Planter(Prop& p) {
  p.BreaksAs("planter");
  p.b.Paint(kStone);
  p.Box({0, 0.28f, 0}, {1.7f, 0.56f, 0.62f}, 0.05f);
  Flowers(p, {-0.7f, 0.6f, 0}, {0.7f, 0.6f, 0}, 7, 0.2f);
  p.Touch({0, 0.3f, 0}, {1.7f, 0.6f, 0.62f});
}

void FlowerBed(Prop& p) {
  p.WalkRound({2.6f, 2.6f});
  p.b.Paint(0x7A5A46);
  int n = p.Round(16);
  p.b.Turned({{1.5f, 0}, {1.4f, 0.1f}, {0, 0.22f}}, n);
  for (int ring = 0; ring < 3; ++ring) {
    float r = 1.15f - 0.45f * float(ring);
    for (int i = 0; i < 3; ++i) {
      auto turn = p.b.At({}, float(i) * 120 + float(ring) * 50);
      // The rings have the radii 1.15, 0.7 and 0.25, with three rows each. Near that makes 3 * (3
      // + 3 + 1) = 21 plants; further off it makes 6, and the inner ring is empty.
      Flowers(p, {-r * 0.6f, 0.2f, r * 0.75f}, {r * 0.6f, 0.2f, r * 0.75f}, ring == 2 ? 1 : 3, 0.2f);
    }
  }
}

void Bush(Prop& p) {
  Crown(p, {{{0, 0.5f, 0}, {0.75f, 0.6f, 0.7f}}, {{0.5f, 0.35f, 0.1f}, {0.5f, 0.42f, 0.5f}}},
        p.order.variant % 2 ? kLime : kOak, 0.24f, 130);
}

void Rock(Prop& p) {
  p.b.Paint(p.order.variant % 2 ? 0xA69A8C : 0x9C8F82);
  // Heights go 0.5, 0.75, 1 with the variant, while the tint alternates; the touch box is as tall
  // as this value.
  float tall = 0.5f + 0.25f * float(p.order.variant % 3);
  p.b.Blob({0, tall * 0.45f, 0}, {0.9f, tall, 0.7f}, p.IsNear() ? 1 : 0, 0.25f, 0.9f);
  p.Touch({0, tall * 0.5f, 0}, {1.3f, tall, 1});
}

WORLD_SHAPED_PROP("Tree", Tree, 5);
WORLD_SHAPED_PROP("StreetTree", StreetTree, 3);
WORLD_SHAPED_PROP("Palm", Palm, 3);
WORLD_SHAPED_PROP("Hedge", Hedge, 1);
WORLD_SHAPED_PROP("Planter", Planter, 2);
WORLD_SHAPED_PROP("FlowerBed", FlowerBed, 2);
WORLD_SHAPED_PROP("Bush", Bush, 2);
WORLD_SHAPED_PROP("Rock", Rock, 3);

}  // namespace
}  // namespace world
