/*
 * Decides what leads the player: the navigator's own target list, or one active target that stands
 * in front of it, which is either the player's GPS destination or something a feature points at.
 * Init has to run before AddListeners, because the subscriptions read _playerMachine and _radar.
 * Events then change the state, while LateUpdateFrame reads the keys, ends targets that are
 * reached or gone and moves the guides. _activeTarget, _detour and _gps.Target can outlive or
 * share a node, so changes go through ActivateNavigator, EndActiveTarget and ClearGpsDestination,
 * which keep the navigator, arrow, line and radar in step.
 */
#include "game/map/mini_map_module.h"

#include "engine/audio/audio.h"
#include "engine/audio/clip.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/base/event_channel.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/word_ids.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/guides/navigation_compass.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/mini_map_manager_data.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/routes/navigation_lift.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/world/world_module.h"

namespace map {

using engine::Node;
using engine::Vec3;

// _game and _data are kept as references and must outlive the module. _mapTargets and _navigator
// are built from members before them, so the order of declaration in the class matters.
MiniMapModule::MiniMapModule(scene::GamePlayHandler& game, const MiniMapBindings& bindings,
                             const MiniMapManagerData& data)
    : _game(game),
      _data(data),
      _arrow(bindings.arrow),
      _line(bindings.line),
      _compass(bindings.compass),
      _radar(bindings.radar),
      _highlighter(bindings.activeTargetHighlight),
      _mapTargets(_compass.Get(), bindings.templates),
      _navigator(_highlighter, _arrow.Get(), _line.Get(), _mapTargets) {}

void MiniMapModule::Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler,
                         npc::PathHandler& pathHandler, services::AdvertsProvider& advertsProvider,
                         profile::ProfileLevelingProvider* profileLeveling) {
  if (_arrow) _arrow->Init(playerHandler);
  if (_line) _line->Init(playerHandler, pathHandler);
  if (_compass) _compass->Init(playerHandler);
  _playerMachine = &playerMachine;
  _playerHandler = &playerHandler;
  _pathHandler = &pathHandler;
  _advertsProvider = &advertsProvider;
  // Without a bound radar the scene is searched for one. If that finds nothing, the module works
  // on without maps, which is why later uses of _radar test it first.
  if (!_radar) _radar = scene::GameObjects::GetSceneObject<RadarMapController>();
  if (!_radar) return;
  // Closing from the radar goes through MiniScreenInterstitial, so it brings an advert; code that
  // closes the map itself can call MiniScreen and show none.
  _radar->Init({_game.MissionsHandler}, playerHandler, _line.Get(), profileLeveling,
               {.setGps = [this](Vec3 position) { SetGpsDestination(position); },
                .cancelNavigation = [this] { CancelActiveNavigation(); },
                .openFullMap = [this] { FullScreen(); },
                .closeFullMap = [this] { MiniScreenInterstitial(); }});
}

// One list serves both Add and Remove, so a subscription entered here is also taken back.
// _playerMachine must be set by then.
template <class Subscribe>
void MiniMapModule::ForEachSubscription(Subscribe subscribe) {
  state::ExplorationState& exploring = _playerMachine->ExplorationState;
  subscribe(exploring.OnWalkingEvent, this, &MiniMapModule::UpdateTarget);
  subscribe(exploring.OnDrivingEvent, this, &MiniMapModule::UpdateTarget);
  subscribe(_game.Machine->ArrestedState.OnEnterStateEvent, &_navigator, &NavigatorModule::Disable);
  subscribe(_game.Machine->KilledState.OnEnterStateEvent, &_navigator, &NavigatorModule::Disable);
  subscribe(exploring.OnEnterStateEvent, &_navigator, &NavigatorModule::Enable);
  if (_data.mapOpenEvent) subscribe(_data.mapOpenEvent->OnRaised, this, &MiniMapModule::FullScreen);
  subscribe(_game.EventMachine->OnMissionWidgetClicked, this, &MiniMapModule::ToggleNavigation);
  subscribe(_navigator.OnTargetChanged, this, &MiniMapModule::OnTargetChanged);
  subscribe(_navigator.OnNavigationUpdated, this, &MiniMapModule::RefreshRadarTarget);
  // The radar's own events come last, as this return skips whatever follows it.
  if (!_radar) return;
  subscribe(_radar->IconClicked, this, &MiniMapModule::OnIconClicked);
  subscribe(_radar->GroupInteracted, this, &MiniMapModule::OnGroupInteracted);
  subscribe(_radar->ActionClicked, this, &MiniMapModule::OnActionClicked);
}

