/*
 * Turns the city plan into what one cell of the city needs: solids, near detail, baked light and a
 * far picture. Recipes make the parts, Finish turns them into shapes, and ShapeStore shares these
 * between cells and threads. MakeSolids and MakeFarCell build houses anew through FarPart, while
 * MakeDetail and MakeLight take them from the store. Loose, breakable and floating props are left
 * out of the still copies in MakeDetail. Models, glows and walls are measured from the middle of
 * the area, but solids and light use world coordinates.
 */
#include "game/world/city/pieces/city_cell.h"

#include <fmt/core.h>

#include "engine/math/linear.h"
#include "engine/physics/collider.h"
#include "engine/physics/static_set.h"
#include "game/core/base/tags_layers.h"
#include "game/world/city/landmarks/turning_parts.h"
#include "game/world/city/natural_ground.h"
#include "game/world/city/pieces/ground.h"
#include "game/world/city/pieces/road_deck.h"
#include "game/world/city/pieces/sea_bed.h"

namespace world {

using engine::Model;
using engine::ModelCopy;

namespace {

// Up to where the levels of detail are drawn, metres.
// (Where pieces of the city turn into their far picture, houses and trees are at their far level already.)
constexpr float kNearHouse = 70, kMiddleHouse = 160, kFarHouse = 700;
constexpr float kNearProp = 14, kMiddleProp = 45, kFarProp = 130;  // in radii: small things go first
constexpr float kNearGround = 120, kMiddleGround = 500;

// The faces of the hull around some points: every triangle with all other points behind it. There are few points.
std::vector<uint32_t> HullOf(const std::vector<Vec3>& points) {
  std::vector<uint32_t> faces;
  for (uint32_t i = 0; i < points.size(); ++i) {
    // i is the lowest index of a triangle, while j and k take both orders, so each triangle is
    // tried with both windings and the one that faces outwards is kept.
    for (uint32_t j = i + 1; j < points.size(); ++j) {
      for (uint32_t k = i + 1; k < points.size(); ++k) {
        Vec3 normal = Vec3::Cross(points[j] - points[i], points[k] - points[i]).Normalized();
        // A unit normal has a squared length of 1, so a smaller one means that the three points
        // lie in a line and span no face.
        if (j == k || normal.SqrLength() < 0.5f) continue;
        // The tolerance lets points in the same plane count as behind. A flat side with four
        // corners therefore yields all four of its triangles, which overlap: a box gives 6 * 4 =
        // 24 triangles. The work grows steeply with the number of points.
        bool outside = std::all_of(points.begin(), points.end(),
                                   [&](Vec3 other) { return Vec3::Dot(other - points[i], normal) < 1e-3f; });
        if (outside) faces.insert(faces.end(), {i, j, k});
      }
    }
  }
  return faces;
}

// Faces serve those who drive on them. Roofs have none: they are solid all through.
void Complete(Part& part) {
  for (PartCollider& c : part.colliders) {
    // Filling the indices is what makes MeshOf return a mesh later, so this choice decides whether
    // AddCollider adds faces or a solid hull.
    if (c.kind == PartCollider::Kind::Convex && c.layer != PartLayer::Roofs) c.indices = HullOf(c.points);
  }
}

// Null for a plain solid.
std::shared_ptr<const engine::CollisionMesh> MeshOf(const PartCollider& c) {
  if (c.indices.empty()) return nullptr;
  return std::make_shared<engine::CollisionMesh>(c.points,
                                                 std::vector<int>(c.indices.begin(), c.indices.end()));
}

// Builds the shape that cells share. The model and the outline must be taken from the levels
// before these are emptied, and the meshes are made last, from the colliders in their final place.
ShapeRef Finish(Part part, bool isHouse) {
  Complete(part);
  auto shape = std::make_shared<Shape>();
  std::vector<Model::Detail> levels;
  engine::Bounds bounds;
  for (const Mesh& mesh : part.levels) bounds.Add(mesh.GetBounds());
  float radius = std::max(0.8f, bounds.Size().Length() / 2);
  // Houses change level at fixed distances, props at multiples of their radius. The smallest
  // radius of 0.8 m gives 11.2, 36 and 104 m.
  const float ends[] = {isHouse ? kNearHouse : kNearProp * radius,
                        isHouse ? kMiddleHouse : kMiddleProp * radius,
                        isHouse ? kFarHouse : kFarProp * radius};
  for (int i = 0; i < Part::kLevels; ++i) {
    if (!part.levels[i].indices.empty()) levels.push_back({part.levels[i], ends[i]});
  }
  // The last level that exists is drawn to the far end, whichever it is. A prop of radius 1 with
  // only a near and a middle level changes at 14 m and then lasts to 130 m instead of 45 m.
  if (!levels.empty()) levels.back().distance = ends[2];
  shape->model = Model::Make(levels);
  shape->outline = std::move(part.levels[Part::kLevels - 1]);
  // The shape keeps colliders, lights and glows in its part, but not the level meshes, which would
  // only take up memory there.
  for (Mesh& mesh : part.levels) mesh = {};
  shape->part = std::move(part);
  // One entry for each collider, null for plain solids, so that an index into colliders also fits
  // meshes. MakeSolids relies on this.
  for (const PartCollider& c : shape->part.colliders) shape->meshes.push_back(MeshOf(c));
  return shape;
}

// Everything that stands in an area, with the shape and the place of each.
template <class Use>
void ForEachPart(const City& city, ShapeStore& shapes, Area area, Use use) {
  // Exactly one of the last two arguments is set, which tells the callback whether it has a
  // building or a prop. Buildings have a scale of 1.
  for (const PlacedBuilding* building : city.Plan().BuildingsIn(area)) {
    use(shapes.Get(*building), building->position, building->yaw, 1.0f, nullptr, building);
  }
  for (const PlacedProp* prop : city.Plan().PropsIn(area)) {
    use(shapes.Get(prop->order), prop->position, prop->yaw, prop->scale, prop, nullptr);
  }
}

void AddCollider(CellSolids& cell, const PartCollider& c, std::shared_ptr<const engine::CollisionMesh> mesh,
                 Vec3 position, float yaw, float scale) {
  Quat turn = Quat::Yaw(yaw);
  // The offset of the collider is scaled, then turned, then moved. With yaw 0, scale 2 and
  // position (10, 0, 20), a centre at (0, 1, 0) comes to (10, 2, 20).
  Pose pose{position + turn * (c.pose.position * scale), turn * c.pose.rotation};
  int layer = LayerOf(c.layer);
  engine::StaticSet& set = *cell.colliders;
  // A mesh goes before the kind: a convex part with faces is added as a mesh. One that comes
  // without, such as a roof, becomes a hull.
  if (mesh) {
    set.AddMesh(pose, std::move(mesh), layer);
  } else if (c.kind == PartCollider::Kind::Convex) {
    // The part is shared by all copies of the shape, so its corners are scaled in a copy.
    std::vector<Vec3> corners = c.points;
    for (Vec3& corner : corners) corner *= scale;
    set.AddHull(pose, corners, layer);
  } else if (c.kind == PartCollider::Kind::Capsule) {
    // An upright cylinder stands in for the capsule; size.x is a diameter, hence the half.
    set.AddCylinder(pose, c.size.x / 2 * scale, c.size.y * scale, layer);
  } else {
    set.AddBox(pose, c.size * scale, layer);
  }
}

}  // namespace

int LayerOf(PartLayer layer) {
  // The entries follow the order of PartLayer, whose value is the index. A new layer needs its
  // entry at the same place. Roofs share the layer of the secondary buildings.
  static const int layers[] = {core::TagsLayers::LayerIndex(core::TagsLayers::LayerSecondaryBuildings),
                               core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantBuildings),
                               core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround),
                               core::TagsLayers::LayerIndex("ImportanrProps"),
                               core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics),
                               core::TagsLayers::LayerIndex("Awnings"),
                               core::TagsLayers::LayerIndex(core::TagsLayers::LayerSecondaryBuildings)};
  return layers[int(layer)];
}

