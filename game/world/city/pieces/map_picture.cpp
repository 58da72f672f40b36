#include "game/world/city/pieces/map_picture.h"

namespace world {

namespace {

constexpr uint32_t kSea = 0x2F8FB5, kShallow = 0x5CC4C9, kSand = 0xF0DDA8, kGrass = 0x9CCB7A,
                   kRock = 0xB3A698, kRoad = 0xF7F3E8, kPavement = 0xDDD2BE, kRoadEdge = 0xC9BFAE,
                   kHouse = 0xC7A98C, kLeaf = 0x79B552;
constexpr float kShallowsWidth = 60;  // metres

uint32_t Mix(uint32_t a, uint32_t b, float t) {
  if (a == b) return a;
  uint32_t mixed = 0;
  for (int shift = 0; shift < 24; shift += 8) {
    mixed |= uint32_t(engine::Lerp(float(a >> shift & 255), float(b >> shift & 255), t) + 0.5f) << shift;
  }
  return mixed;
}

uint32_t ColorOf(Cover cover) {
  switch (cover) {
    case Cover::Grass:
      return kGrass;
    case Cover::Sand:
      return kSand;
    case Cover::Rock:
      return kRock;
    case Cover::Runway:
      return kRoad;
    case Cover::Track:
      return 0xD98F78;
    case Cover::Turf:
      return 0xB2D98E;
    case Cover::Snow:
      return 0xEEF3F8;
    case Cover::Cinders:
      return 0x7A737E;
    case Cover::Moss:
      return 0x7FBFA0;
    case Cover::Asphalt:
      return 0xE3DACA;
    case Cover::Wood:
      return 0xC99F74;
    default:
      return kPavement;
  }
}

class Canvas {
 public:
  Canvas(Area area, int width, int height)
      : _area(area), _scale(float(width) / area.Width(), float(height) / area.Depth()) {
    picture.width = width, picture.height = height;
    picture.pixels.resize(size_t(width) * size_t(height) * 4, 255);
  }
  void Set(int x, int y, uint32_t rgb) {
    uint8_t* p = &picture.pixels[(size_t(y) * size_t(picture.width) + size_t(x)) * 4];
    p[0] = uint8_t(rgb >> 16), p[1] = uint8_t(rgb >> 8), p[2] = uint8_t(rgb);
  }
  Vec2 ToWorld(int x, int y) const {
    return {_area.x0 + (float(x) + 0.5f) / _scale.x, _area.z0 + (float(y) + 0.5f) / _scale.y};
  }
  void Fill(Area area, uint32_t rgb) {
    int x0, y0, x1, y1;
    if (!Reach(area, x0, y0, x1, y1)) return;
    for (int y = y0; y < y1; ++y) {
      for (int x = x0; x < x1; ++x) Set(x, y, rgb);
    }
  }
  void Dot(Vec2 at, float radius, uint32_t rgb) {
    int x0, y0, x1, y1;
    if (!Reach({at.x - radius, at.y - radius, at.x + radius, at.y + radius}, x0, y0, x1, y1)) return;
    for (int y = y0; y < y1; ++y) {
      for (int x = x0; x < x1; ++x) {
        if ((ToWorld(x, y) - at).SqrLength() < radius * radius) Set(x, y, rgb);
      }
    }
  }
  MapPicture picture;

 private:
  bool Reach(Area a, int& x0, int& y0, int& x1, int& y1) const {
    x0 = std::max(0, int(std::lround((a.x0 - _area.x0) * _scale.x)));
    y0 = std::max(0, int(std::lround((a.z0 - _area.z0) * _scale.y)));
    x1 = std::min(picture.width, int(std::lround((a.x1 - _area.x0) * _scale.x)));
    y1 = std::min(picture.height, int(std::lround((a.z1 - _area.z0) * _scale.y)));
    return x0 < x1 && y0 < y1;
  }
  Area _area;
  Vec2 _scale;
};

uint32_t LandColor(const Terrain& terrain, Vec2 p, const Terrain::Shore& shore) {
  if (shore.inland < 0) return Mix(kShallow, kSea, std::min(1.0f, -shore.inland / kShallowsWidth));
  uint32_t color = ColorOf(terrain.CoverAt(shore));
  float h = terrain.Height(p, shore);
  if (h < terrain.Land().seaSurface) return kShallow;
  if (h <= 2) return color;
  // Hills catch the light from the north-west.
  float slope = terrain.Height({p.x + 3, p.y - 3}) - h;
  color = Mix(color, kRock, Terrain::RockShare(h, std::fabs(slope) / 4));
  return Mix(color, slope < 0 ? 0xFFFFFFu : 0x4A5A50u, std::min(0.5f, std::fabs(slope) * 0.12f));
}

bool AreAlike(uint32_t a, uint32_t b) {
  constexpr int kMost = 12;  // of 255
  for (int shift = 0; shift < 24; shift += 8) {
    if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > kMost) return false;
  }
  return true;
}

// Asking the terrain is dear. It is asked at the corners of squares, and only squares with an edge in them are divided.
class LandPainter {
 public:
  LandPainter(Canvas& canvas, const Terrain& terrain) : _canvas(canvas), _terrain(terrain) {}

