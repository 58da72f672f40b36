#include "game/world/city/pieces/mosaic.h"

#include <unordered_map>

namespace world {

namespace {

struct Corner {
  Vec3 position, normal;
  float side = 0;  // of the seam
};

// What of a convex ring lies on this side of the seam.
std::vector<Corner> PartOf(const std::vector<Corner>& ring, float sign) {
  std::vector<Corner> part;
  for (size_t i = 0; i < ring.size(); ++i) {
    const Corner &here = ring[i], &next = ring[(i + 1) % ring.size()];
    if (here.side * sign >= 0) part.push_back(here);
    if (here.side * next.side >= 0) continue;
    float way = here.side / (here.side - next.side);
    part.push_back(
        {Vec3::Lerp(here.position, next.position, way), Vec3::Lerp(here.normal, next.normal, way)});
  }
  return part;
}

void Fill(engine::MeshBuilder& builder, const std::vector<Corner>& ring) {
  if (ring.size() < 3) return;
  std::vector<uint32_t> points;
  Corner middle{};
  for (const Corner& corner : ring) {
    points.push_back(builder.Point(corner.position, corner.normal));
    middle.position += corner.position / float(ring.size());
    middle.normal += corner.normal / float(ring.size());
  }
  if (ring.size() == 3) return builder.Triangle(points[0], points[1], points[2]);
  if (ring.size() == 4) return builder.Quad(points[0], points[1], points[2], points[3]);
  uint32_t center = builder.Point(middle.position, middle.normal);
  for (size_t i = 0; i < points.size(); ++i)
    builder.Triangle(center, points[i], points[(i + 1) % points.size()]);
}

// All corners, by the line they stand on.
class Lines {
 public:
  explicit Lines(const std::vector<Mosaic::Tile>& tiles) {
    for (const Mosaic::Tile& tile : tiles) {
      const Area& a = tile.area;
      for (float x : {a.x0, a.x1}) _onX[x].insert(_onX[x].end(), {a.z0, a.z1});
      for (float z : {a.z0, a.z1}) _onZ[z].insert(_onZ[z].end(), {a.x0, a.x1});
    }
    for (auto* lines : {&_onX, &_onZ}) {
      for (auto& [line, places] : *lines) {
        std::sort(places.begin(), places.end());
        places.erase(std::unique(places.begin(), places.end()), places.end());
      }
    }
  }

  // The corners on a tile's edge, its neighbours' too, one after the other.
  void FindRing(const Area& a, std::vector<Vec2>& ring) const {
    ring.clear();
    ring.push_back({a.x0, a.z0});
    AddBetween(_onZ.at(a.z0), a.x0, a.x1, [&](float x) { ring.push_back({x, a.z0}); });
    ring.push_back({a.x1, a.z0});
    AddBetween(_onX.at(a.x1), a.z0, a.z1, [&](float z) { ring.push_back({a.x1, z}); });
    ring.push_back({a.x1, a.z1});
    auto first = std::ptrdiff_t(ring.size());
    AddBetween(_onZ.at(a.z1), a.x0, a.x1, [&](float x) { ring.push_back({x, a.z1}); });
    std::reverse(ring.begin() + first, ring.end());
    ring.push_back({a.x0, a.z1});
    first = std::ptrdiff_t(ring.size());
    AddBetween(_onX.at(a.x0), a.z0, a.z1, [&](float z) { ring.push_back({a.x0, z}); });
    std::reverse(ring.begin() + first, ring.end());
  }

 private:
  template <class Add>
  static void AddBetween(const std::vector<float>& places, float from, float to, Add add) {
    auto place = std::upper_bound(places.begin(), places.end(), from);
    for (; place != places.end() && *place < to; ++place) add(*place);
  }