ShapeStore::Slot& ShapeStore::SlotOf(const std::string& key) {
  // This lock covers only the lookup, not the making of a shape. Each Slot is allocated on its
  // own, so the reference stays good after the lock is released, even when other keys are added.
  std::lock_guard lock(_mutex);
  auto& slot = _slots[key];
  if (!slot) slot = std::make_unique<Slot>();
  return *slot;
}

ShapeRef ShapeStore::Get(const PropOrder& order) {
  // The colour is not part of the key, because it is applied to each copy as a tint and the shape
  // is the same without it.
  Slot& slot = SlotOf(fmt::format("{} {}", order.kind, order.variant));
  // Held while the recipe runs: a second thread that wants the same shape waits for it instead of
  // making it again, and threads with other keys go on. The kind must be registered, as the recipe
  // is called without a test for null.
  std::lock_guard lock(slot.mutex);
  if (!slot.prop) slot.prop = Finish(Recipes::FindProp(order.kind)({order.kind, order.variant}), false);
  return slot.prop;
}

ShapeRef ShapeStore::Get(const PlacedBuilding& building) {
  // Houses differ by size, seed and sides even within a kind, so the place is part of the key.
  Slot& slot = SlotOf(fmt::format("{} {} {}", building.order.kind, building.position.x, building.position.z));
  std::lock_guard lock(slot.mutex);
  // The slot only observes a house, unlike a prop, which it keeps. When the last cell lets go of
  // the shape it is freed, and the next request makes it again.
  ShapeRef shape = slot.building.lock();
  if (!shape)
    slot.building = shape = Finish(Recipes::FindBuilding(building.order.kind)(building.order), true);
  return shape;
}

