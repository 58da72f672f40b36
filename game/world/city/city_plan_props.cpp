// Where trees, lamps and the furniture of streets and promenades come to stand.

#include <fmt/core.h>

#include "engine/base/rng.h"
#include "engine/math/measures.h"
#include "game/world/city/city_plan.h"
#include "game/world/city/name_seed.h"

namespace world {

using engine::Rng;

namespace {

// IsCrowded caps the room asked for at this, so a roomy prop can still find a spot, while props
// already placed keep their full room.
constexpr float kMostRoom = 3;  // metres that a scattered prop asks for
// Repeated names serve as weights: three entries of eight are bins, so a bin comes up three times
// in eight.
const char* const kFurniture[] = {"Bin",     "Bin",     "Bin",     "Planter",
                                  "Planter", "Hydrant", "MailBox", "StreetSign"};

}  // namespace

// Variant and angle are drawn even when the data fixes them or a road drops the prop, so later
// props drawn from the same generator don't shift because of that.
void CityPlan::AddProp(const PropData& data, Vec2 at, float yaw, Rng& random) {
  PlacedProp prop;
  prop.order.kind = data.kind;
  int variants = std::max(1, Recipes::PropVariants(data.kind)), drawn = random.Range(0, variants);
  // A negative variant means the drawn one; a given one wraps round, so 7 of 3 variants gives 1.
  // The lower bound of 1 above keeps this remainder from dividing by zero.
  prop.order.variant = data.variant >= 0 ? data.variant % variants : drawn;
  prop.order.color = data.color;
  prop.scale = random.Range(data.scale.x, data.scale.y);
  float anyYaw = random.Range(0.0f, 360.0f);
  prop.yaw = data.anyYaw ? anyYaw : yaw;
  prop.room = data.room;
  prop.position = {at.x, data.height == kOnTheGround ? GroundHeight(at) : data.height, at.y};
  // This tests ground props alone: one with a height of its own may stand over a road.
  if (data.height == kOnTheGround && roads.Touches(Area::Around(at, {}), 2.5f))
    return;  // rows leave a gap for a road
  // On a slope it sinks until its lower side stands on the ground.
  if (data.count > 0 && data.height == kOnTheGround && !terrain.IsLevelAround(at, 0)) {
    // Four points, one scale length out (1.5 m at scale 1.5), are compared with the middle, and
    // the lowest ground wins.
    for (Vec2 side : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
      prop.position.y = std::min(prop.position.y, GroundHeight(at + side * prop.scale));
    }
  }
  Keep(std::move(prop));
}

// The grid stores indices into `props`, so the index is taken before the push. Reordering or
// erasing props without rebuilding the grid would make IsCrowded look at the wrong ones.
void CityPlan::Keep(PlacedProp prop) {
  _propGrid.Add(int(props.size()), Area::Around({prop.position.x, prop.position.z}, {}).Grown(prop.room));
  props.push_back(std::move(prop));
}

// The data choose the layout: a count scatters, a ring with a spacing makes a circle, a spacing
// alone makes a row, and anything else is a single prop. Only scattering looks for a free spot;
// the other layouts go where they are told.
void CityPlan::PlaceProps(const PropData& data, uint64_t seed) {
  Rng random(seed);
  if (data.count > 0) {
    // Twenty tries for each wanted prop, so 5 props give up after 100. A full area ends with fewer
    // props instead of looping forever.
    for (int i = 0, tries = 0; i < data.count && tries < data.count * 20; ++tries) {
      Vec2 at(random.Range(data.area.x0, data.area.x1), random.Range(data.area.z0, data.area.z1));
      if (IsTaken(Area::Around(at, {2, 2}), 0.5f) || IsPlace(at, 3) || IsCrowded(at, data.room)) continue;
      if (data.height == kOnTheGround &&
          (streets.Find(at, true) || terrain.Inland(at) < data.inland || terrain.IsSteep(at)))
        continue;
      AddProp(data, at, data.yaw, random);
      ++i;
    }
  } else if (data.ring > 0 && data.every > 0) {
    // Degrees per metre of arc: a ring of radius 10 gives about 5.73, so its whole round is about
    // 62.8 m.
    const float degrees = engine::kRadToDeg / data.ring;
    // Here s is metres along the arc. Half the opening is left out at the start and half at the
    // end, so the gap is centred on data.yaw.
    for (float s = data.opening / 2; s <= 360 / degrees - data.opening / 2 + 0.01f; s += data.every) {
      const float yaw = data.yaw + s * degrees;
      const Vec3 out = engine::Quat::Yaw(yaw).Forward() * data.ring;
      AddProp(data, data.at + Vec2(out.x, out.z), yaw, random);
    }
  } else if (data.every > 0) {
    float length = Vec2::Distance(data.at, data.to);
    Vec2 way = (data.to - data.at).Normalized();
    // A row of 10 m with a prop every 2.5 m gets five, both ends included; the extra centimetre
    // keeps the last one when the sum rounds up.
    for (float s = 0; s <= length + 0.01f; s += data.every)
      AddProp(data, data.at + way * s, data.yaw, random);
  } else {
    AddProp(data, data.at, data.yaw, random);
  }
}

// Two props crowd each other when their circles of room meet. Asking for 5 m counts as 3, so a
// neighbour with room 1 refuses all spots nearer than 4 m. The grid finds candidates by their
// boxes; the distance then decides.
bool CityPlan::IsCrowded(Vec2 p, float room) const {
  room = std::min(room, kMostRoom);
  return _propGrid.Any(Area::Around(p, {}).Grown(room), [&](int index) {
    const PlacedProp& other = props[size_t(index)];
    return Vec2::Distance({other.position.x, other.position.z}, p) < room + other.room;
  });
}

void CityPlan::Plant(const Block& block) {
  // Seeding from the block's name keeps the draws of one block independent of how many another
  // block made.
  Rng random(SeedOf(block.name) + 99);
  if (!Recipes::FindProp(block.data.tree)) {
    return Report(fmt::format("block \"{}\": there is no kind of prop \"{}\"", block.name, block.data.tree));
  }
  PropData tree{.kind = block.data.tree, .anyYaw = true, .scale = {0.85f, 1.15f}};
  // The 200 tries are for the whole block, so a crowded one may end up with fewer trees than it
  // asks for.
  for (int i = 0, tries = 0; i < block.data.trees && tries < 200; ++tries) {
    Vec2 at(random.Range(block.area.x0 + 3, block.area.x1 - 3),
            random.Range(block.area.z0 + 3, block.area.z1 - 3));
    if (IsTaken(Area::Around(at, {1, 1}), 2.5f) || IsPlace(at, 2.5f) || IsCrowded(at, 1)) continue;
    AddProp(tree, at, 0, random);
    ++i;
  }
  bool isFinished =
      block.data.area.IsEmpty() && block.area.Width() * block.area.Depth() < 14000;  // and no vast field
  if (block.data.ground != Cover::Grass || !isFinished) return;
  // The lawn: a tuft here and there.
  constexpr float squareMetres = 22;
  PropData tuft{.kind = "Tuft", .anyYaw = true, .scale = {0.8f, 1.5f}, .room = 0.2f};
  // One try for each 22 square metres: 40 by 55 m makes 100. A try without room isn't repeated, so
  // built-up lawns get fewer tufts.
  for (int i = int(block.area.Width() * block.area.Depth() / squareMetres); i > 0; --i) {
    Vec2 at(random.Range(block.area.x0 + 1, block.area.x1 - 1),
            random.Range(block.area.z0 + 1, block.area.z1 - 1));
    if (!IsTaken(Area::Around(at, {0.6f, 0.6f}), 0) && !IsCrowded(at, 0.2f)) AddProp(tuft, at, 0, random);
  }
}

// Goes down both sides of each stretch: a traffic light where the side meets a crossing, then
// spots in the fixed order lamp, furniture, tree, furniture. It must run after the hand-placed
// props are kept, because it takes the props present at its start for those.
void CityPlan::FurnishStreets() {
  auto isDriveway = [this](Vec2 p) {
    for (const DrivewayData& driveway : driveways) {
      if (Vec2::Distance(driveway.at, p) < driveway.width / 2 + 2) return true;
    }
    return false;
  };
  // What somebody has placed by hand keeps its room.
  auto isTaken = [this, given = props.size()](Vec2 p) {
    constexpr float room = 2.2f;
    return _propGrid.Any(Area::Around(p, {}).Grown(room), [&](int index) {
      Vec3 other = props[size_t(index)].position;
      return size_t(index) < given && Vec2::Distance({other.x, other.z}, p) < room;
    });
  };
  for (const Stretch& stretch : streets.Stretches()) {
    const Street& street = streets.All()[size_t(stretch.street)];
    Vec2 from = streets.Junctions()[size_t(stretch.from)].at, to = streets.Junctions()[size_t(stretch.to)].at;
    float length = Vec2::Distance(from, to), side = street.halfWidth + 0.8f;
    // For a way along +x this is -z, so hand 1 is the right side of somebody going from `from` to
    // `to`, and -1 the left.
    Vec2 way = (to - from) / length, right(way.y, -way.x);
    // Each stretch has its own seed from the street's name and the start point, so changes to one
    // don't reshuffle the rest.
    Rng random(SeedOf(fmt::format("{} {} {}", street.name, from.x, from.y)));
    for (int hand = -1; hand <= 1; hand += 2) {
      // Props look at the street: their z points to it.
      Vec2 look = right * float(-hand);
      float yaw = YawOf(look);
      // A traffic light beside the line where one stops, for those who come to this end. Nobody obeys it.
      constexpr float stopLine = 5.4f;
      // Right-hand traffic: the right side arrives at `to`, the left side at `from`.
      const Junction& ahead = streets.Junctions()[size_t(hand > 0 ? stretch.to : stretch.from)];
      float reach = (street.alongX ? ahead.half.x : ahead.half.y) + stopLine;
      Vec2 light = from + way * (hand > 0 ? length - reach : reach) + right * (side * float(hand));
      if (ahead.Count() > 2 && terrain.Inland(light) > 20 && !isDriveway(light) && !IsPlace(light, 2)) {
        Vec2 back = way * float(-hand);
        AddProp({.kind = "TrafficLight"}, light, YawOf(back), random);
      }
      int step = 0;
      // The different starts stagger the two sides by 6 m. The step rises even when a spot is
      // skipped, so lamps keep their beat of 25 m.
      for (float s = hand > 0 ? 18.0f : 24.0f; s < length - 15; s += 6.25f, ++step) {
        Vec2 at = from + way * s + right * (side * float(hand));
        float beach = terrain.Inland(at);
        if (isDriveway(at) || beach < 20 || IsPlace(at, 2) || isTaken(at)) continue;
        bool promenade = false;
        for (auto& p : promenades) promenade |= p.area.Grown(1).Contains(at);
        PropData data;
        float shift = 0;
        switch (step % 4) {
          case 0:
            data.kind = "StreetLamp";
            break;
          case 2:
            // No green tree grows in snow or cinders.
            if (const Cover soil = terrain.CoverAt(at); soil == Cover::Snow || soil == Cover::Cinders)
              continue;
            data.kind = promenade ? "Palm" : "StreetTree", data.anyYaw = true, data.scale = {0.9f, 1.1f};
            break;
          default:
            if (random.Chance(0.7f)) continue;
            data.kind = kFurniture[random.Range(0, int(std::size(kFurniture)))];
            shift = data.kind == "Planter" ? 0.1f : 0;
        }
        AddProp(data, at + right * (shift * float(hand)), yaw, random);
      }
    }
  }
}

// Lamps stand on the walls, left and right in turn.
void CityPlan::LightBridges() {
  constexpr float spacing = 22;  // metres
  for (const FreeRoad& road : roads.All()) {
    float hand = 1;
    // The first lamp comes 22 m in, and none in the last 22 m: 100 m of bridge gets lamps at 22,
    // 44 and 66 m.
    for (float along = spacing; road.IsBridge() && along < road.Length() - spacing;
         along += spacing, hand = -hand) {
      Station station = road.At(along);
      Vec3 at = station.Beside(hand * (station.halfWidth + 0.3f)), look = station.at - at;
      Keep({.order = {.kind = "StreetLamp"}, .position = at, .yaw = YawOf(look)});
    }
  }
}

void CityPlan::FurnishPromenade(const PromenadeData& promenade) {
  const Area& a = promenade.area;
  auto isStep = [&](float z, float reach) {
    for (float step : promenade.steps) {
      if (std::fabs(step - z) < reach) return true;
    }
    return false;
  };
  // The offset keeps the value above zero for z0 down to -10000, since casting a negative float to
  // an unsigned type is undefined; z0 = -200 gives 98000.
  Rng random(uint64_t(a.z0 * 10 + 100000));
  // Pieces of 4 m; a gap of 4 m at the steps, which lie on the same grid.
  for (float z = a.z0 + 2; z <= a.z1 - 2 + 0.01f; z += 4) {
    bool atPier = false;
    for (const PlacedBuilding& building : buildings) {
      atPier |= building.order.kind == "Pier" && building.area.Grown(0.5f).Contains({a.x0, z});
    }
    if (atPier) continue;
    PropData data;
    // Half a piece to either side: the piece whose middle is nearer than 2 m to a step becomes the
    // stairs.
    if (isStep(z, 2)) {
      data.kind = "BeachSteps";
    } else {
      data.kind = "Balustrade";
    }
    AddProp(data, {a.x0 + (data.kind == "BeachSteps" ? 0.0f : 0.25f), z}, 270, random);
  }
  // Lamps in an unbroken row, with strings of coloured bulbs between them.
  constexpr float spacing = 18;
  for (float z = a.z0 + 6; z + spacing < a.z1; z += spacing) {
    AddProp({.kind = "StreetLamp"}, {a.x0 + 3, z}, 90, random);
    AddProp({.kind = "BulbString"}, {a.x0 + 3, z + spacing / 2}, 270, random);
    float middle = z + spacing / 2;
    // 4.5 m from the middle is also 4.5 m from the lamp, so palms stand 9 m apart along the whole
    // row.
    for (float side : {-4.5f, 4.5f}) {
      if (!isStep(middle + side, 2.5f)) {
        AddProp({.kind = "Palm", .anyYaw = true, .scale = {0.92f, 1.15f}}, {a.x0 + 5.5f, middle + side}, 0,
                random);
      }
    }
    if (isStep(middle, 4)) continue;
    AddProp({.kind = "Bench"}, {a.x0 + 1.6f, middle}, 270, random);
    if (random.Chance(0.5f)) AddProp({.kind = "Bin"}, {a.x0 + 1.6f, middle + 2}, 270, random);
  }
}

}  // namespace world
