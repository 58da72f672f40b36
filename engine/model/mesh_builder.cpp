#include "engine/model/mesh_builder.h"

namespace engine {
namespace {

float& Part(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }
Vec3 Mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

// Turns normals as the place turns surfaces, also when it stretches or mirrors them.
Vec3 PlaceNormal(const Matrix& place, Vec3 n) {
  Vec3 x = place.Column(0), y = place.Column(1), z = place.Column(2);
  Vec3 yz = Vec3::Cross(y, z), turned = yz * n.x + Vec3::Cross(z, x) * n.y + Vec3::Cross(x, y) * n.z;
  return (Vec3::Dot(x, yz) < 0 ? -turned : turned).Normalized();
}

}  // namespace

void MeshBuilder::Paint(uint32_t rgb, Surface surface, int variation) {
  _sample.color[0] = uint8_t(rgb >> 16);
  _sample.color[1] = uint8_t(rgb >> 8);
  _sample.color[2] = uint8_t(rgb);
  _sample.color[3] = 255;
  _sample.surface = uint8_t(surface);
  _sample.random = uint8_t(variation);
}

void MeshBuilder::PaintWithTint(Surface surface, int variation) {
  Paint(0xFFFFFF, surface, variation);
  _sample.color[3] = 0;
}

MeshBuilder::Placement MeshBuilder::Along(Vec3 from, Vec3 to) {
  Vec3 y = (to - from).Normalized();
  Vec3 side = std::fabs(y.y) < 0.98f ? Vec3::Cross(y, Vec3::Up()).Normalized() : Vec3::Right();
  Vec3 z = Vec3::Cross(side, y).Normalized();
  return At(Matrix::FromAxes(Vec3::Cross(y, z), y, z, from));
}

uint32_t MeshBuilder::Point(Vec3 position, Vec3 normal, Vec2 uv) {
  Vertex vertex = _sample;
  vertex.position = _place.Point(position);
  vertex.normal = PlaceNormal(_place, normal);
  vertex.uv = uv;
  _mesh.vertices.push_back(vertex);
  return uint32_t(_mesh.vertices.size() - 1);
}

void MeshBuilder::Triangle(uint32_t a, uint32_t b, uint32_t c) {
  const auto& v = _mesh.vertices;
  Vec3 out = Vec3::Cross(v[b].position - v[a].position, v[c].position - v[a].position);
  if (out.SqrLength() < 1e-14f) return;
  if (Vec3::Dot(out, v[a].normal + v[b].normal + v[c].normal) < 0) std::swap(b, c);
  _mesh.indices.insert(_mesh.indices.end(), {a, b, c});
}

void MeshBuilder::Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  Triangle(a, b, c);
  Triangle(a, c, d);
}

void MeshBuilder::Add(const Mesh& mesh) {
  uint32_t first = uint32_t(_mesh.vertices.size());
  Vec3 x = _place.Column(0);
  bool mirrored = Vec3::Dot(x, Vec3::Cross(_place.Column(1), _place.Column(2))) < 0;
  for (Vertex vertex : mesh.vertices) {
    vertex.position = _place.Point(vertex.position);
    vertex.normal = PlaceNormal(_place, vertex.normal);
    _mesh.vertices.push_back(vertex);
  }
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    uint32_t a = first + mesh.indices[i], b = first + mesh.indices[i + 1], c = first + mesh.indices[i + 2];
    if (mirrored) std::swap(b, c);
    _mesh.indices.insert(_mesh.indices.end(), {a, b, c});
  }
}