// Goes past the store and its locks and makes the part afresh at each call. Completed like a
// stored one, so that its colliders give the same kinds of solids.
Part ShapeStore::FarPart(const PlacedBuilding& building) {
  BuildingOrder order = building.order;
  order.farOnly = true;
  Part part = Recipes::FindBuilding(order.kind)(order);
  Complete(part);
  return part;
}

// Rounding up gives a rest at the far edges a whole cell: a map 2.5 cells wide has 3 columns.
CellGrid::CellGrid(const Area& map)
    : _origin(map.x0, map.z0),
      _columns(int(std::ceil(map.Width() / kSize))),
      _rows(int(std::ceil(map.Depth() / kSize))) {}

Area CellGrid::AreaOf(size_t index) const {
  // Cells are numbered row by row. With 5 columns, index 7 is column 2 of row 1. The y of these
  // Vec2 values holds the world's z.
  Vec2 corner = _origin + Vec2(float(int(index) % _columns), float(int(index) / _columns)) * kSize;
  return {corner.x, corner.y, corner.x + kSize, corner.y + kSize};
}

std::vector<size_t> CellGrid::CellsIn(const Area& area) const {
  // The first cell is rounded down and the end, which is not included, up. An area from 1.2 to 3.0
  // cells gives cells 1 and 2, not 3. Clamping makes the range empty for an area outside the grid.
  auto first = [](float offset, int count) {
    return int(engine::Clamp(std::floor(offset / kSize), 0.0f, float(count)));
  };
  auto end = [](float offset, int count) {
    return int(engine::Clamp(std::ceil(offset / kSize), 0.0f, float(count)));
  };
  std::vector<size_t> cells;
  for (int z = first(area.z0 - _origin.y, _rows); z < end(area.z1 - _origin.y, _rows); ++z) {
    for (int x = first(area.x0 - _origin.x, _columns); x < end(area.x1 - _origin.x, _columns); ++x) {
      cells.push_back(size_t(z * _columns + x));
    }
  }
  return cells;
}

CellSolids MakeSolids(const City& city, ShapeStore& shapes, Area area) {
  const CityPlan& plan = city.Plan();
  CellSolids cell{std::make_shared<engine::StaticSet>(), {}};
  // The tag marks hits on natural ground; the colliders added through AddCollider carry none.
  if (Mesh ground = MakeGroundCollider(plan, area); !ground.indices.empty()) {
    cell.colliders->AddMesh({}, std::make_shared<engine::CollisionMesh>(ground), LayerOf(PartLayer::Ground),
                            kNaturalGround);
  }
  // Road colliders already have world poses, hence the zero position and yaw. No mesh is passed,
  // so convex ones become hulls.
  for (const PartCollider& c : RoadColliders(plan, area)) AddCollider(cell, c, nullptr, {}, 0, 1);
  for (const PlacedBuilding* building : plan.BuildingsIn(area)) {
    // The loop keeps the temporary Part alive because colliders is a direct member of it. Reaching
    // it through a function that returns a reference could leave it dangling.
    for (const PartCollider& c : ShapeStore::FarPart(*building).colliders) {
      AddCollider(cell, c, MeshOf(c), building->position, building->yaw, 1);
    }
  }
  for (const PlacedProp* prop : plan.PropsIn(area)) {
    ShapeRef shape = shapes.Get(prop->order);
    // Mass is tested before breaksAs, and FindBreakables asks for no mass, so a loose prop that
    // also names a material is listed only as loose.
    if (shape->part.mass > 0) {
      cell.loose.push_back(prop);
      continue;
    }
    if (!shape->part.breaksAs.empty()) continue;  // it comes with the detail
    for (size_t i = 0; i < shape->meshes.size(); ++i) {
      AddCollider(cell, shape->part.colliders[i], shape->meshes[i], prop->position, prop->yaw, prop->scale);
    }
  }
  return cell;
}

