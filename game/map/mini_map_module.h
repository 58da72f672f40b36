#pragma once
// The one door to the map: the navigator, the player's own destination, the arrow for a while, and both maps.

#include <optional>

#include "game/map/navigation/map_targets.h"
#include "game/map/navigation/navigator_module.h"
#include "game/map/navigation/object_highlighter.h"
#include "game/map/radar/radar_map_controller.h"
#include "game/scene/objects/updatable.h"

namespace npc {
class PathHandler;
}  // namespace npc
namespace scene {
class GamePlayHandler;
}  // namespace scene

namespace map {

// Each may be missing.
struct MiniMapBindings {
  engine::Ref<NavigationArrow> arrow;
  engine::Ref<NavigationLineRenderer> line;
  engine::Ref<RadarMapController> radar;
  const HighlightProfile* activeTargetHighlight = nullptr;
  engine::Ref<NavigationCompass> compass;
  ::map::MapTargets::Templates templates;
};

class MiniMapModule : public engine::Tracked, public scene::ILateUpdatable {
 public:
  MiniMapModule(scene::GamePlayHandler& game, const MiniMapBindings& bindings,
                const MiniMapManagerData& data);
  void Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler,
            npc::PathHandler& pathHandler, services::AdvertsProvider& advertsProvider,
            profile::ProfileLevelingProvider* profileLeveling);
  void AddListeners();
  void RemoveListeners();
  void LateUpdateFrame() override;

  engine::Event<> OnMapOpenedEvent, OnMapClosedEvent, OnGpsDestinationSetEvent;
  engine::Event<const std::string& /*icon*/> OnMapIconClickedEvent;
  engine::Event<RadarPlaceGroupInteractionType, const std::string& /*group*/, const std::string& /*icon*/>
      OnMapGroupInteractedEvent;
  engine::Event<RadarMapActionType> OnMapActionClickedEvent;

  NavigatorModule& Navigator() { return _navigator; }
  ::map::MapTargets& MapTargets() { return _mapTargets; }
  const ::map::ObjectHighlighter& ObjectHighlighter() const { return _highlighter; }

  // --- arrow and line on one thing, while the navigator waits ---
  NavigationArrow* Arrow() const { return _arrow.Get(); }
  void ActivateNavigator(engine::Node& target, bool showLine);
  void DeactivateNavigator(const engine::Node& target, bool restoreNavigator = true);
  void RestoreNavigator();  // after somebody has hidden it: once nothing else leads the player

  // --- the player's destination. It ends when he is there, or when a feature begins to lead him. ---
  void SetGpsDestination(engine::Vec3 position);
  void SetMarker(engine::Vec3 position) { SetGpsDestination(position); }
  void SetMarker(const engine::Node& node) { SetGpsDestination(node.Position()); }
  std::optional<engine::Vec3> GpsDestination() const;
  bool IsGpsDestination(engine::Vec3 position) const;  // within a metre
  bool IsAtGpsDestination() const;                     // which then ends
  void ClearGpsDestination(bool restoreNavigator);
  void CancelActiveNavigation();

  // While it is silent, as in a race, only what points without a line leads him. All that has led him before does so
  // again afterwards.
  void SetSilent(bool silent);

  // --- the maps ---
  void FullScreen();
  void MiniScreen();
  void MiniScreenInterstitial();  // as the player closes it
  bool AreTilesLoading() const { return _radar && _radar->AreTilesLoading(); }
  bool IsFullScreen() const { return _isFullScreen; }
  engine::Box* MiniMapRect() const { return _radar ? _radar->MiniMapRect() : nullptr; }
  void SetPlayerIcon(const engine::Sprite* sprite);
  void SetRoute(RoutePoints route, RoutePoints remaining);
  void SetMiniMapZoomMultiplier(float multiplier);
  void SetMiniMapSizeMultiplier(float multiplier);
  void SetMiniMapClickEnabled(bool enabled);
  void SetCompassVisible(bool visible);

  // Tells the navigator, a frame from now, what moves with the player.
  void UpdateTarget();

 private:
  struct GpsState {
    // Metres, whatever the height. On foot he has to be where he can use what is there, if one can stand there at all.
    static constexpr float DeactivationDistance = 8, WalkingDeactivationDistance = 3;
    engine::Ref<engine::Node> Target;
    bool IsWalkable = false;
    bool IsDestinationReached(engine::Vec3 position, bool isDriver) const;
  };
  struct Resting {
    std::optional<engine::Vec3> destination;
    bool isOnDetour = false;
    bool isNavigatorWanted = false;
  };
  template <class Subscribe>
  void ForEachSubscription(Subscribe subscribe);
  void EndActiveTarget(engine::Node* next, bool restoreNavigator);
  void PointAt(engine::Node* target);
  void TellOfDetour();
  void RefreshRadarTarget();
  void ToggleNavigation();
  void OnTargetChanged(TargetList& old, TargetList& next);
  void HandleKeys();
  void PlaySound(const char* key);
  void OnIconClicked(const std::string& icon);
  void OnGroupInteracted(RadarPlaceGroupInteractionType interaction, const std::string& group,
                         const std::string& icon);
  void OnActionClicked(RadarMapActionType action);

  scene::GamePlayHandler& _game;
  const MiniMapManagerData& _data;
  engine::Ref<NavigationArrow> _arrow;
  engine::Ref<NavigationLineRenderer> _line;
  engine::Ref<NavigationCompass> _compass;
  engine::Ref<RadarMapController> _radar;
  ::map::ObjectHighlighter _highlighter;
  ::map::MapTargets _mapTargets;
  NavigatorModule _navigator;
  state::PlayerMachine* _playerMachine = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  npc::PathHandler* _pathHandler = nullptr;
  services::AdvertsProvider* _advertsProvider = nullptr;

  GpsState _gps;
  engine::Ref<engine::Node> _activeTarget;
  engine::Ref<engine::Node> _detour;  // a feature's last one with a line, until that ends it
  bool _showActiveLine = true;
  bool _lastNavigatorState = false;  // whether it showed before the first active target came
  std::optional<Resting> _resting;   // while it is silent
  bool _isFullScreen = false;
};

}  // namespace map