void MiniMapModule::AddListeners() {
  ForEachSubscription([](auto& event, auto* owner, auto method) { event.Add(owner, method); });
  if (_compass) _compass->AddListeners();
  // Brings the radar up to date with changes made while nothing was listening.
  RefreshRadarTarget();
}

void MiniMapModule::RemoveListeners() {
  ForEachSubscription([](auto& event, auto* owner, auto method) { event.Remove(owner, method); });
  if (_compass) _compass->RemoveListeners();
}

// Targets are ended before the guides move, so arrow and line do not spend this frame on a place
// already reached or a node already gone.
void MiniMapModule::LateUpdateFrame() {
  HandleKeys();
  if (IsAtGpsDestination()) ClearGpsDestination(true);
  // A reference that is not empty yet tests false once held a node that no longer exists. The
  // player's destination, if there is one, takes over.
  if (!_activeTarget.IsEmpty() && !_activeTarget) EndActiveTarget(_gps.Target.Get(), true);  // it is gone
  if (!_detour.IsEmpty() && !_detour) {
    _detour.Clear();
    TellOfDetour();
  }
  if (_arrow && _arrow->IsActive()) _arrow->LateUpdateFrame();
  if (_line && _line->IsActive()) _line->LateUpdateFrame();
  if (_compass && _compass->IsActive()) _compass->LateUpdateFrame();
  _navigator.UpdateTarget();
}

void MiniMapModule::UpdateTarget() {
  // The transform is read inside the delayed call, so the navigator gets the one that moves the
  // player a frame later, not the one at the time of the event.
  _game.ExecuteDelayed([this] { _navigator.SetPlayerTransform(_playerHandler->GetMovingTransform()); },
                       engine::Wait::Frame());
}

// --- the active target ---

void MiniMapModule::ActivateNavigator(Node& target, bool showLine) {
  // Only a feature's target with a line counts as a detour. The player's destination has a line
  // too, but is told apart by its node.
  const bool isDetour = showLine && _gps.Target != &target;
  if (isDetour) _detour = target;
  // While silent, the detour is only noted; SetSilent(false) activates it later.
  if (isDetour && _resting) {
    _resting->isOnDetour = true;
    return TellOfDetour();
  }
  // Saved for the first active target only. A second one would find the navigator already hidden
  // by the first and store that instead.
  if (!_activeTarget) _lastNavigatorState = _navigator.IsWanted();
  _activeTarget = target;
  _showActiveLine = showLine;
  TellOfDetour();
  _navigator.SetVisible(false);
  // This also turns the arrow and line: with the navigator hidden, it reaches PointAt for the
  // active target.
  RefreshRadarTarget();
}

// A target that is neither the detour nor active changes nothing. When a feature's target ends,
// the player's destination leads again; when the destination itself ends, nothing follows it.
void MiniMapModule::DeactivateNavigator(const Node& target, bool restoreNavigator) {
  if (_detour == &target) {
    _detour.Clear();
    TellOfDetour();
  }
  if (_activeTarget == &target)
    EndActiveTarget(_gps.Target != &target ? _gps.Target.Get() : nullptr, restoreNavigator);
}

void MiniMapModule::RestoreNavigator() {
  if (_activeTarget) {
    // The navigator stays hidden behind the active target; EndActiveTarget shows it once nothing
    // is left and restoring is asked for.
    _lastNavigatorState = true;
  } else {
    _navigator.SetVisible(true);
  }
}

