// How large the map's content is, where it lies in its view, and the route on it.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/radar/radar_map_controller.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/radar/radar_path_graphic.h"
#include "game/player/player_handler.h"

namespace map {
namespace {

using engine::Vec2;
using engine::Vec3;

constexpr Vec2 kMiddle{0.5f, 0.5f};

// What moves by less than a tenth of a unit is left alone.
bool Differs(Vec2 a, Vec2 b) { return (a - b).SqrLength() > 0.01f; }

bool MoveTo(engine::Box& box, Vec2 position) {
  if (!Differs(box.Position(), position)) return false;
  box.SetPosition(position);
  return true;
}

}  // namespace

RadarMapView& RadarMapController::ActiveView() const { return IsFullMapVisible() ? *fullMap : *miniMap; }

float RadarMapController::MapSide() const {
  Vec2 size = _updateState.ViewportSize;
  float zoom = IsFullMapVisible() ? _fullZoom : data->MiniMapZoom / _miniMapZoomMultiplier;
  return std::max(std::min(size.x, size.y), 1.0f) * zoom;
}

float RadarMapController::NormalizedZoom() const {
  return IsFullMapVisible() ? engine::InverseLerp(data->FullMapZoomMin, data->FullMapZoomMax, _fullZoom) : 0;
}

float RadarMapController::CameraYaw() const {
  engine::Node* camera = _player->GetCameraTransform();
  if (!camera) return 0;
  Vec3 forward = camera->Forward().Flat();
  // Who looks at his feet still faces somewhere.
  return YawOf(forward.SqrLength() <= 0.0001f ? Vec3::Cross(camera->Right(), Vec3::Up()) : forward);
}

Vec2 RadarMapController::ToContent(Vec3 world) const {
  return (data->ToMap(world) - kMiddle) * map.root->Size().x;
}

void RadarMapController::CheckViewportSize() {
  if (!Differs(ActiveView().Viewport->ActualSize(), _updateState.ViewportSize)) return;
  Rescale();
  Redraw();
}

void RadarMapController::Rescale() {
  _updateState.ViewportSize = ActiveView().Viewport->ActualSize();
  Vec2 size(MapSide(), MapSide());
  if (Differs(map.root->Size(), size)) map.root->SetSize(size);
  PlaceMiniMap();
  PlaceFullMap();
  _updateState.ContentDirty = true;
}

// All that lies on the map, at once and not at its next turn.
void RadarMapController::Redraw() {
  RefreshIcons(false);
  RefreshIcons(true);
  DrawRoute();
  float now = engine::TheClock().UnscaledTime();
  _updateState.NextMapTime = now + updateSettings.mapInterval;
  _updateState.NextIconsTime = now + updateSettings.iconsInterval;
}

bool RadarMapController::PlaceMiniMap() {
  if (IsFullMapVisible() || !_playerTarget->IsAvailable()) return false;
  bool isMoved = MoveTo(*map.root, -ToContent(_playerTarget->Position()));
  engine::Node& table = miniMap->Root->GetNode();
  engine::Quat turn = engine::Quat::AngleAxis(CameraYaw(), Vec3::Forward());
  if (turn == table.LocalRotation()) return isMoved;
  table.SetLocalRotation(turn);
  return true;
}

void RadarMapController::PlaceFullMap() {
  if (!IsFullMapVisible() || !MoveTo(*map.root, (kMiddle - _fullCenter) * MapSide() + _fullPan)) return;
  _updateState.ContentDirty = true;
  _updateState.NextIconsTime = 0;  // icons that come into view show in this frame
}

void RadarMapController::CenterOn(Vec3 world) {
  _fullPan = {};
  _fullCenter = data->ToMap(world);
  PlaceFullMap();
}

void RadarMapController::Pan(Vec2 delta) {
  if (!data) return;
  _fullPan += delta;
  PlaceFullMap();
  Unselect();
}

// What lies under the crosshair stays there.
void RadarMapController::Zoom(float delta) {
  if (!data) return;
  Vec2 cursor = gps.cursor ? fullMap->Root->FromScreen(gps.cursor->ToScreen({})) : Vec2();
  Vec2 under = _fullCenter + (cursor - _fullPan) / MapSide();
  _fullCenter = {engine::Clamp01(under.x), engine::Clamp01(under.y)};
  _fullPan = cursor;
  _fullZoom = engine::Clamp(_fullZoom + delta, data->FullMapZoomMin, data->FullMapZoomMax);
  Rescale();
  Redraw();
}

void RadarMapController::SetMiniMapZoomMultiplier(float multiplier) {
  multiplier = std::max(multiplier, 1.0f);
  if (std::exchange(_miniMapZoomMultiplier, multiplier) == multiplier || IsFullMapVisible() || !data) return;
  Rescale();
  Redraw();
}

void RadarMapController::SetMiniMapSizeMultiplier(float multiplier) {
  engine::Box& view = *MiniMapRect();
  if (multiplier > 1) {
    if (!_originalMiniMapSize) _originalMiniMapSize = view.Size();
    view.SetSize(*_originalMiniMapSize * multiplier);
  } else if (_originalMiniMapSize) {
    view.SetSize(*std::exchange(_originalMiniMapSize, std::nullopt));
  }
  if (data) CheckViewportSize();
}

// --- the route ---

void RadarMapController::SetRoute(RoutePoints route, RoutePoints remaining) {
  _route.Full = std::move(route);
  _route.Remaining = std::move(remaining);
  if (data) DrawRoute();
}

void RadarMapController::DrawRoute() {
  const std::vector<Vec3>* route = _route.Full   ? _route.Full.get()
                                   : _navigation ? &_navigation->Path()
                                                 : nullptr;
  if (_route.Foreground) _route.Foreground->SetPoints({});
  if (!route || route->size() < 2) return map.path->SetPoints({});

  float thickness = IsFullMapVisible()
                        ? engine::Lerp(data->MaxLineThickness, data->MinLineThickness, NormalizedZoom())
                        : data->MiniMapLineThickness;
  DrawLine(*map.path, *route, thickness);
  map.path->color = _route.Remaining ? map.paleRoute : _route.Strong;
  if (!_route.Remaining) return;
  if (!_route.Foreground) {
    _route.Foreground =
        engine::Node::Create("Remaining route", &map.iconsRoot->GetNode()).AddComponent<RadarPathGraphic>();
    _route.Foreground->GetBox().Fill();
    _route.Foreground->color = _route.Strong;
    RefreshDrawingOrder(true);
  }
  DrawLine(*_route.Foreground, *_route.Remaining, thickness);
}

void RadarMapController::DrawLine(RadarPathGraphic& line, const std::vector<Vec3>& route, float thickness) {
  _pathPoints.clear();
  for (Vec3 point : route) _pathPoints.push_back(ToContent(point));
  line.SetThickness(thickness);
  line.SetPoints(_pathPoints);
}

}  // namespace map
