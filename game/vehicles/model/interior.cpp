// What lies below the bonnet and behind the windows of a car that somebody can drive. Both are holes in its body, so
// that one looks into them when glass and bonnet are gone.

#include <cmath>

#include "game/vehicles/model/bodywork.h"

namespace vehicles {

using engine::Bounds;
using engine::Surface;
using engine::Vec3;
using engine::Vertex;

namespace {

constexpr uint32_t kFloor = 0x333B4C, kLining = 0x4A5670, kLeather = 0xC98F5E, kSteel = 0x8A93A3,
                   kCap = 0xE23D3D;
// Split and the search for the rim use the same tolerance, so a point that was cut onto a plane,
// and is off it only by rounding, still counts as lying on it.
constexpr float kOnEdge = 1e-4f;  // m

using Face = std::vector<Vertex>;

// The top of a body runs straight between its two rounded ends, which have sunk by hood and tail.
float DeckHeight(const CarPlan& p, float z) {
  // t is where the straight part ends, as a share of half the length: 0.8 for a length of 4 and a
  // rounding of 0.4. There the front has sunk by 0.75 of hood and the back by 0.5 of tail.
  float end = p.length / 2 - p.round, t = end / (p.length / 2);
  float front = p.hood * (t - 0.2f) / 0.8f, back = p.tail * std::max(t - 0.6f, 0.0f) / 0.4f;
  return p.belt - engine::Lerp(back, front, engine::InverseLerp(-end, end, z));
}

Vertex Between(const Vertex& a, const Vertex& b, float t) {
  // Starts as a copy of a, so whatever is not blended below comes from a.
  Vertex middle = a;
  middle.position += (b.position - a.position) * t;
  middle.normal = (a.normal + (b.normal - a.normal) * t).Normalized();
  middle.uv = a.uv + (b.uv - a.uv) * t;
  return middle;
}

// Takes off what lies beyond the plane, and returns it.
Face Split(Face& face, Vec3 normal, float at) {
  Face within, beyond;
  auto distance = [&](const Vertex& v) {
    float d = Vec3::Dot(v.position, normal) - at;
    // Snapped to zero, so that a corner on the plane goes to both parts and no sliver is cut
    // beside it.
    return std::fabs(d) < kOnEdge ? 0.0f : d;
  };
  for (size_t i = 0; i < face.size(); ++i) {
    const Vertex &a = face[i], &b = face[(i + 1) % face.size()];
    float from = distance(a), to = distance(b);
    if (from <= 0) within.push_back(a);
    if (from >= 0) beyond.push_back(a);
    // Both ends on one side, or one on the plane and already in both parts: there is nothing to
    // cut.
    if (from * to >= 0) continue;
    // With a 0.3 beyond the plane and b 0.1 within it, the cut lies at 0.3 / 0.4 = 0.75 of the way
    // to b. Both parts get the same point.
    within.push_back(Between(a, b, from / (from - to)));
    beyond.push_back(within.back());
  }
  face = std::move(within);
  return beyond;
}

// Cuts out all that lies above the room's floor and between its sides. Returns the upper rim in pairs of points.
// Faces outside are split along the same lines, so that no crack opens when the body is dented.
std::vector<Vec3> CutOut(engine::MeshBuilder& b, const Bounds& room) {
  const engine::Mesh whole = b.Take();
  // Keeps all old vertices, so that triangles which stay whole can go on using their old indices.
  engine::Mesh rest{whole.vertices, {}};
  std::vector<Vec3> rim;
  // Planes as outward normal and distance along it; a min.z of -1.2 becomes 1.2 along backwards.
  // There is none for the top: whatever already stands above the room goes too, so a roof has to
  // be added after the cut.
  const std::pair<Vec3, float> sides[] = {{Vec3::Forward(), room.max.z},
                                          {-Vec3::Forward(), -room.min.z},
                                          {Vec3::Right(), room.max.x},
                                          {-Vec3::Right(), -room.min.x}};
  auto keep = [&](const Face& face) {
    uint32_t first = uint32_t(rest.vertices.size());
    rest.vertices.insert(rest.vertices.end(), face.begin(), face.end());
    // A fan around the first corner. It holds because cutting a triangle by planes leaves convex
    // pieces.
    for (uint32_t k = 2; k < face.size(); ++k)
      rest.indices.insert(rest.indices.end(), {first, first + k - 1, first + k});
  };
  for (size_t i = 0; i + 2 < whole.indices.size(); i += 3) {
    Face face;
    for (size_t k = i; k < i + 3; ++k) face.push_back(whole.vertices[whole.indices[k]]);
    if (std::ranges::all_of(face, [&](const Vertex& v) { return v.position.y < room.min.y; })) {
      rest.indices.insert(rest.indices.end(), &whole.indices[i], &whole.indices[i] + 3);
      continue;
    }
    std::vector<Face> outside;
    for (const auto& [normal, at] : sides) {
      // Each plane cuts only what the ones before it have left within, so the pieces outside never
      // overlap. A face that merely touches the plane along an edge yields two points beyond,
      // which is no piece.
      Face beyond = Split(face, normal, at);
      if (beyond.size() > 2) outside.push_back(std::move(beyond));
      if (face.size() < 3) break;
    }
    // The floor's height is compared but not cut along: the first corner decides for the whole
    // piece.
    const bool isCutOut = face.size() > 2 && face[0].position.y > room.min.y;
    if (face.size() > 2 && !isCutOut) outside.push_back(face);
    if (!isCutOut && outside.size() == 1) {  // untouched
      rest.indices.insert(rest.indices.end(), &whole.indices[i], &whole.indices[i] + 3);
      continue;
    }
    for (const Face& piece : outside) keep(piece);
    // Only faces that look upwards give a rim; the walls of the room hang from it.
    if (!isCutOut || face[0].normal.y < 0.1f) continue;
    for (size_t k = 0; k < face.size(); ++k) {
      const Vec3 from = face[k].position, to = face[(k + 1) % face.size()].position;
      for (const auto& [normal, at] : sides) {
        // An edge with both ends on the same side plane is a border of the hole. The other edges
        // are shared with neighbouring cut pieces.
        if (std::fabs(Vec3::Dot(from, normal) - at) < kOnEdge &&
            std::fabs(Vec3::Dot(to, normal) - at) < kOnEdge)
          rim.insert(rim.end(), {from, to});
      }
    }
  }
  b.Add(rest);
  return rim;
}

}  // namespace

void Bodywork::Sink(const Bounds& room) {
  // Cut first: the floor and walls added below lie inside the room and would otherwise be cut out
  // as well.
  const std::vector<Vec3> rim = CutOut(b, room);
  const Vec3 size = room.Size();
  b.Paint(kFloor);
  b.Panel(room.min, {size.x, 0, 0}, {0, 0, size.z}, Vec3::Up());
  b.Paint(kLining);
  for (size_t i = 0; i < rim.size(); i += 2) {
    const Vec3 from = rim[i], to = rim[i + 1], low(0, room.min.y, 0);
    // Level and square to the edge. The edges run in no fixed direction, so the room's centre
    // tells which way is inwards.
    Vec3 inwards = Vec3::Cross(to - from, Vec3::Up()).Normalized();
    if (Vec3::Dot(inwards, room.Center() - from) < 0) inwards = -inwards;
    b.Quad(b.Point(from, inwards), b.Point(to, inwards), b.Point(to.Flat() + low, inwards),
           b.Point(from.Flat() + low, inwards));
  }
}

void Bodywork::RemoveLids() {
  engine::Mesh mesh = b.Take();
  std::vector<uint32_t> all = std::exchange(mesh.indices, {});
  for (size_t i = 0; i + 2 < all.size(); i += 3) {
    // Drops triangles whose three corners all point within about 8 degrees of straight up. Rounded
    // edges have at least one corner that leans more, and stay. The vertices remain, so the kept
    // indices still fit.
    if (std::all_of(&all[i], &all[i] + 3, [&](uint32_t k) { return mesh.vertices[k].normal.y > 0.99f; }))
      continue;
    mesh.indices.insert(mesh.indices.end(), &all[i], &all[i] + 3);
  }
  b.Add(mesh);
}

float Bodywork::BackOfCabin(const CarPlan& p) const {
  // Without side windows behind, the room ends 0.42 m behind the driver, or at cabinAt if that is
  // further back: with cabinAt -0.56, a driver at z 0 gives -0.56 and one at -0.3 gives -0.72.
  return p.sideWindowsBehind ? p.cabinAt - p.cabin / 2 + 0.1f : std::min(p.cabinAt, driver.z - 0.42f);
}

Bounds Bodywork::CabinRoom(const CarPlan& p) const {
  // Reads wheelWidth, which has to be set by then. A width of 1.8 allows 0.738, but wheels 0.3
  // wide leave only 0.9 - 0.08 - 0.15 = 0.67.
  const float half = std::min(p.width * 0.41f, p.width / 2 - 0.08f - wheelWidth / 2);  // between the wheels
  return {{-half, p.sill - 0.09f, BackOfCabin(p)}, {half, p.belt, p.cabinAt + p.cabin / 2 - 0.12f}};
}

void Bodywork::Cabin(const CarPlan& p) {
  const Bounds room = CabinRoom(p);
  Sink(room);
  // The steering wheel must be in place by now: the dashboard begins 0.15 m ahead of it and fills
  // the room up to its front.
  const float width = room.Size().x, dash = steeringWheel->z + 0.15f;
  b.Paint(kLining);
  Box({0, p.belt - 0.09f, (dash + room.max.z) / 2}, {width, 0.32f, room.max.z - dash}, 0);
  b.Paint(kLeather);
  // The lower of two limits, under the eyes and under the roof: eyes at 1.3 and a roof at 1.6 give
  // 0.32. The floor's 2 cm keep the cushion from having no height.
  const float cushion = std::max(std::min(eyes.y - 0.9f, p.roof - 1.28f), room.min.y + 0.02f);
  const float back = cushion + 0.36f;  // low: whoever follows the car sees its driver over it
  auto seat = [&](float x, float z, float wide) {
    Box({x, (room.min.y + cushion) / 2, z + 0.26f}, {wide, cushion - room.min.y, 0.5f}, 0);
    Box({x, (room.min.y + back) / 2, z}, {wide, back - room.min.y, 0.12f}, 0, {0.86f, 1});
  };
  constexpr float kBehindHips = 0.3f, kRowDistance = 0.8f;
  // The front seats stand here, then benches follow every 0.8 m while they are ahead of the room's
  // back. With the driver at z 0 and the back at -1.6, seats stand at -0.3 and one bench at -1.1.
  float z = driver.z - kBehindHips;
  for (float x : {driver.x, -driver.x}) seat(x, z, 0.46f);
  while ((z -= kRowDistance) > room.min.z) seat(0, z, width - 0.1f);
}

void Bodywork::EngineBay(const CarPlan& p) {
  constexpr float kLampDepth = 0.18f;
  // CabinRoom ends 0.12 m behind the cabin's front, so 0.16 m of body stays between the two holes.
  const float back = p.cabinAt + p.cabin / 2 + 0.04f, half = p.width * 0.31f;
  const float front = p.length / 2 - std::max(p.round, kLampDepth);
  if (front - back < 0.3f) return;
  const Bounds room{{-half, p.sill + 0.16f, back}, {half, p.belt, front}};
  Sink(room);
  b.Paint(kFloor);  // the gutter on which the bonnet rests: without it one sees the engine past its edges
  auto gutter = [&](float left, float right, float rear, float end) {
    // The height is taken at each corner, so the strips follow the slope of the deck, 4 mm below
    // it.
    auto corner = [&](float x, float z) { return b.Point({x, DeckHeight(p, z) - 0.004f, z}, Vec3::Up()); };
    b.Quad(corner(left, rear), corner(right, rear), corner(right, end), corner(left, end));
  };
  constexpr float kWide = 0.07f;
  for (float left : {-half, half - kWide}) gutter(left, left + kWide, back, front);
  // The cross strips fit between the side strips, since overlapping ones would share a plane.
  for (float rear : {back, front - kWide}) gutter(kWide - half, half - kWide, rear, rear + kWide);
  const float top = DeckHeight(p, front) - 0.09f, height = top - room.min.y, length = front - back;
  b.Paint(kSteel, Surface::Metal);
  // The block fills the lower 0.8 of the height and the cap the rest: with a height of 0.5, 0.4
  // and 0.1.
  Box({0, room.min.y + height * 0.4f, room.Center().z}, {half * 1.1f, height * 0.8f, length * 0.7f}, 0,
      {0.8f, 0.9f});
  b.Paint(kCap);
  Box({0, top - height * 0.1f, room.Center().z}, {half * 0.5f, height * 0.2f, length * 0.55f}, 0);
}

void Bodywork::Bonnet(const CarPlan& p, float from, float to, float lift) {
  float back = p.cabinAt + p.cabin / 2 + 0.04f, front = p.length / 2 - p.round;
  if (front - back < 0.3f) return;  // a flat nose has none
  Vec3 origin(from, DeckHeight(p, back) + lift, back), across(to - from, 0, 0);
  // DeckHeight is straight between these two ends, so one flat sheet keeps the same lift over its
  // whole length.
  Vec3 along(0, DeckHeight(p, front) - DeckHeight(p, back), front - back);
  b.Sheet(origin, origin + along, origin + along + across, origin + across);
}

}  // namespace vehicles