// Callers pass either null or the player's destination as next, and the destination is shown with
// a line, hence _showActiveLine goes back to true.
void MiniMapModule::EndActiveTarget(Node* next, bool restoreNavigator) {
  _activeTarget = next;
  _showActiveLine = true;
  TellOfDetour();
  PointAt(_activeTarget.Get());
  // While next still leads, the saved state is kept for the time when that ends as well.
  if (!_activeTarget && restoreNavigator) _navigator.SetVisible(_lastNavigatorState);
  RefreshRadarTarget();
}

void MiniMapModule::TellOfDetour() {
  using Detour = NavigatorModule::Detour;
  // If detour A has a line and a pointer B without one is activated after it, _activeTarget is B
  // and _detour is still A, so A is reported as PutAway. Once A is active again it is Shown.
  _navigator.SetDetour(!_detour ? Detour::None : _activeTarget == _detour ? Detour::Shown : Detour::PutAway);
}

// Targets are compared first, so repeated refreshes do not start the arrow's animation or set the
// line anew for the same node.
void MiniMapModule::PointAt(Node* target) {
  Node* lineTarget = _showActiveLine ? target : nullptr;
  if (_arrow && _arrow->ActiveTarget() != target) _arrow->Animate(target);
  if (_line && _line->ActiveTarget() != lineTarget) _line->SetTarget(lineTarget);
}

void MiniMapModule::RefreshRadarTarget() {
  Node* target = nullptr;
  // The active target outlasts a list that ends, though the empty one that follows counts as shown.
  if (_navigator.IsVisible() && (_navigator.ActiveTarget() || !_activeTarget)) {
    target = _navigator.ActiveLineTarget();
  } else if (_activeTarget) {
    PointAt(_activeTarget.Get());
    // A target without a line still gets the arrow, but the radar is given null.
    if (_showActiveLine) target = _activeTarget.Get();
  }
  if (_radar) _radar->SetNavigationTarget(target);
}

// A click on the mission widget puts away what leads, or else drops the player's destination and
// brings back the nearest target or the waiting detour.
void MiniMapModule::ToggleNavigation() {
  if (_navigator.IsLeading()) {
    // Or a pointer that stands on the way would take the arrow and the line that he puts away.
    if (_activeTarget && _activeTarget != _gps.Target) EndActiveTarget(_gps.Target.Get(), false);
    return _navigator.SetVisible(false);
  }
  ClearGpsDestination(false);
  if (_navigator.IsEnabled() || !_detour) return _navigator.ShowNearestTarget();
  ActivateNavigator(*_detour, true);
  // Has to follow ActivateNavigator, which may just have saved the navigator as hidden.
  _lastNavigatorState = true;  // what comes after it is shown too
}

// The story takes its way up again after each arrest, death and job. That is no new goal, and leaves the player his
// own.
void MiniMapModule::OnTargetChanged(TargetList& last, TargetList& next) {
  // The shared empty list only means that nothing is there, so it is not marked as known and does
  // not end the destination.
  if (&next == TargetList::Empty().get()) return;
  // Marked before the comparison below, so a list that is merely set again counts as known too.
  bool isKnown = std::exchange(next.IsKnown, true);
  if (&next == &last) return;
  // With a destination set, a list seen before is hidden and the destination stays. A new list
  // that does not give way ends the destination instead.
  if ((next.GivesWay || isKnown) && _gps.Target) {
    next.Visible = false;
  } else {
    ClearGpsDestination(false);
  }
}

// --- the player's destination ---

bool MiniMapModule::GpsState::IsDestinationReached(Vec3 position, bool isDriver) const {
  // Compared as squares, without height. A place 3 m east and 4 m north gives 25: within 8 * 8 =
  // 64 for a driver, but beyond 3 * 3 = 9 on foot where the place is walkable.
  const float reach = isDriver || !IsWalkable ? DeactivationDistance : WalkingDeactivationDistance;
  return Target && (Target->Position() - position).Flat().SqrLength() <= reach * reach;
}