void MeshBuilder::Box(Vec3 center, Vec3 size, float bevel, Vec2 top) {
  Vec3 half = size * 0.5f;
  if (bevel < 0) bevel = 0.03f * std::max(size.x, std::max(size.y, size.z));
  bevel = std::min(bevel, std::min(half.x, std::min(half.y, half.z)) * 0.6f);
  // Each corner has one vertex for each of its three sides; the chamfers join them and shade round.
  uint32_t corner[8][3];
  for (int k = 0; k < 8; ++k) {
    Vec3 side(k & 1 ? 1.0f : -1.0f, k & 2 ? 1.0f : -1.0f, k & 4 ? 1.0f : -1.0f);
    for (int axis = 0; axis < 3; ++axis) {
      Vec3 p = side * (half - Vec3(bevel, bevel, bevel)), normal;
      Part(p, axis) = Part(side, axis) * Part(half, axis);
      Part(normal, axis) = Part(side, axis);
      float height = (p.y / half.y + 1) * 0.5f;
      if (axis == 0) normal.y = (1 - top.x) * half.x / (2 * half.y);
      if (axis == 2) normal.y = (1 - top.y) * half.z / (2 * half.y);
      p.x *= LerpUnclamped(1, top.x, height);
      p.z *= LerpUnclamped(1, top.y, height);
      corner[k][axis] = Point(center + p, normal);
    }
  }
  // Normals don't tell which side of a chamfer is outside: below a flat roof they point up.
  const Vec3 middle = _place.Point(center);
  auto face = [&](uint32_t x, uint32_t y, uint32_t z) {
    const auto& v = _mesh.vertices;
    const Vec3 at = v[x].position, out = Vec3::Cross(v[y].position - at, v[z].position - at);
    if (out.SqrLength() < 1e-14f) return;
    if (Vec3::Dot(out, at - middle) < 0) std::swap(y, z);
    _mesh.indices.insert(_mesh.indices.end(), {x, y, z});
  };
  auto quad = [&](uint32_t x, uint32_t y, uint32_t z, uint32_t w) { face(x, y, z), face(x, z, w); };
  for (int axis = 0; axis < 3; ++axis) {
    int u = 1 << ((axis + 1) % 3), w = 1 << ((axis + 2) % 3);
    for (int k : {0, 1 << axis})
      quad(corner[k][axis], corner[k | u][axis], corner[k | u | w][axis], corner[k | w][axis]);
  }
  if (bevel <= 0) return;
  for (int edge = 0; edge < 3; ++edge) {
    int a = (edge + 1) % 3, b = (edge + 2) % 3;
    for (int k = 0; k < 4; ++k) {
      int near = (k & 1 ? 1 << a : 0) | (k & 2 ? 1 << b : 0), far = near | 1 << edge;
      quad(corner[near][a], corner[far][a], corner[far][b], corner[near][b]);
    }
  }
  for (auto& k : corner) face(k[0], k[1], k[2]);
}

void MeshBuilder::Bar(Vec3 center, Vec3 size) {
  Vec3 x(size.x, 0, 0), y(0, size.y, 0), z(0, 0, size.z), low = center - size * 0.5f;
  Panel(low + z, x, y, {0, 0, 1});
  Panel(low, z, y, {-1, 0, 0});
  Panel(low + x, z, y, {1, 0, 0});
  Panel(low + y, x, z, {0, 1, 0});
  Panel(low, x, z, {0, -1, 0});
}

