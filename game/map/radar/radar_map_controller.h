#pragma once
// Both maps: the small one that follows the player and turns with his view, and the large one that he pans and zooms.
// Their content (tiles, route, icons) exists once and moves to the view that shows. radar_screen.cpp builds them.

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/map/places/radar_context.h"
#include "game/map/radar/radar_map_grid.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_player_target.h"

namespace engine {
class Box;
class Button;
}  // namespace engine

namespace map {

class NavigationLineRenderer;
class RadarIconView;
class RadarMapData;
class RadarMapView;
class RadarPathGraphic;
class RadarPlacesTabView;

ENGINE_ENUM(RadarMapActionType, SetGps, UnsetGps, ShowPlayer, ShowTarget);

// Shared, so that its owner may go on changing it. Null: none.
using RoutePoints = std::shared_ptr<const std::vector<engine::Vec3>>;

class RadarMapController : public engine::Component {
 public:
  static constexpr float MinimumUpdateIntervalSeconds = 0.1f;
  static constexpr float DefaultMapUpdateIntervalSeconds = 0.1f, DefaultIconsUpdateIntervalSeconds = 0.2f;

  struct MapBindings {
    engine::Ref<engine::Box> root, picturesRoot;
    engine::Ref<RadarPathGraphic> path;
    engine::Ref<engine::Box> iconsRoot;
    const engine::Template* iconTemplate = nullptr;
    engine::Color paleRoute;  // of the whole route, while a remaining one lies on it
  };
  struct GpsControls {
    engine::Ref<engine::Button> showPlayerButton, showTargetButton, setButton, cancelButton, closeButton;
    engine::Ref<engine::Box> cursor;
  };
  struct UpdateSettings {
    float mapInterval = DefaultMapUpdateIntervalSeconds, iconsInterval = DefaultIconsUpdateIntervalSeconds;
  };
  struct Callbacks {
    std::function<void(engine::Vec3)> setGps;
    std::function<void()> cancelNavigation, openFullMap, closeFullMap;
  };

  const RadarMapData* data = nullptr;  // without it the map stays empty
  RadarMapGrid::TileSource tiles;
  std::function<float(engine::Vec2)> groundHeight;  // for places whose ground is not loaded
  engine::Ref<RadarMapView> miniMap, fullMap;
  MapBindings map;
  const RadarPlaceIconData* playerIcon = nullptr;
  engine::Ref<RadarPlacesTabView> placesTab;
  GpsControls gps;
  UpdateSettings updateSettings;

  engine::Event<const std::string& /*icon*/> IconClicked;
  engine::Event<RadarPlaceGroupInteractionType, const std::string& /*group*/, const std::string& /*icon*/>
      GroupInteracted;
  engine::Event<RadarMapActionType> ActionClicked;

  void Init(RadarContext context, player::PlayerHandler& player, NavigationLineRenderer* navigation,
            profile::ProfileLevelingProvider* profileLeveling, Callbacks callbacks);

  void SetFullMapVisible(bool visible);
  bool IsFullMapVisible() const;
  // Without a route of its own it shows that of the navigation line.
  void SetRoute(RoutePoints route, RoutePoints remaining);
  void SetNavigationTarget(engine::Node* target);
  void SetPlayerIcon(const engine::Sprite* sprite);  // null: his own again
  void SetMiniMapZoomMultiplier(float multiplier);   // 1 or more: shows so much more of the world
  void SetMiniMapSizeMultiplier(float multiplier);   // 1 or more
  void SetMiniMapClickEnabled(bool enabled);
  void RefreshPlaces() { _placesDirty = true; }  // at the end of the frame, however often it is asked
  engine::Box* MiniMapRect() const;
  bool AreTilesLoading() const { return _grid && _grid->IsBuilding(); }
  // The place of the world under the full map's crosshair.
  std::optional<engine::Vec3> TryGetCursorPosition() const;

  void OnLateUpdate() override;
  void OnDestroyed() override;
  int UpdateOrder() const override { return 1100; }  // after the scene's root has moved the camera