void MiniMapModule::SetGpsDestination(Vec3 position) {
  // Restoring here lets ActivateNavigator save how the navigator stood before the old destination,
  // not the hidden state that one caused.
  ClearGpsDestination(true);
  _gps.Target = Node::Create("Radar GPS Destination");
  _gps.Target->SetPosition(position);
  constexpr float kBeside = 1.5f;  // m
  Vec3 nearest;
  // Only whether a pedestrian position was found matters; nearest is not used. Without a path
  // handler the place counts as not walkable, so the wide reach holds on foot as well.
  _gps.IsWalkable = _pathHandler && _pathHandler->GetNearestPedestrianPosition(position, nearest, kBeside);
  _navigator.SetOwnDestination(true);
  ActivateNavigator(*_gps.Target, true);
  if (_compass) _compass->SetFocus(_gps.Target.Get());
  // The player is told at once, but the destination stays until LateUpdateFrame finds him there
  // and clears it.
  if (IsAtGpsDestination()) _game.EventMachine->FireSuccessNotify(core::WordIDs::map_right_here);
  OnGpsDestinationSetEvent();
}

bool MiniMapModule::IsAtGpsDestination() const {
  const Node* player = _playerHandler->GetMovingTransform();
  // IsDestinationReached is false without a target, so _gps.Target may be read after it. A lift
  // door in between means he has not arrived, however near he is.
  return player && _gps.IsDestinationReached(player->Position(), _playerHandler->IsDriver()) &&
         !NavigationLift::DoorBetween(player->Position(), _gps.Target->Position());
}

std::optional<Vec3> MiniMapModule::GpsDestination() const {
  return _gps.Target ? std::optional(_gps.Target->Position()) : std::nullopt;
}

bool MiniMapModule::IsGpsDestination(Vec3 position) const {
  // Height counts here, unlike on arrival: a point 2 m straight above gives 4 and is a different
  // place.
  return _gps.Target && (_gps.Target->Position() - position).SqrLength() <= 1;
}

void MiniMapModule::ClearGpsDestination(bool restoreNavigator) {
  if (!_gps.Target) return;
  // Emptied first, so a nested call returns at once and nothing falls back to the old node. The
  // node is destroyed last, since DeactivateNavigator and the compass still deal with it.
  Node& target = *std::exchange(_gps.Target, nullptr);
  _navigator.SetOwnDestination(false);
  DeactivateNavigator(target, restoreNavigator);
  if (_compass) _compass->SetFocus(nullptr);
  target.Destroy();
}

// Takes away one layer per call: the destination, then a feature's target, then the navigator. A
// detour ended this way stays in _detour, so ToggleNavigation can bring it back.
void MiniMapModule::CancelActiveNavigation() {
  if (_gps.Target) {
    ClearGpsDestination(true);
  } else if (_activeTarget) {
    EndActiveTarget(nullptr, true);
  } else if (_navigator.ActiveTarget()) {
    _navigator.SetVisible(false);
  }
}

void MiniMapModule::SetSilent(bool silent) {
  // _resting holds a value exactly while silent, so a repeated call with the same value does
  // nothing.
  if (silent == _resting.has_value()) return;
  _navigator.SetSilent(silent);
  if (silent) {
    // The position is copied, because clearing destroys the node that carries it.
    Resting now{.destination = GpsDestination()};
    ClearGpsDestination(true);
    // Asked after the destination is cleared, so whatever is still active belongs to a feature.
    // Ending it restores the navigator, and only then does IsWanted tell what to bring back.
    now.isOnDetour = _activeTarget.IsAlive();
    if (now.isOnDetour) EndActiveTarget(nullptr, true);
    now.isNavigatorWanted = _navigator.IsWanted();
    _navigator.SetVisible(false);
    _resting = now;
  } else {
    // _resting is emptied before anything is activated, or ActivateNavigator would only note the
    // detour again and return.
    const Resting before = *std::exchange(_resting, std::nullopt);
    // Rebuilt from the bottom up: the navigator first, so its state is saved by the next step,
    // then the detour, and the destination last, so that it leads.
    if (before.isNavigatorWanted) _navigator.SetVisible(true);
    if (before.isOnDetour && _detour) ActivateNavigator(*_detour, true);
    if (before.destination) SetGpsDestination(*before.destination);
  }
}

// --- the maps ---