void MeshBuilder::RoundBox(Vec3 center, Vec3 size, float radius, int steps, const Bend& bend) {
  Vec3 half = size * 0.5f;
  radius = std::min(radius, std::min(half.x, std::min(half.y, half.z)));
  steps = std::max(steps, 1);
  int count = 2 * (steps + 1);
  // A row of points runs round one edge, straight on, and round the other.
  auto along = [&](int i, float& side) {
    side = i <= steps ? -1.0f : 1.0f;
    return i <= steps ? -1.0f + float(i) / float(steps) : float(i - steps - 1) / float(steps);
  };
  std::vector<uint32_t> grid(size_t(count * count));
  for (int axis = 0; axis < 3; ++axis) {
    for (float side : {-1.0f, 1.0f}) {
      int u = (axis + 1) % 3, w = (axis + 2) % 3;
      for (int i = 0; i < count; ++i) {
        for (int j = 0; j < count; ++j) {
          Vec3 corner, out;
          Part(corner, axis) = Part(out, axis) = side;
          Part(out, u) = std::tan(along(i, Part(corner, u)) * kPi / 4);
          Part(out, w) = std::tan(along(j, Part(corner, w)) * kPi / 4);
          out = out.Normalized();
          Vec3 p = corner * (half - Vec3(radius, radius, radius)) + out * radius, normal = out;
          if (bend) {
            Vec3 t1 = Vec3::Cross(out, std::fabs(out.y) < 0.9f ? Vec3::Up() : Vec3::Right()).Normalized();
            Vec3 t2 = Vec3::Cross(out, t1), bent = bend(p);
            const float step = 0.002f;
            normal = Vec3::Cross((bend(p + t1 * step) - bent) / step, (bend(p + t2 * step) - bent) / step)
                         .Normalized();
            if (Vec3::Dot(normal, out) < 0) normal = -normal;
            p = bent;
          }
          grid[size_t(i * count + j)] = Point(
              center + p, normal, {(axis == 0 ? p.z / size.z : p.x / size.x) + 0.5f, p.y / size.y + 0.5f});
        }
      }
      for (int i = 0; i + 1 < count; ++i) {
        for (int j = 0; j + 1 < count; ++j) {
          const uint32_t* g = &grid[size_t(i * count + j)];
          Quad(g[0], g[count], g[count + 1], g[1]);
        }
      }
    }
  }
}

void MeshBuilder::Turned(const std::vector<Vec2>& profile, int segments, bool smooth, float from, float to) {
  int steps = int(profile.size()) - 1;
  auto out = [&](int k) {
    Vec2 way = profile[size_t(k) + 1] - profile[size_t(k)];
    return Vec2(way.y, -way.x).Normalized();
  };
  for (int k = 0; k < steps; ++k) {
    Vec2 low = profile[size_t(k)], high = profile[size_t(k) + 1], lowNormal = out(k), highNormal = lowNormal;
    if (smooth) {
      if (k > 0) lowNormal = (lowNormal + out(k - 1)).Normalized();
      if (k + 1 < steps) highNormal = (highNormal + out(k + 1)).Normalized();
      if (low.x < 1e-5f) lowNormal = {0, lowNormal.y < 0 ? -1.0f : 1.0f};
      if (high.x < 1e-5f) highNormal = {0, highNormal.y < 0 ? -1.0f : 1.0f};
    }
    uint32_t lastLow = 0, lastHigh = 0;
    for (int s = 0; s <= segments; ++s) {
      float angle = (from + (to - from) * float(s) / float(segments)) * kDegToRad, c = std::cos(angle),
            n = std::sin(angle);
      uint32_t a = Point({low.x * c, low.y, low.x * n}, {lowNormal.x * c, lowNormal.y, lowNormal.x * n});
      uint32_t b =
          Point({high.x * c, high.y, high.x * n}, {highNormal.x * c, highNormal.y, highNormal.x * n});
      if (s > 0) Quad(lastLow, a, b, lastHigh);
      lastLow = a;
      lastHigh = b;
    }
  }
}

void MeshBuilder::Rod(Vec3 from, Vec3 to, float radius, float endRadius, int segments) {
  auto place = Along(from, to);
  Turned({{radius, 0}, {endRadius, Vec3::Distance(from, to)}}, segments);
}

void MeshBuilder::Capsule(Vec3 from, Vec3 to, float radius, float endRadius, int segments) {
  float length = Vec3::Distance(from, to);
  auto place = Along(from, to);
  Turned({{0, -radius},
          {radius * 0.7f, -radius * 0.7f},
          {radius, 0},
          {endRadius, length},
          {endRadius * 0.7f, length + endRadius * 0.7f},
          {0, length + endRadius}},
         segments, true);
}