std::vector<Breakable> FindBreakables(const City& city, ShapeStore& shapes, Area area) {
  std::vector<Breakable> found;
  for (const PlacedProp* prop : city.Plan().PropsIn(area)) {
    // A prop belongs to the area that holds its origin, even if its shape reaches over the border.
    if (!area.Contains({prop->position.x, prop->position.z})) continue;
    ShapeRef shape = shapes.Get(prop->order);
    if (shape->part.mass <= 0 && !shape->part.breaksAs.empty()) found.emplace_back(prop, shape);
  }
  return found;
}

CellDetail MakeDetail(const City& city, ShapeStore& shapes, Area area) {
  CellDetail cell;
  Vec3 middle = MiddleOf(area);

  // Takes the mesh by value, as the vertices are moved to be relative to the middle.
  auto local = [&](Mesh mesh) {
    for (engine::Vertex& vertex : mesh.vertices) vertex.position -= middle;
    return mesh;
  };
  engine::ModelRef ground = Model::Make({{local(MakeGround(city.Plan(), area, 0)), kNearGround},
                                         {local(MakeGround(city.Plan(), area, 1)), kMiddleGround}});
  cell.groups.push_back({ground, {ModelCopy()}, false});
  AddSeaBed(cell, city.Plan().terrain, area);

  // Maps a shape to its index in cell.groups. An index stays right when the vector grows, where a
  // pointer or reference would not.
  std::unordered_map<const Shape*, size_t> groups;
  // The neighbours' shapes are kept too: the light needs them.
  ForEachPart(
      city, shapes, area.Grown(kLightReach),
      [&](ShapeRef shape, Vec3 position, float yaw, float scale, const PlacedProp* prop,
          const PlacedBuilding*) {
        // Comes before the early returns so that neighbours are kept as well. It also holds on to
        // each shape while its address is a key in groups.
        cell.shapes.push_back(shape);
        if (shape->part.mass > 0 || !area.Contains({position.x, position.z})) return;
        if (!shape->part.breaksAs.empty() || (prop && IsAfloat(*prop))) return;
        // The size before the push is the index of the new group, so the push must follow at once
        // when the shape is new.
        auto [found, isNew] = groups.try_emplace(shape.get(), cell.groups.size());
        if (isNew) cell.groups.push_back({shape->model, {}, true});
        // An alpha of 0, the default of PropOrder, means that the prop has no colour of its own.
        Color tint = prop && prop->order.color.a > 0 ? prop->order.color : Color();
        cell.groups[found->second].copies.push_back({position - middle, yaw, {scale, scale, scale}, tint});
        if (shape->part.solidWalls.y > 0)
          cell.walls.push_back({position - middle, yaw, shape->part.solidWalls});
        for (const PartGlow& glow : shape->part.glows) {
          Vec3 place = position + Quat::Yaw(yaw) * (glow.position * scale);
          cell.glows.push_back(
              {place - middle, engine::ToLinear(glow.color, glow.strength), glow.size / 2, glow.streak});
        }
      });
  return cell;
}

