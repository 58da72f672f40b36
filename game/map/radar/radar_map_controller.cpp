// The map's life, its frame, and what its buttons do.

#include "game/map/radar/radar_map_controller.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "game/core/base/tags_layers.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/places/radar_places_tab_view.h"
#include "game/map/radar/radar_icon_view.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/radar/radar_path_graphic.h"
#include "game/map/targets/radar_target_registry.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/water/water_level.h"

namespace map {

using engine::Vec2;
using engine::Vec3;

void RadarMapController::Init(RadarContext context, player::PlayerHandler& player,
                              NavigationLineRenderer* navigation,
                              profile::ProfileLevelingProvider* profileLeveling, Callbacks callbacks) {
  _player = &player;
  _profileLeveling = profileLeveling;
  _playerTarget = std::make_unique<RadarPlayerTarget>(player, playerIcon);
  _navigation = navigation;
  _callbacks = std::move(callbacks);
  _fullZoom = data ? data->FullMapZoom : 1;
  _route.Strong = map.path->color;
  if (updateSettings.mapInterval < MinimumUpdateIntervalSeconds)
    updateSettings.mapInterval = DefaultMapUpdateIntervalSeconds;
  if (updateSettings.iconsInterval < MinimumUpdateIntervalSeconds)
    updateSettings.iconsInterval = DefaultIconsUpdateIntervalSeconds;
  if (placesTab) placesTab->Init(context);
  if (!data) engine::log::Error("[Radar] RadarMapData is not assigned. Map rendering is disabled.");

  RadarTargetRegistry::Changed.Add(this, &RadarMapController::RefreshPlaces);
  BuildMaps();
  RefreshPlaces();
  SubscribeInputs();
  RefreshGpsButtons();
  SetFullMapVisible(false);
}

void RadarMapController::BuildMaps() {
  if (!data) return;
  for (RadarMapView* view : {miniMap.Get(), fullMap.Get()}) view->Background->color = data->BackgroundColor;
  _grid = std::make_unique<RadarMapGrid>(*map.picturesRoot);
  _grid->ChangedEvent.Add(this, [this] { _updateState.ContentDirty = true; });
  if (tiles) _grid->Build(data->GridSize, tiles, data->ToMap(_playerTarget->Position()));
}

// All of these end with this component.
void RadarMapController::SubscribeInputs() {
  SetMiniMapClickEnabled(true);
  fullMap->PanRequestedEvent.Add(this, &RadarMapController::Pan);
  fullMap->ZoomRequestedEvent.Add(this, &RadarMapController::Zoom);
  fullMap->TappedEvent.Add(this, &RadarMapController::OnTapped);
  if (placesTab) {
    placesTab->FocusRequested.Add(this, [this](IRadarTarget* target) { FocusTarget(target, false); });
    placesTab->GroupInteracted.Add(this, &RadarMapController::OnGroupInteracted);
  }
  if (_profileLeveling) _profileLeveling->OnFeatureUnlockedEvent.Add(this, [this](auto) { RefreshPlaces(); });
  gps.setButton->OnClick.Add(this, &RadarMapController::SetGps);
  gps.cancelButton->OnClick.Add(this, &RadarMapController::CancelGps);
  gps.showPlayerButton->OnClick.Add(this, &RadarMapController::ShowPlayer);
  gps.showTargetButton->OnClick.Add(this, &RadarMapController::ShowTarget);
  gps.closeButton->OnClick.Add(this, &RadarMapController::CloseFullMap);
}

void RadarMapController::OnDestroyed() {
  RadarTargetRegistry::Changed.Remove(this, &RadarMapController::RefreshPlaces);
  if (_grid) _grid->Dispose();
}

void RadarMapController::OnLateUpdate() {
  if (!_player || !data || !ActiveView().IsActive()) return;
  CheckViewportSize();
  if (PlaceMiniMap()) _updateState.MiniMapTransformDirty = true;
  if (std::exchange(_placesDirty, false)) BuildIcons();
  RefreshIcons(true);

  float now = engine::TheClock().UnscaledTime();
  if (now >= _updateState.NextMapTime) {
    _updateState.NextMapTime = now + updateSettings.mapInterval;
    if (std::exchange(_updateState.MiniMapTransformDirty, false)) _updateState.ContentDirty = true;
    DrawRoute();
  }
  if (std::exchange(_updateState.ContentDirty, false)) _grid->UpdateVisibility(ActiveView().Viewport.Get());
  if (now >= _updateState.NextIconsTime) {
    _updateState.NextIconsTime = now + updateSettings.iconsInterval;
    RefreshDrawingOrder(false);
    RefreshIcons(false);
    RefreshGpsButtons();  // the target may have been destroyed
  }
}

// --- the two views ---

bool RadarMapController::IsFullMapVisible() const { return fullMap->GetNode().IsActiveSelf(); }
engine::Box* RadarMapController::MiniMapRect() const {
  return miniMap->GetNode().GetComponent<engine::Box>();
}

void RadarMapController::SetFullMapVisible(bool visible) {
  if (!visible) Unselect();
  miniMap->GetNode().SetActive(!visible);
  fullMap->GetNode().SetActive(visible);
  if (visible && data) {
    _listedFrom = _playerTarget->Position();
    BuildIcons();
  }
  if (visible && placesTab) placesTab->ScrollToStart();
  map.root->GetNode().SetParent(&ActiveView().Root->GetNode(), false);
  if (!data) return;
  if (visible) _fullPan = {};
  if (visible && _playerTarget->IsAvailable()) _fullCenter = data->ToMap(_playerTarget->Position());
  Rescale();
  Redraw();
  IRadarTarget* selection = RadarTargetRegistry::DefaultSelection.Get();
  if (visible && IsAvailable(selection)) SelectTarget(*selection, true, false);
}

void RadarMapController::SetMiniMapClickEnabled(bool enabled) {
  miniMap->ClickRequestedEvent.Remove(this, &RadarMapController::OpenFullMap);
  if (enabled) miniMap->ClickRequestedEvent.Add(this, &RadarMapController::OpenFullMap);
}

void RadarMapController::OpenFullMap() {
  _callbacks.openFullMap ? _callbacks.openFullMap() : SetFullMapVisible(true);
}
void RadarMapController::CloseFullMap() {
  _callbacks.closeFullMap ? _callbacks.closeFullMap() : SetFullMapVisible(false);
}

// --- the destination ---

void RadarMapController::SetNavigationTarget(engine::Node* target) {
  _navigationTarget = target;
  RefreshGpsButtons();
}

// Another place may take the route's place at any time: the story's is nearly always there.
void RadarMapController::RefreshGpsButtons() {
  constexpr float kSamePlace = 1;  // m
  const bool hasTarget = _navigationTarget.IsAlive();
  const bool isThere =
      hasTarget && data && (_navigationTarget->Position() - UnderCrosshair()).Flat().Length() < kSamePlace;
  gps.showTargetButton->GetNode().SetActive(hasTarget);
  gps.setButton->GetNode().SetActive(!isThere);
  gps.cancelButton->GetNode().SetActive(hasTarget);
}

Vec3 RadarMapController::UnderCrosshair() const { return data->ToWorld(_fullCenter - _fullPan / MapSide()); }

std::optional<Vec3> RadarMapController::TryGetCursorPosition() const {
  if (!data) return std::nullopt;
  constexpr float kReach = 1000;  // metres above and below the player
  Vec3 place = UnderCrosshair();
  // A chosen place may lie on a tower, and what is below it would lead him to the wrong floor.
  for (const IconEntry& entry : _icons) {
    constexpr float kSamePlace = 1;  // m
    if (entry.Target && entry.View->IsSelected() &&
        (entry.Target->Position() - place).Flat().Length() < kSamePlace)
      return entry.Target->Position();
  }
  float own = _playerTarget->Position().y;
  bool hasWater = scene::WaterLevel::IsKnown();
  float floor = hasWater ? scene::WaterLevel::Height() : -std::numeric_limits<float>::infinity();

  engine::Hit hits[32];
  int count = engine::ThePhysics().RaycastAll({place.x, own + kReach, place.z}, {0, -1, 0}, 2 * kReach,
                                              engine::LayerMask(core::TagsLayers::GetGroundLayers()), hits);
  while (count > 0 && hits[count - 1].point.y < floor) --count;
  if (count > 0) {
    place.y = hits[count - 1].point.y;
  } else if (groundHeight) {
    place.y = std::max(groundHeight({place.x, place.z}), floor);
  } else {
    place.y = hasWater ? floor : own;
  }
  return place;
}

void RadarMapController::SetGps() {
  std::optional<Vec3> position = TryGetCursorPosition();
  if (!_callbacks.setGps || !position) return;
  _callbacks.setGps(*position);
  ActionClicked(RadarMapActionType::SetGps);
}

void RadarMapController::CancelGps() {
  if (!_navigationTarget) return;
  if (_callbacks.cancelNavigation) _callbacks.cancelNavigation();
  SetNavigationTarget(nullptr);
  ActionClicked(RadarMapActionType::UnsetGps);
}

// --- focus ---

void RadarMapController::ShowPlayer() {
  if (!IsAvailable(_playerTarget.get())) return;
  FocusTarget(_playerTarget.get(), false);
  ActionClicked(RadarMapActionType::ShowPlayer);
}

void RadarMapController::ShowTarget() {
  if (!_navigationTarget || !data) return;
  CenterOn(_navigationTarget->Position());
  Unselect();
  ActionClicked(RadarMapActionType::ShowTarget);
}

void RadarMapController::FocusTarget(IRadarTarget* target, bool forceScroll) {
  if (!data || !IsAvailable(target)) return;
  if (!IsFullMapVisible()) OpenFullMap();
  SelectTarget(*target, forceScroll, true);
}

void RadarMapController::SelectTarget(IRadarTarget& target, bool forceScroll, bool center) {
  if (center) CenterOn(target.Position());
  if (placesTab)
    target.Icon()->IsListed() ? placesTab->Select(&target, forceScroll) : placesTab->UnselectAll();
  for (const IconEntry& entry : _icons) entry.View->SetSelected(entry.Target == &target);
}

void RadarMapController::Unselect() {
  if (placesTab) placesTab->UnselectAll();
  for (const IconEntry& entry : _icons) entry.View->SetSelected(false);
}

void RadarMapController::OnGroupInteracted(const RadarPlaceGroupData* group,
                                           RadarPlaceGroupInteractionType interaction, IRadarTarget* target) {
  if (group && target && target->Icon()) GroupInteracted(interaction, group->Id, target->Icon()->Id);
}

}  // namespace map