void MeshBuilder::Ball(Vec3 center, Vec3 radii, int segments) {
  auto place = At(center, {}, radii);
  std::vector<Vec2> profile;
  int steps = segments / 2;
  for (int i = 0; i <= steps; ++i) {
    float angle = kPi * (float(i) / float(steps) - 0.5f);
    profile.push_back({i == 0 || i == steps ? 0 : std::cos(angle), std::sin(angle)});
  }
  Turned(profile, segments, true);
}

void MeshBuilder::Tube(const std::vector<Vec3>& path, const std::vector<float>& radii, int segments,
                       bool caps) {
  if (path.size() < 2 || radii.empty()) return;
  auto radius = [&](size_t i) { return radii[std::min(i, radii.size() - 1)]; };
  Vec3 side;
  std::vector<uint32_t> last(size_t(segments) + 1), ring(size_t(segments) + 1);
  auto addRing = [&](Vec3 center, Vec3 along, float r, float lean) {
    Vec3 other = Vec3::Cross(along, side);
    for (int s = 0; s <= segments; ++s) {
      float angle = 2 * kPi * float(s) / float(segments);
      Vec3 out = side * std::cos(angle) + other * std::sin(angle);
      ring[size_t(s)] = Point(center + out * r, out + along * lean);
    }
  };
  auto join = [&] {
    for (size_t s = 0; s < size_t(segments); ++s) Quad(last[s], last[s + 1], ring[s + 1], ring[s]);
  };
  for (size_t i = 0; i < path.size(); ++i) {
    Vec3 before = i > 0 ? (path[i] - path[i - 1]).Normalized() : Vec3();
    Vec3 after = i + 1 < path.size() ? (path[i + 1] - path[i]).Normalized() : Vec3();
    Vec3 along = (before + after).Normalized();
    // The ring turns with the path, without a twist.
    if (i == 0) side = Vec3::Cross(along, std::fabs(along.y) < 0.9f ? Vec3::Up() : Vec3::Right());
    side = Vec3::ProjectOnPlane(side, along).Normalized();
    if (i == 0 && caps) {
      addRing(path[i] - along * radius(i), along, 0, -1e4f);
      last = ring;
      addRing(path[i] - along * (radius(i) * 0.6f), along, radius(i) * 0.75f, -0.9f);
      join();
      last = ring;
    }
    addRing(path[i], along, radius(i), 0);
    if (i > 0 || caps) join();
    last = ring;
    if (i + 1 == path.size() && caps) {
      addRing(path[i] + along * (radius(i) * 0.6f), along, radius(i) * 0.75f, 0.9f);
      join();
      last = ring;
      addRing(path[i] + along * radius(i), along, 0, 1e4f);
      join();
    }
  }
}

