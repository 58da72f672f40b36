/*
 * Build empties the root, then starts a coroutine that asks for every tile at once and adds the
 * pictures as child boxes, nearest first. Clear raises a version number, by which a coroutine
 * still waiting for a picture learns that it has been replaced, and stops. UpdateVisibility
 * switches the finished tiles on or off against a viewport, by an overlap test that the map's
 * icons share.
 */
#include "game/map/radar/radar_map_grid.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/scene/objects/game_objects.h"

namespace map {

using engine::Vec2;

bool RadarViewportCulling::Overlaps(engine::Box& space, engine::Rect area, engine::Box* viewport) {
  if (!viewport) return true;
  engine::Rect view = viewport->LocalRect();
  // Half the width and half the height are carried as vectors; their absolute parts add up to half
  // the upright box. A square of 100 turned by 45 degrees reaches about 70.7 each way.
  auto carry = [&](Vec2 point) { return viewport->FromScreen(space.ToScreen(point)); };
  Vec2 center = carry(area.Center());
  Vec2 a = carry(area.Center() + Vec2(area.width / 2, 0)) - center,
       b = carry(area.Center() + Vec2(0, area.height / 2)) - center;
  Vec2 reach(std::fabs(a.x) + std::fabs(b.x), std::fabs(a.y) + std::fabs(b.y));
  return view.x <= center.x + reach.x && center.x - reach.x <= view.Right() && view.y <= center.y + reach.y &&
         center.y - reach.y <= view.Top();
}

RadarMapGrid::RadarMapGrid(engine::Box& root) : _root(root) {}

void RadarMapGrid::Build(int gridSize, TileSource source, Vec2 first) {
  Clear();
  if (gridSize > 0) _build = LoadTiles(this, gridSize, std::move(source), first);
}

engine::Task<> RadarMapGrid::LoadTiles(engine::Ref<RadarMapGrid> self, int gridSize, TileSource source,
                                       Vec2 first) {
  int version = self->_version;
  float cell = 1 / float(gridSize);
  std::vector<Vec2> places;
  // Row by row: with a grid of 4, i = 6 is column 2, row 1.
  for (int i = 0; i < gridSize * gridSize; ++i) places.emplace_back(float(i % gridSize), float(i / gridSize));
  std::ranges::stable_sort(
      places, {}, [&](Vec2 place) { return ((place + Vec2(0.5f, 0.5f)) * cell - first).SqrLength(); });
  try {
    std::vector<engine::Task<engine::TextureRef>> loads;  // side by side
    for (Vec2 place : places) loads.push_back(source(int(place.x), int(place.y)));
    // Awaited in sorted order, so a slow near tile holds back those after it.
    for (size_t i = 0; i < places.size(); ++i) {
      engine::TextureRef picture = co_await loads[i];
      // During the wait the grid or its root may have gone, or Clear may have run, so this comes
      // before any use of them.
      if (!self || self->_version != version || !self->_root) co_return;
      // An empty picture leaves a gap, and the others go on.
      if (picture) self->MakeTile(int(places[i].x), int(places[i].y), cell, std::move(picture));
    }
  } catch (const engine::Cancelled&) {
    // The run has ended.
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void RadarMapGrid::MakeTile(int column, int row, float cell, engine::TextureRef picture) {
  engine::Node& node = engine::Node::Create(fmt::format("RadarTile_{0}_{1}", column, row), &_root->GetNode());
  auto& box = node.AddComponent<engine::Box>();
  // Anchors are fractions of the root, so the tiles grow and shrink with it.
  box.SetAnchors(Vec2(float(column), float(row)) * cell, Vec2(float(column + 1), float(row + 1)) * cell);
  constexpr float kOverlap = 2;  // units: the sea would shine through between two edges
  box.SetSize({kOverlap, kOverlap});
  auto& image = node.AddComponent<engine::Image>();
  image.texture = std::move(picture);
  image.blocksTouches = false;
  _tiles.push_back(box);
  ChangedEvent();
}

void RadarMapGrid::UpdateVisibility(engine::Box* viewport) {
  if (!_root) return;
  // A box that is switched off is not laid out, so each tile's corners are taken from the root.
  engine::Rect whole = _root->LocalRect();
  for (engine::Ref<engine::Box>& tile : _tiles) {
    if (!tile) continue;
    auto corner = [&](Vec2 anchor) {
      return Vec2(whole.x + anchor.x * whole.width, whole.y + anchor.y * whole.height);
    };
    Vec2 low = corner(tile->AnchorMin()), size = corner(tile->AnchorMax()) - low;
    tile->GetNode().SetActive(
        RadarViewportCulling::Overlaps(*_root, {low.x, low.y, size.x, size.y}, viewport));
  }
}

void RadarMapGrid::Clear() {
  ++_version;
  _build = engine::Task<>::Done();
  _tiles.clear();
  if (_root) scene::GameObjects::DeleteChildren(_root->GetNode());
}

}  // namespace map