void MiniMapModule::FullScreen() {
  // Opening twice does nothing the second time, so the sound and OnMapOpenedEvent come once per
  // opening.
  if (std::exchange(_isFullScreen, true)) return;
  if (_radar) _radar->SetFullMapVisible(true);
  PlaySound("map/open");
  _playerMachine->ExplorationState.SetReadsMap(true);
  OnMapOpenedEvent();
  // The condition can be asked after this call has returned, so it holds a reference that tells
  // when the module is gone. It turns false once the map closes or the radar is inactive.
  _game.WorldModule->CleanupInMenu([self = engine::Ref(this)] {
    return self && self->_isFullScreen && self->_radar && self->_radar->IsActive();
  });
}

void MiniMapModule::MiniScreenInterstitial() {
  // Tested here as well as in MiniScreen, or a call with the map already closed would still show
  // an advert and play the sound.
  if (!_isFullScreen) return;
  _advertsProvider->ShowInterstitial("map_close", nullptr, core::InterStyle::Gift);
  PlaySound("map/close");
  MiniScreen();
}

void MiniMapModule::MiniScreen() {
  if (!std::exchange(_isFullScreen, false)) return;
  if (_radar) _radar->SetFullMapVisible(false);
  _playerMachine->ExplorationState.SetReadsMap(false);
  OnMapClosedEvent();
}

// The key does what a tap on the mini map does, and only where that could be tapped.
void MiniMapModule::HandleKeys() {
  if (!_radar) return;
  if (!_radar->IsActive()) return MiniScreen();  // an arrest, a death or a scene has taken the display away
  // With time stopped the keys are ignored, though the check above can still close the map.
  if (engine::TheClock().TimeScale() == 0) return;
  engine::Input& keys = engine::TheInput();
  if (_isFullScreen && (keys.WentDown("Map") || keys.WentDown("Menu"))) {
    MiniScreenInterstitial();
  } else if (keys.WentDown("Map") && _radar->miniMap->IsActive() &&
             core::IsUncovered(_radar->miniMap->GetNode())) {
    _radar->miniMap->ClickRequestedEvent();
  }
}

void MiniMapModule::PlaySound(const char* key) {
  engine::Content& content = engine::TheContent();
  engine::TheAudio().Play(content.Find<engine::AudioClip>(key), 1,
                          content.Find<engine::MixerGroup>("mixer/interface"));
}

void MiniMapModule::OnIconClicked(const std::string& icon) {
  PlaySound("interface/click");
  OnMapIconClickedEvent(icon);
}

void MiniMapModule::OnGroupInteracted(RadarPlaceGroupInteractionType interaction, const std::string& group,
                                      const std::string& icon) {
  // Other interactions are passed on without a sound.
  if (interaction == RadarPlaceGroupInteractionType::GroupClick) PlaySound("interface/click");
  OnMapGroupInteractedEvent(interaction, group, icon);
}

void MiniMapModule::OnActionClicked(RadarMapActionType action) {
  // Only the sound and the event are handled here; the destination itself is set through the
  // setGps callback given in Init.
  if (action == RadarMapActionType::SetGps) PlaySound("interface/chime");
  OnMapActionClickedEvent(action);
}

// Like the radar setters below, this drops the value if there is no radar; nothing is kept to
// apply later.
void MiniMapModule::SetPlayerIcon(const engine::Sprite* sprite) {
  if (_radar) _radar->SetPlayerIcon(sprite);
}
void MiniMapModule::SetRoute(RoutePoints route, RoutePoints remaining) {
  if (_radar) _radar->SetRoute(std::move(route), std::move(remaining));
}
void MiniMapModule::SetMiniMapZoomMultiplier(float multiplier) {
  if (_radar) _radar->SetMiniMapZoomMultiplier(multiplier);
}
void MiniMapModule::SetMiniMapSizeMultiplier(float multiplier) {
  if (_radar) _radar->SetMiniMapSizeMultiplier(multiplier);
}
void MiniMapModule::SetMiniMapClickEnabled(bool enabled) {
  if (_radar) _radar->SetMiniMapClickEnabled(enabled);
}
void MiniMapModule::SetCompassVisible(bool visible) {
  if (_compass) _compass->compassContainer->SetActive(visible);
}

}  // namespace map