void MeshBuilder::Blob(Vec3 center, Vec3 radii, int detail, float roughness, float facets) {
  const float t = 1.618034f;
  static const Vec3 corners[12] = {{-1, t, 0},  {1, t, 0},  {-1, -t, 0}, {1, -t, 0}, {0, -1, t},  {0, 1, t},
                                   {0, -1, -t}, {0, 1, -t}, {t, 0, -1},  {t, 0, 1},  {-t, 0, -1}, {-t, 0, 1}};
  static const int faces[20][3] = {{0, 11, 5}, {0, 5, 1},  {0, 1, 7},   {0, 7, 10}, {0, 10, 11},
                                   {1, 5, 9},  {5, 11, 4}, {11, 10, 2}, {10, 7, 6}, {7, 1, 8},
                                   {3, 9, 4},  {3, 4, 2},  {3, 2, 6},   {3, 6, 8},  {3, 8, 9},
                                   {4, 9, 5},  {2, 4, 11}, {6, 2, 10},  {8, 6, 7},  {9, 8, 1}};
  float phase = random.Range(0.0f, 50.0f);
  auto at = [&](Vec3 d) {
    float wave =
        std::sin(d.x * 5 + phase) * std::sin(d.y * 4.3f + phase * 2) * std::sin(d.z * 4.7f + phase * 3);
    return center + d * radii * (1 + roughness * wave);
  };
  std::function<void(Vec3, Vec3, Vec3, int)> face = [&](Vec3 a, Vec3 b, Vec3 c, int level) {
    if (level > 0) {
      Vec3 ab = (a + b).Normalized(), bc = (b + c).Normalized(), ca = (c + a).Normalized();
      face(a, ab, ca, level - 1);
      face(ab, b, bc, level - 1);
      face(ca, bc, c, level - 1);
      face(ab, bc, ca, level - 1);
      return;
    }
    Vec3 pa = at(a), pb = at(b), pc = at(c), flat = Vec3::Cross(pb - pa, pc - pa).Normalized();
    if (Vec3::Dot(flat, a) < 0) flat = -flat;
    auto normal = [&](Vec3 d) {
      Vec3 round(d.x / radii.x, d.y / radii.y, d.z / radii.z);
      return Mix(round.Normalized(), flat, facets);
    };
    Triangle(Point(pa, normal(a)), Point(pb, normal(b)), Point(pc, normal(c)));
  };
  for (auto& f : faces)
    face(corners[f[0]].Normalized(), corners[f[1]].Normalized(), corners[f[2]].Normalized(), detail);
}

void MeshBuilder::Panel(Vec3 origin, Vec3 right, Vec3 up, Vec3 normal) {
  Quad(Point(origin, normal, {0, 0}), Point(origin + right, normal, {1, 0}),
       Point(origin + right + up, normal, {1, 1}), Point(origin + up, normal, {0, 1}));
}

void MeshBuilder::Sheet(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
  Vec3 normal = (Vec3::Cross(b - a, c - a) + Vec3::Cross(c - a, d - a)).Normalized();
  for (Vec3 n : {normal, -normal}) {
    Quad(Point(a, n, {0, 0}), Point(b, n, {1, 0}), Point(c, n, {1, 1}), Point(d, n, {0, 1}));
  }
}

void MeshBuilder::Polygon(const Outline& outline, float height, const std::vector<Outline>& holes,
                          bool facesUp) {
  std::vector<uint32_t> points;
  Vec3 normal(0, facesUp ? 1.0f : -1.0f, 0);
  for (Vec2 p : outline) points.push_back(Point({p.x, height, p.y}, normal, p));
  for (const Outline& hole : holes) {
    for (Vec2 p : hole) points.push_back(Point({p.x, height, p.y}, normal, p));
  }
  std::vector<uint32_t> triangles = Triangulate(outline, holes);
  for (size_t i = 0; i < triangles.size(); i += 3) {
    Triangle(points[triangles[i]], points[triangles[i + 1]], points[triangles[i + 2]]);
  }
}