 private:
  struct IconEntry {
    engine::Ref<IRadarTarget> Target;
    const RadarPlaceIconData* Icon = nullptr;  // for which its view was made
    engine::Ref<RadarIconView> View;
    int RenderOrder = 0;
    bool BehindRoute = false;
    bool ReadRenderKeys();  // true when they have changed
  };

  // radar_map_controller.cpp
  void BuildMaps();
  void SubscribeInputs();
  void RefreshGpsButtons();
  engine::Vec3 UnderCrosshair() const;  // at no height
  void OpenFullMap();
  void CloseFullMap();
  void SetGps();
  void CancelGps();
  void ShowPlayer();
  void ShowTarget();
  void FocusTarget(IRadarTarget* target, bool forceScroll);
  void SelectTarget(IRadarTarget& target, bool forceScroll, bool center);
  void Unselect();
  void OnGroupInteracted(const RadarPlaceGroupData* group, RadarPlaceGroupInteractionType interaction,
                         IRadarTarget* target);

  // radar_map_placement.cpp
  RadarMapView& ActiveView() const;
  float MapSide() const;
  float NormalizedZoom() const;
  float CameraYaw() const;
  engine::Vec2 ToContent(engine::Vec3 world) const;  // units from the middle of the map
  void CheckViewportSize();
  void Rescale();
  void Redraw();
  bool PlaceMiniMap();  // true when it has moved or turned
  void PlaceFullMap();
  void CenterOn(engine::Vec3 world);
  void Pan(engine::Vec2 delta);
  void Zoom(float delta);
  void DrawRoute();
  void DrawLine(RadarPathGraphic& line, const std::vector<engine::Vec3>& route, float thickness);

  // radar_map_icons.cpp
  bool IsAvailable(const IRadarTarget* target) const;
  void BuildIcons();
  IconEntry MakeEntry(IRadarTarget& target);
  void RefreshDrawingOrder(bool force);
  bool IsFrequent(const IconEntry& entry) const;
  void RefreshIcons(bool frequent);
  void UpdateIcon(const IconEntry& entry);
  void KeepNamesApart();
  void ApplyAppearance(RadarIconView& view, const IRadarTarget& target);
  engine::Rect FreeArea(engine::Box& viewport) const;
  engine::Vec2 BesidePlayer(engine::Vec2 position, float radius) const;
  engine::Vec2 ClampToViewport(engine::Vec2 position, engine::Vec2 margin) const;
  void OnIconClicked(IRadarTarget* target);
  void OnTapped(engine::Vec2 pixels);

  player::PlayerHandler* _player = nullptr;
  profile::ProfileLevelingProvider* _profileLeveling = nullptr;
  engine::Ref<NavigationLineRenderer> _navigation;
  Callbacks _callbacks;
  std::unique_ptr<RadarPlayerTarget> _playerTarget;
  const engine::Sprite* _playerIconOverride = nullptr;
  std::unique_ptr<RadarMapGrid> _grid;
  std::vector<IconEntry> _icons;  // later ones lie on top
  bool _placesDirty = false;
  engine::Vec3 _listedFrom;  // where he opened the full map: its list keeps its order until he opens it again

  struct RouteState {
    RoutePoints Full, Remaining;
    engine::Ref<RadarPathGraphic> Foreground;
    engine::Color Strong;
  } _route;
  std::vector<engine::Vec2> _pathPoints;  // kept for its memory
  engine::Ref<engine::Node> _navigationTarget;

  float _fullZoom = 1, _miniMapZoomMultiplier = 1;
  std::optional<engine::Vec2> _originalMiniMapSize;
  engine::Vec2 _fullCenter{0.5f, 0.5f};  // the map coordinate in the middle, before the pan
  engine::Vec2 _fullPan;                 // units

  struct UpdateState {
    float NextMapTime = 0, NextIconsTime = 0;  // unscaled seconds
    engine::Vec2 ViewportSize;
    bool ContentDirty = false, MiniMapTransformDirty = false;
  } _updateState;
};

}  // namespace map
