/*
 * Draws a race route over the city's map tiles. ShowRoute throws the last route away, fits one
 * frame (a centre and pixels per metre) to the route's points, and hands it to the tiles, the line
 * and the markers, so that all three line up. The tiles arrive later, in a task that nobody waits
 * for, but their layer is built before the line and the markers. The task holds its own copies and
 * references, since the route may be cleared meanwhile.
 */
#include "game/minigames/races/ui/race_route_map_view.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/map/radar/map_tiles.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/radar/radar_path_graphic.h"
#include "game/map/targets/radar_place_data.h"
#include "game/minigames/races/tracks/race_air_track_data.h"
#include "game/minigames/races/ui/races_ui_config.h"
#include "game/scene/objects/game_objects.h"

namespace minigames {

namespace make = engine::make;
using engine::Node;
using engine::Vec2;

namespace {

// The least extent that Fit reckons with, so that a route running straight north, with no width at
// all, does not divide by zero.
constexpr float kSmallestArea = 20;  // metres
constexpr float kPadding = 28, kThickness = 9;
constexpr size_t kMostPoints = 2048;
constexpr engine::Color kRouteColor{1, 0.7534727f, 0}, kRouteEdge = engine::Color::Hex(0x14203A);

// Adds what must be kept between the two ends, and the last one.
void KeepCorners(std::span<const Vec2> points, float tolerance, std::vector<Vec2>& kept) {
  // Splits at the point farthest from the chord and repeats on both halves. The first point is not
  // added here: the caller has it already.
  const Vec2 chord = points.back() - points.front();
  size_t farthest = 0;
  float most = tolerance * tolerance;
  for (size_t i = 1; i + 1 < points.size(); ++i) {
    const Vec2 offset = points[i] - points.front();
    // On a closed lap the ends meet and the chord has no length, so distances are taken from the
    // first point instead.
    const float share =
        chord.SqrLength() > 1e-4f ? engine::Clamp01(Vec2::Dot(offset, chord) / chord.SqrLength()) : 0;
    if (const float square = (offset - chord * share).SqrLength(); square > most) most = square, farthest = i;
  }
  // The search starts at 1, so 0 means that nothing lies beyond the tolerance. Otherwise the first
  // half adds the corner as its own last point, and the second half only what follows it.
  if (farthest == 0) return kept.push_back(points.back());
  KeepCorners(points.first(farthest + 1), tolerance, kept);
  KeepCorners(points.subspan(farthest), tolerance, kept);
}

}  // namespace

RaceMapFrame RaceMapProjection::Fit(std::span<const engine::Vec3> points, Vec2 size, float padding) {
  if (points.empty()) return {};
  engine::Bounds area;
  for (engine::Vec3 point : points) area.Add(point);
  // A side of 600 with a padding of 28 leaves 544, which over 200 metres gives 2.72 pixels per
  // metre. The smaller of the two scales wins, so that the route fits both ways.
  auto scale = [&](float units, float metres) {
    return std::max(units - 2 * padding, 1.0f) / std::max(metres, kSmallestArea);
  };
  return {{area.Center().x, area.Center().z},
          std::min(scale(size.x, area.Size().x), scale(size.y, area.Size().z))};
}

std::vector<Vec2> RaceMapProjection::Simplify(std::span<const Vec2> points, float tolerance) {
  if (points.size() < 2) return {points.begin(), points.end()};
  std::vector<Vec2> kept{points.front()};
  KeepCorners(points, tolerance, kept);
  return kept;
}

make::Element RaceRouteMapView::Make(const RacesUIConfig& config, Vec2 size) {
  return make::Picture("RouteMap", size.x, size.y)
      .Tint(config.MapData->BackgroundColor)
      .Component<engine::Mask>()
      .Component<RaceRouteMapView>(&config, size);
}

void RaceRouteMapView::ClearRoute() {
  if (_content) _content->Destroy();
  _content.Clear();
}

void RaceRouteMapView::ShowRoute(const RaceRoute& route) {
  ClearRoute();
  _content = make::Layer("Content").Build(GetNode());
  const RaceMapFrame frame = RaceMapProjection::Fit(*route.Points, _size, kPadding);
  LoadTiles(make::Layer("CityMap").Build(*_content), &_config, frame, _size).Forget();
  AddLine(route, frame);
  if (auto* air = dynamic_cast<const RaceAirTrackData*>(&route.Track)) {
    for (const RaceAirTrackMarker& ring : air->checkpoints)
      AddMarker("Checkpoint", frame.Project(ring.Pose.Position), *_config.RouteCheckpointIcon);
    AddMarker("Finish", frame.Project(air->Finish.Pose.Position), *_config.RouteFinishIcon);
  }
  auto* track = dynamic_cast<const RaceCarTrackData*>(&route.Track);
  if (!track) return;
  for (const RaceTrackLapData& lap : track->laps) {
    for (const RaceTrackPose& gate : lap.checkpoints)
      AddMarker("Checkpoint", frame.Project(gate.Position), *_config.RouteCheckpointIcon);
  }
  // Finishes come in a second pass, after the gates of every lap, so that no later gate is laid
  // over one.
  for (const RaceTrackLapData& lap : track->laps)
    AddMarker("Finish", frame.Project(lap.Finish.Position), *_config.RouteFinishIcon);
}

void RaceRouteMapView::AddLine(const RaceRoute& route, const RaceMapFrame& frame) {
  std::vector<Vec2> projected;
  for (engine::Vec3 point : *route.Points) projected.push_back(frame.Project(point));
  // In pixels, as the points are already projected. It grows to 1.2, then 1.8 and so on, and each
  // pass starts again from all the points, so that errors do not add up.
  float tolerance = 0.8f;
  std::vector<Vec2> visible = RaceMapProjection::Simplify(projected, tolerance);
  while (visible.size() > kMostPoints) visible = RaceMapProjection::Simplify(projected, tolerance *= 1.5f);
  // The dark edge goes first and is 5 wider, so 2.5 of it show on each side.
  for (auto [color, thickness] :
       {std::pair(kRouteEdge, kThickness + 5), std::pair(kRouteColor, kThickness)}) {
    auto& line = make::Layer("Route").Build(*_content).AddComponent<map::RadarPathGraphic>();
    line.color = color;
    line.SetThickness(thickness);
    line.SetPoints(visible);
  }
}

void RaceRouteMapView::AddMarker(const char* name, Vec2 at, const map::RadarPlaceIconData& icon) {
  auto marker = make::Picture(name, icon.Size, icon.Size)
                    .Tint(icon.Color)
                    .Center(at.x, at.y)
                    .With(make::Picture("Icon", 0, 0).Fill(icon.Size / 6).Do([&](Node& node) {
                      node.Require<engine::Image>().SetSprite(icon.Sprite);
                    }));
  marker.Build(*_content).Require<engine::Image>().radius = icon.Size / 2;
}

engine::Task<> RaceRouteMapView::LoadTiles(engine::Ref<Node> cityMap, const RacesUIConfig* config,
                                           RaceMapFrame frame, Vec2 size) {
  const engine::Ref<map::MapTiles> tiles = scene::GameObjects::GetSceneObject<map::MapTiles>();
  const map::RadarMapData& data = *config->MapData;
  if (!tiles || !engine::TheRenderer().IsDrawing()) co_return;
  const Vec2 cell = (data.WorldMax - data.WorldMin) / float(data.GridSize),
             shown = cell * frame.PixelsPerMeter;
  struct Tile {
    int column, row;
    Vec2 at;
    engine::Task<engine::TextureRef> picture;
  };
  std::vector<Tile> wanted;  // all are drawn at once
  for (int index = 0; index < data.GridSize * data.GridSize; ++index) {
    const int column = index % data.GridSize, row = index / data.GridSize;
    const Vec2 at = (data.WorldMin + cell * Vec2(float(column) + 0.5f, float(row) + 0.5f) - frame.Center) *
                    frame.PixelsPerMeter;
    // Leaves out tiles wholly outside the view: with a view 600 wide and tiles of 500, those whose
    // centre is 550 or more from the middle.
    if (2 * std::fabs(at.x) >= size.x + shown.x || 2 * std::fabs(at.y) >= size.y + shown.y) continue;
    wanted.push_back({column, row, at, tiles->Load(column, row)});
  }
  for (Tile& one : wanted) {
    engine::TextureRef picture;
    // A tile that fails leaves a gap and does not stop the others.
    try {
      picture = co_await one.picture;
    } catch (...) {
      if (cityMap) engine::log::Warning("[Races] Route map: {}", engine::MessageOf(std::current_exception()));
    }
    // Either may have gone during the wait, for instance through ClearRoute, so this comes before
    // anything is built.
    if (!cityMap || !tiles) co_return;
    if (!picture) continue;
    // A unit larger, so that no seam shows between two.
    auto tile = make::Picture(fmt::format("MapTile_{}_{}", one.column, one.row), shown.x + 1, shown.y + 1)
                    .Center(one.at.x, one.at.y);
    tile.Build(*cityMap).Require<engine::Image>().texture = picture;
  }
}

}  // namespace minigames