void MeshBuilder::Extrude(const Outline& outline, float bottom, float top, float bevel,
                          const std::vector<Outline>& holes, bool closedBelow) {
  auto wall = [&](const Outline& ring, const Outline& inner, bool isHole) {
    size_t count = ring.size();
    float area = 0;
    for (size_t i = 0; i < count; ++i) {
      Vec2 a = ring[i], b = ring[(i + 1) % count];
      area += a.x * b.y - b.x * a.y;
    }
    float turn = (area > 0) == isHole ? -1.0f : 1.0f;
    auto out = [&](size_t edge) {
      Vec2 way = ring[(edge + 1) % count] - ring[edge % count];
      return Vec2(way.y, -way.x).Normalized() * turn;
    };
    // Round outlines shade round; corners of more than 40 degrees stay sharp.
    auto normal = [&](size_t edge, size_t neighbour) {
      Vec2 own = out(edge), other = out(neighbour);
      Vec2 n = Vec2::Dot(own, other) > 0.766f ? (own + other).Normalized() : own;
      return Vec3(n.x, 0, n.y);
    };
    float along = 0;
    for (size_t i = 0; i < count; ++i) {
      size_t j = (i + 1) % count;
      Vec2 a = ring[i], b = ring[j];
      Vec3 na = normal(i, i + count - 1), nb = normal(i, j);
      float next = along + Vec2::Distance(a, b), rim = top - bevel;
      uint32_t lowA = Point({a.x, bottom, a.y}, na, {along, bottom}),
               lowB = Point({b.x, bottom, b.y}, nb, {next, bottom});
      uint32_t rimA = Point({a.x, rim, a.y}, na, {along, rim}),
               rimB = Point({b.x, rim, b.y}, nb, {next, rim});
      Quad(lowA, lowB, rimB, rimA);
      if (bevel > 0) {
        Quad(rimA, rimB, Point({inner[j].x, top, inner[j].y}, Vec3::Up()),
             Point({inner[i].x, top, inner[i].y}, Vec3::Up()));
      }
      along = next;
    }
  };
  Outline cap = bevel > 0 ? Inset(outline, bevel) : outline;
  wall(outline, cap, false);
  std::vector<Outline> capHoles;
  for (const Outline& hole : holes) {
    capHoles.push_back(bevel > 0 ? Inset(hole, -bevel) : hole);
    wall(hole, capHoles.back(), true);
  }
  Polygon(cap, top, capHoles);
  if (closedBelow) Polygon(outline, bottom, holes, false);
}

void MeshBuilder::Slab(Rect area, float cornerRadius, float bottom, float top, float bevel) {
  float r = std::min(cornerRadius, std::min(area.width, area.height) * 0.5f);
  const Vec2 centers[4] = {{area.Right() - r, area.Top() - r},
                           {area.x + r, area.Top() - r},
                           {area.x + r, area.y + r},
                           {area.Right() - r, area.y + r}};
  const int steps = r > 0 ? 6 : 0;
  Outline outline;
  for (int k = 0; k < 4; ++k) {
    for (int s = 0; s <= steps; ++s) {
      float angle = (float(k) + (steps ? float(s) / float(steps) : 0.5f)) * kPi / 2;
      outline.push_back(centers[k] + Vec2(std::cos(angle), std::sin(angle)) * r);
    }
  }
  Extrude(outline, bottom, top, bevel);
}

void MeshBuilder::Leaf(Vec3 root, Vec3 flatDirection, float length, float width, float rise, float droop,
                       int segments, bool ragged) {
  Vec3 out = flatDirection.Flat().Normalized(), side(-out.z, 0, out.x);
  uint32_t last[3] = {};
  auto bothSides = [&](uint32_t a, uint32_t b, uint32_t c) {
    _mesh.indices.insert(_mesh.indices.end(), {a, b, c, a, c, b});
  };
  for (int i = 0; i <= segments; ++i) {
    float t = float(i) / float(segments);
    float half = width * std::pow(std::sin(kPi * (0.08f + 0.9f * t)), 0.6f) * (1 - 0.45f * t);
    if (ragged && i % 2 == 0) half *= 0.62f;
    Vec3 middle = root + out * (length * t * (1 - 0.12f * t));
    middle.y += rise * t * 2.2f * (1 - t * 0.75f) - droop * t * t * t;
    Vec3 normal = (Vec3::Up() + out * (t - 0.3f)).Normalized(), hang(0, half * 0.55f, 0);
    uint32_t now[3] = {Point(middle, normal, {0.5f, t}),
                       Point(middle + side * half - hang, normal + side * 0.7f, {1, t}),
                       Point(middle - side * half - hang, normal - side * 0.7f, {0, t})};
    if (i > 0) {
      for (int k : {1, 2}) {
        bothSides(last[0], now[0], now[k]);
        bothSides(last[0], now[k], last[k]);
      }
    }
    std::copy(now, now + 3, last);
  }
}

}  // namespace engine