// The soft shade at the foot of a prop: it stands on the ground also where no shadows are drawn. A tree's is as wide as
// most of its crown, and things that lie flat have next to none.
engine::TownShade ShadeUnder(const engine::Bounds& bounds, bool isLamp, Vec3 position, float scale) {
  constexpr float kTree = 3.5f;  // m high
  const bool isTree = bounds.max.y > kTree && !isLamp;
  // A tree 5 m wide gets a half width of 2 m; at scale 1.5 that is 3 m, a square of 6 m. The
  // height is tested before scaling, so a kind counts as a tree at every scale.
  float half =
      isTree ? engine::Clamp(bounds.Size().x * 0.4f, 0.5f, 2.2f) : std::min(1.0f, bounds.Size().x / 2);
  if (isLamp) half = 0.4f;
  half *= scale;
  return {{position.x - half, position.z - half, 2 * half, 2 * half},
          isTree ? 0.9f : engine::Clamp01(bounds.max.y)};
}

engine::LightTile MakeLight(const City& city, ShapeStore& shapes, Area area, const BrokenProps& broken) {
  std::vector<engine::TownLamp> lamps;
  std::vector<engine::TownShade> shades;
  ForEachPart(city, shapes, area.Grown(kLightReach),
              [&](ShapeRef shape, Vec3 position, float yaw, float scale, const PlacedProp* prop,
                  const PlacedBuilding* building) {
                // A broken prop loses both its lamps and its shade when the tile is baked again.
                if (broken.contains(prop)) return;
                for (const PartLight& light : shape->part.lights) {
                  Vec3 place = position + Quat::Yaw(yaw) * (light.position * scale);
                  lamps.push_back({place, engine::ToLinear(light.color, light.strength), light.radius});
                }
                if (building) {
                  // Only what covers the ground shades it.
                  const Area& a = building->area;
                  if (!shape->part.isOpen) shades.push_back({{a.x0, a.z0, a.Width(), a.Depth()}, 1});
                } else if (shape->part.mass <= 0) {
                  // Loose props get no baked shade, which would stay behind when they are pushed
                  // away.
                  shades.push_back(
                      ShadeUnder(shape->model->GetBounds(), !shape->part.lights.empty(), position, scale));
                }
              });
  // Only the width is passed, so the area must be square, as those of CellGrid are.
  return engine::BakeLightTile({area.x0, area.z0}, area.Width(), lamps, shades);
}

FarCell MakeFarCell(const City& city, ShapeStore& shapes, Area area) {
  FarCell far;
  Vec3 middle = MiddleOf(area);
  // The ground of the open sea is never seen.
  bool isDeep =
      city.Plan().terrain.Inland(area.Center()) < -area.Width() && city.Plan().roads.PiecesIn(area).empty();
  // Buildings and props are still added to a deep cell, whose mesh just starts out empty.
  Mesh mesh = isDeep ? Mesh() : MakeGround(city.Plan(), area, 2);
  auto add = [&](const Mesh& part, Vec3 position, float yaw, float scale) {
    Quat turn = Quat::Yaw(yaw);
    // Taken before the vertices are added, since the part's indices count from 0. With 100
    // vertices there already, its index 3 becomes 103.
    uint32_t first = uint32_t(mesh.vertices.size());
    for (engine::Vertex vertex : part.vertices) {
      vertex.position = position + turn * (vertex.position * scale);
      vertex.normal = turn * vertex.normal;
      mesh.vertices.push_back(vertex);
    }
    for (uint32_t index : part.indices) mesh.indices.push_back(first + index);
  };
  for (const PlacedBuilding* building : city.Plan().BuildingsIn(area)) {
    add(ShapeStore::FarPart(*building).levels[Part::kLevels - 1], building->position, building->yaw, 1);
  }
  for (const PlacedProp* placed : city.Plan().PropsIn(area)) {
    const PlacedProp& prop = *placed;
    ShapeRef shape = shapes.Get(prop.order);
    // Loose and breakable props are included here as well. One without a far level has an empty
    // outline and adds nothing.
    add(shape->outline, prop.position, prop.yaw, prop.scale);
    for (const PartGlow& glow : shape->part.glows) {
      if (glow.size < 1.5f) continue;
      Vec3 place = prop.position + Quat::Yaw(prop.yaw) * (glow.position * prop.scale) - middle;
      far.glows.push_back({place, engine::ToLinear(glow.color, glow.strength), glow.size / 2});
    }
  }
  // Without triangles there is no model, but the glows found so far are still returned.
  if (mesh.indices.empty()) return far;
  for (engine::Vertex& vertex : mesh.vertices) vertex.position -= middle;
  far.model = Model::Make(mesh, {6000, true, 350});
  return far;
}

}  // namespace world