  std::unordered_map<float, std::vector<float>> _onX, _onZ;
};

Corner Standing(Vec2 p, const Mosaic::HeightAt& height) {
  const float y = height(p), east = height({p.x + 0.5f, p.y}), north = height({p.x, p.y + 0.5f});
  return {{p.x, y, p.y}, Vec3((y - east) * 2, 1, (y - north) * 2).Normalized()};
}

// A tile that the seam runs across gets both paints.
void BuildAcross(engine::MeshBuilder& builder, const Mosaic::PaintTile& paint, const Mosaic::HeightAt& height,
                 const Mosaic::Seam& seam, const Area& area, const std::vector<Vec2>& ring) {
  std::vector<Corner> corners;
  for (Vec2 p : ring) {
    corners.push_back(Standing(p, height));
    corners.back().side = seam.distance(p);
  }
  for (float sign : {1.0f, -1.0f}) {
    const std::vector<Corner> part = PartOf(corners, sign);
    if (part.size() < 3) continue;
    paint(builder, {area, sign > 0 ? seam.paint : seam.beyond});
    Fill(builder, part);
  }
}

void BuildTile(engine::MeshBuilder& builder, const Mosaic::Look& look, const Mosaic::HeightAt& height,
               const Area& area, const std::vector<Vec2>& ring) {
  auto add = [&](Vec2 p) {
    if (look.height == Mosaic::kUneven) {
      const Corner corner = Standing(p, height);
      return builder.Point(corner.position, corner.normal);
    }
    Vec2 uv = p - look.textureOrigin;
    if (look.textureAlongX) std::swap(uv.x, uv.y);
    return builder.Point({p.x, look.height, p.y}, {0, 1, 0}, look.hasTexture ? uv : Vec2());
  };
  std::vector<uint32_t> points;
  for (Vec2 p : ring) points.push_back(add(p));
  if (ring.size() == 4) return builder.Quad(points[0], points[1], points[2], points[3]);
  const uint32_t middle = add(area.Center());
  for (size_t i = 0; i < ring.size(); ++i) builder.Triangle(middle, points[i], points[(i + 1) % ring.size()]);
}

}  // namespace

void Mosaic::Paint(Area area, int paint) { Cut(area, paint, nullptr); }
void Mosaic::PaintOnto(Area area, int paint, int onto) { Cut(area, paint, &onto); }

void Mosaic::Cut(Area area, int paint, const int* onto) {
  area = area.Clipped(_area);
  if (area.IsEmpty()) return;
  size_t count = _tiles.size();
  for (size_t i = 0; i < count; ++i) {
    Tile old = _tiles[i];
    if (!old.area.Overlaps(area) || (onto && old.paint != *onto)) continue;
    Area in = old.area.Clipped(area);
    _tiles[i] = {in, paint};
    const Area& o = old.area;
    for (Area rest : {Area{o.x0, o.z0, o.x1, in.z0}, Area{o.x0, in.z1, o.x1, o.z1},
                      Area{o.x0, in.z0, in.x0, in.z1}, Area{in.x1, in.z0, o.x1, in.z1}}) {
      if (!rest.IsEmpty()) _tiles.push_back({rest, old.paint});
    }
  }
}

void Mosaic::Divide(int paint, float step, const std::function<bool(const Area&)>& which) {
  std::vector<Tile> kept;
  for (const Tile& tile : _tiles) {
    if (tile.paint != paint || !which(tile.area)) {
      kept.push_back(tile);
      continue;
    }
    const Area& a = tile.area;
    for (float x = a.x0; x < a.x1;) {
      float nextX = std::min(a.x1, (std::floor(x / step + 1e-3f) + 1) * step);
      for (float z = a.z0; z < a.z1;) {
        float nextZ = std::min(a.z1, (std::floor(z / step + 1e-3f) + 1) * step);
        kept.push_back({{x, z, nextX, nextZ}, paint});
        z = nextZ;
      }
      x = nextX;
    }
  }
  _tiles = std::move(kept);
}

void Mosaic::Build(engine::MeshBuilder& builder, const PaintTile& paint, const HeightAt& height,
                   const Seam* seam) const {
  const Lines lines(_tiles);
  std::vector<Vec2> ring;
  for (const Tile& tile : _tiles) {
    if (tile.paint == kHole) continue;
    const Area& a = tile.area;
    lines.FindRing(a, ring);
    Tile shown = tile;
    if (seam && tile.paint == seam->paint) {
      const float distance = seam->distance(a.Center());
      if (std::fabs(distance) < a.Width() + a.Depth()) {
        BuildAcross(builder, paint, height, *seam, a, ring);
        continue;
      }
      if (distance < 0) shown.paint = seam->beyond;
    }
    BuildTile(builder, paint(builder, shown), height, a, ring);
  }
}

}  // namespace world