  void Paint() {
    constexpr int kSquare = 8;  // pixels; no beach is narrower
    std::vector<uint32_t> south, north;
    for (int y = 0; y < _canvas.picture.height + kSquare; y += kSquare) {
      north.clear();
      for (int x = 0; x < _canvas.picture.width + kSquare; x += kSquare) north.push_back(At(x, y));
      for (size_t i = 0; i + 1 < south.size(); ++i)
        Square(int(i) * kSquare, y - kSquare, kSquare, {south[i], south[i + 1], north[i], north[i + 1]});
      south.swap(north);
    }
  }

 private:
  struct Corners {
    uint32_t southWest, southEast, northWest, northEast;
  };
  uint32_t At(int x, int y) {
    Vec2 p = _canvas.ToWorld(x, y);
    if (Vec2::Distance(p, _lastAsked) < _deepAround) return kSea;
    Terrain::Shore shore = _terrain.Find(p);
    _lastAsked = p, _deepAround = -shore.inland - kShallowsWidth;
    return LandColor(_terrain, p, shore);
  }

  void Square(int x, int y, int side, Corners c) {
    if (side == 1 || (AreAlike(c.southWest, c.southEast) && AreAlike(c.southWest, c.northWest) &&
                      AreAlike(c.southWest, c.northEast)))
      return Blend(x, y, side, c);
    int half = side / 2;
    uint32_t south = At(x + half, y), west = At(x, y + half), middle = At(x + half, y + half),
             east = At(x + side, y + half), north = At(x + half, y + side);
    Square(x, y, half, {c.southWest, south, west, middle});
    Square(x + half, y, half, {south, c.southEast, middle, east});
    Square(x, y + half, half, {west, middle, c.northWest, north});
    Square(x + half, y + half, half, {middle, east, north, c.northEast});
  }

  void Blend(int x0, int y0, int side, Corners c) {
    for (int y = y0; y < std::min(y0 + side, _canvas.picture.height); ++y) {
      float up = float(y - y0) / float(side);
      uint32_t west = Mix(c.southWest, c.northWest, up), east = Mix(c.southEast, c.northEast, up);
      for (int x = x0; x < std::min(x0 + side, _canvas.picture.width); ++x)
        _canvas.Set(x, y, Mix(west, east, float(x - x0) / float(side)));
    }
  }

  Canvas& _canvas;
  const Terrain& _terrain;
  Vec2 _lastAsked;
  float _deepAround = 0;  // metres around it in which there is only deep sea
};

}  // namespace

MapPicture DrawMap(const CityPlan& plan, Area area, int width, int height) {
  Canvas canvas(area, width, height);
  LandPainter(canvas, plan.terrain).Paint();
  for (const PromenadeData& promenade : plan.promenades) canvas.Fill(promenade.area, kPavement);
  for (const CoverData& cover : plan.covers) canvas.Fill(cover.area, ColorOf(cover.cover));
  const auto& streets = plan.streets.All();
  for (const Street& street : streets) canvas.Fill(street.Road(street.pavement), kPavement);
  for (const Street& street : streets) canvas.Fill(street.Road(0.8f), kRoadEdge);
  auto drawRoads = [&](float more, uint32_t color) {
    for (const FreeRoad& road : plan.roads.All()) {
      for (const Station& station : road.Deck()) {
        if (road.FromEnds(station) > FreeRoad::kMouth / 2)
          canvas.Dot(station.Flat(), std::min(station.halfWidth, 7.0f) + more, color);
      }
    }
  };
  drawRoads(1.5f, kRoadEdge);
  for (const Street& street : streets) canvas.Fill(street.Road(), kRoad);
  drawRoads(0, kRoad);
  for (const PlacedProp& prop : plan.props) {
    if (!area.Grown(2).Contains({prop.position.x, prop.position.z})) continue;
    bool tree = prop.order.kind == "Tree" || prop.order.kind == "Palm" || prop.order.kind == "StreetTree";
    if (tree) canvas.Dot({prop.position.x, prop.position.z}, 1.9f, kLeaf);
  }
  for (const PlacedBuilding& building : plan.buildings) {
    if (building.position.y > 5) continue;  // rooms that are nowhere
    const Color& c = building.order.wall;
    uint32_t wall = uint32_t(c.r * 255) << 16 | uint32_t(c.g * 255) << 8 | uint32_t(c.b * 255);
    uint32_t roof = building.order.kind == "Pier" ? 0xC99F74 : Mix(kHouse, wall, 0.45f);
    canvas.Fill(building.area, Mix(roof, 0x6C5B4B, 0.45f));
    canvas.Fill(building.area.Grown(-0.9f), roof);
  }
  return std::move(canvas.picture);
}

}  // namespace world
