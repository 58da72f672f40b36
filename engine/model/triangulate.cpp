// Polygons into triangles by cutting ears; holes are joined to the outline by a slit first.

#include "engine/model/mesh_builder.h"

namespace engine {
namespace {

float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

float Area(const Outline& outline) {
  float area = 0;
  for (size_t i = 0; i < outline.size(); ++i) {
    Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
    area += a.x * b.y - b.x * a.y;
  }
  return area * 0.5f;
}

bool Inside(Vec2 a, Vec2 b, Vec2 c, Vec2 p) {
  return Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0;
}

// Where a slit to the hole's rightmost corner may start.
size_t BridgeFrom(const std::vector<uint32_t>& ring, const std::vector<Vec2>& points, Vec2 corner) {
  size_t best = ring.size();
  float nearest = 1e30f;
  for (size_t i = 0; i < ring.size(); ++i) {
    Vec2 a = points[ring[i]], b = points[ring[(i + 1) % ring.size()]];
    if ((a.y > corner.y) == (b.y > corner.y)) continue;
    float x = a.x + (corner.y - a.y) * (b.x - a.x) / (b.y - a.y);
    if (x < corner.x || x >= nearest) continue;
    nearest = x;
    best = a.x > b.x ? i : (i + 1) % ring.size();
  }
  if (best == ring.size()) return 0;
  // A corner inside the triangle of view hides the one found: take the one closest to the ray.
  Vec2 hit(nearest, corner.y), end = points[ring[best]];
  bool below = end.y < corner.y;
  Vec2 a = corner, b = below ? end : hit, c = below ? hit : end;
  float flattest = 1e30f;
  size_t found = best;
  for (size_t i = 0; i < ring.size(); ++i) {
    Vec2 p = points[ring[i]];
    if (p == end || p.x <= corner.x || !Inside(a, b, c, p)) continue;
    float slope = std::fabs(p.y - corner.y) / (p.x - corner.x);
    if (slope < flattest) {
      flattest = slope;
      found = i;
    }
  }
  return found;
}

}  // namespace

std::vector<uint32_t> Triangulate(const Outline& outline, const std::vector<Outline>& holes) {
  std::vector<Vec2> points = outline;
  std::vector<uint32_t> ring(outline.size());
  for (size_t i = 0; i < ring.size(); ++i) ring[i] = uint32_t(i);
  if (Area(outline) < 0) std::reverse(ring.begin(), ring.end());

  struct Hole {
    std::vector<uint32_t> ring;
    float right;
  };
  std::vector<Hole> cuts;
  for (const Outline& hole : holes) {
    if (hole.size() < 3) continue;
    Hole cut;
    size_t start = 0;
    for (size_t i = 0; i < hole.size(); ++i) {
      cut.ring.push_back(uint32_t(points.size() + i));
      if (hole[i].x > hole[start].x) start = i;
    }
    cut.right = hole[start].x;
    std::rotate(cut.ring.begin(), cut.ring.begin() + long(start), cut.ring.end());
    if (Area(hole) > 0) std::reverse(cut.ring.begin() + 1, cut.ring.end());
    points.insert(points.end(), hole.begin(), hole.end());
    cuts.push_back(std::move(cut));
  }
  std::sort(cuts.begin(), cuts.end(), [](const Hole& a, const Hole& b) { return a.right > b.right; });
  for (Hole& cut : cuts) {
    size_t from = BridgeFrom(ring, points, points[cut.ring[0]]);
    std::vector<uint32_t> slit = cut.ring;
    slit.push_back(cut.ring[0]);
    slit.push_back(ring[from]);
    ring.insert(ring.begin() + long(from) + 1, slit.begin(), slit.end());
  }

  std::vector<uint32_t> triangles;
  size_t i = 0, misses = 0;
  while (ring.size() > 3 && misses <= ring.size()) {
    size_t count = ring.size();
    uint32_t a = ring[(i + count - 1) % count], b = ring[i % count], c = ring[(i + 1) % count];
    Vec2 pa = points[a], pb = points[b], pc = points[c];
    bool ear = Turn(pa, pb, pc) > 0;
    for (size_t k = 0; ear && k < count; ++k) {
      Vec2 p = points[ring[k]];
      if (!(p == pa) && !(p == pb) && !(p == pc) && Inside(pa, pb, pc, p)) ear = false;
    }
    // Corners in one line go without a triangle; when nothing is left but crossings, cut anyway.
    if (ear || std::fabs(Turn(pa, pb, pc)) < 1e-9f || misses == count) {
      if (std::fabs(Turn(pa, pb, pc)) >= 1e-9f) triangles.insert(triangles.end(), {a, b, c});
      ring.erase(ring.begin() + long(i % count));
      misses = 0;
      if (i >= ring.size()) i = 0;
    } else {
      i = (i + 1) % count;
      ++misses;
    }
  }
  if (ring.size() == 3) triangles.insert(triangles.end(), {ring[0], ring[1], ring[2]});
  return triangles;
}

Outline Inset(const Outline& outline, float distance) {
  Outline result;
  size_t count = outline.size();
  if (Area(outline) < 0) distance = -distance;
  for (size_t i = 0; i < count; ++i) {
    Vec2 before = (outline[i] - outline[(i + count - 1) % count]).Normalized();
    Vec2 after = (outline[(i + 1) % count] - outline[i]).Normalized();
    Vec2 in1(-before.y, before.x), in2(-after.y, after.x), middle = (in1 + in2).Normalized();
    float reach = std::max(0.35f, Vec2::Dot(middle, in1));  // very sharp corners are cut short
    result.push_back(outline[i] + middle * (distance / reach));
  }
  return result;
}

}  // namespace engine
