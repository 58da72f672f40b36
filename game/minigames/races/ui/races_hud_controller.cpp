/*
 * Carries the state of a race session to the display and the mini map, frame by frame. Bind resets
 * what belonged to the last race and must come before UpdateFrame, which does nothing without a
 * session. The big text in the middle is shared by the countdowns, the start title and the time
 * left to return to the route. That last one is written only while the race runs and neither
 * _resumeCountdown nor _startTitleTime holds the place.
 */
#include "game/minigames/races/ui/races_hud_controller.h"

#include "engine/anim/smooth.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/races/ui/race_menu_pages.h"
#include "game/minigames/races/ui/races_ui_config.h"
#include "game/npc/units/car_unit.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using Self = RacesHudController;

Self::RacesHudController(RacesHudView& view, const RacesUIConfig& config, const RaceMenuActions& actions,
                         map::MiniMapModule* miniMap, player::PlayerHandler& player)
    : _view(view), _config(config), _miniMap(miniMap), _player(player) {
  view.OnLeaveEvent.Add(this, actions.Leave);
  view.OnQuestionEvent.Add(this, actions.Pause);
  view.OnRecoverEvent.Add(this, &Self::Recover);
  vehicles::VehicleInputSystem::OnResetVehicle.Add(this, &Self::Recover);  // it has a key
}

void Self::Bind(std::shared_ptr<IRaceSession> session) {
  PointAtMissedGate(false);
  _session = std::move(session);
  // Matches no real state, so that the next update builds the remaining route anew.
  _remainingFrom = {-1, -1};
  // Emptied in place: the mini map is handed this same object below, and later refills go into it.
  _remainingRoute->clear();
  _zoom = 1, _zoomVelocity = 0;
  _resumeCountdown = 0, _startTitleTime = 0, _backwardsTime = 0;
  if (_miniMap) {
    _session ? _miniMap->SetRoute(_session->Route().Points, _remainingRoute)
             : _miniMap->SetRoute(nullptr, nullptr);
    _miniMap->SetMiniMapZoomMultiplier(1);
    _miniMap->SetMiniMapClickEnabled(!_session);
  }
  if (!_view.Root) return;
  _view.AirNavigation->Bind(IsInTheAir() ? _session : nullptr, _miniMap.Get(), _player);
  _view.SetLeaveConfirmation(false);
  _view.SetCountdown(0);
  UpdateFrame(0);
}

void Self::UpdateFrame(float deltaTime) {
  if (!_session) return;
  UpdateRemainingRoute();
  if (deltaTime > 0) UpdateZoom(deltaTime);
  const auto standings = _session->GetStandings();
  const IRaceProgress& progress = *_session->PlayerProgress();
  _view.SetStandings(standings, _miniMap ? _miniMap->MiniMapRect() : nullptr);
  _view.SetStatistics(RaceStanding::GetPlayerPosition(standings), _session->ParticipantsCount(),
                      progress.PassedCheckpoints(), progress.TotalCheckpoints(), _session->ElapsedTime());
  UpdateWarnings(deltaTime);
}

void Self::UpdateWarnings(float deltaTime) {
  constexpr float kLongestSpin = 1;  // seconds
  const bool running = _session->IsRunning();
  // One message at a time: leaving the route hides a missed gate, which hides the wrong way, which
  // hides the next turn.
  const bool missed = running && _session->HasMissedCheckpoint(), outside = _session->IsOutsideRoute();
  _view.SetMissedCheckpoint(missed && !outside);
  _view.SetRouteWarning(outside, _config.RouteWarningColor);
  _view.SetRecoveryAvailable(_resumeCountdown == 0 && (outside || _session->CanRecoverPlayer()));
  // Counts unbroken time only: a frame that fails one condition sets it back to 0, so a spin of
  // under a second gives no warning.
  _backwardsTime = running && !missed && !outside && FacesBackwards() ? _backwardsTime + deltaTime : 0;
  const bool wrongWay = _backwardsTime > kLongestSpin;
  _view.SetWrongWay(wrongWay);
  const bool showsTurn = running && !missed && !outside && !wrongWay && !IsStillInGate();
  _view.SetTurn(
      showsTurn ? _session->PlayerProgress()->TryGetTargetTurn(_config.TurnAngleThreshold) : std::nullopt,
      _session->PlayerTargetDistance());
  PointAtMissedGate(missed && !IsInTheAir());
  if (!running) return;

  // Off the route the title gives way at once, so that the countdown to return can be seen.
  _startTitleTime = outside ? 0 : std::max(_startTitleTime - deltaTime, 0.0f);
  if (_resumeCountdown > 0 || _startTitleTime > 0) return;
  // Rounded up, so 4.2 seconds show as 5. A 0 hides the number.
  _view.SetCountdown(outside ? int(std::ceil(_session->RouteReturnTime())) : 0, _config.RouteWarningColor);
}

// A gate counts as he comes into its crossing. Told of the next turn now, he would take it here.
bool Self::IsStillInGate() const {
  constexpr float kThrough = 10;  // metres
  const size_t passed = size_t(_session->PlayerProgress()->PassedGates());
  // Leg length less distance left is the way since the last gate: on a leg of 200 metres with 195
  // left it is 5, so no turn is shown yet.
  return _session->Route().Sections[passed].Length() - _session->PlayerTargetDistance() < kThrough;
}

// On the road only: in the air an arrow points at the next ring.
bool Self::FacesBackwards() const {
  constexpr float kAhead = 8, kTurnedAway = 120;  // metres, degrees
  if (IsInTheAir()) return false;
  const RaceRoute::Section& leg =
      _session->Route().Sections[size_t(_session->PlayerProgress()->PassedGates())];
  // Held back so that the point ahead stays on the leg: on 200 metres with 5 left, 192 is used and
  // not 195. On a leg under 8 metres it is 0.
  const float at =
      std::max(std::min(leg.Length() - _session->PlayerTargetDistance(), leg.Length() - kAhead), 0.0f);
  const engine::Vec3 way = leg.GetPosition(at + kAhead) - leg.GetPosition(at);
  return engine::Vec3::Angle(_session->PlayerVehicle()->Rotation().Forward().Flat(), way.Flat()) >
         kTurnedAway;
}

void Self::UpdateRemainingRoute() {
  const IRaceProgress& progress = *_session->PlayerProgress();
  const float toGate = _session->PlayerTargetDistance();
  // Whole metres keep the path from being built in each frame: 120.9 and 120.2 left both give 121.
  const std::pair now(progress.PassedGates(), int(std::ceil(toGate)));
  if (!_miniMap || std::exchange(_remainingFrom, now) == now) return;
  _remainingRoute->clear();
  const auto& sections = _session->Route().Sections;
  // A current leg of 300 metres with 120 left is added from 180 on, and the later ones whole.
  for (size_t i = size_t(now.first); i < sections.size(); ++i) {
    sections[i].AppendTo(*_remainingRoute, int(i) == now.first ? sections[i].Length() - toGate : 0,
                         sections[i].Length());
  }
}

void Self::UpdateZoom(float deltaTime) {
  const RaceMiniMapZoomSettings& settings = _config.MiniMapZoom;
  const float target =
      settings.GetMultiplier(_session->IsRunning() ? _session->PlayerVehicle()->Vehicle()->GetSpeed() : 0);
  _zoom =
      engine::SmoothDamp(_zoom, target, _zoomVelocity,
                         target > _zoom ? settings.ZoomOutSmoothTime : settings.ZoomInSmoothTime, deltaTime);
  if (std::fabs(_zoom - target) < 1e-4f) _zoom = target, _zoomVelocity = 0;
  if (_miniMap) _miniMap->SetMiniMapZoomMultiplier(_zoom);
}

bool Self::IsInTheAir() const {
  return _session && _session->Track().Transport() == RacingMeetingTransport::Air;
}

void Self::PointAtMissedGate(bool missed) {
  // The node lives just as long as the navigator is on, so calls in each frame act only on a
  // change.
  if (!_miniMap || missed == _recoveryTarget.IsAlive()) return;
  if (missed) {
    _recoveryTarget = engine::Node::Create("Race recovery target");
    _recoveryTarget->SetPosition(_session->PlayerProgress()->Target().Position);
    _miniMap->ActivateNavigator(*_recoveryTarget, false);
  } else {
    // The mini map must let go of the node before it is destroyed.
    _miniMap->DeactivateNavigator(*_recoveryTarget);
    std::exchange(_recoveryTarget, nullptr)->Destroy();
  }
}

void Self::Recover() {
  if (_resumeCountdown > 0) return;  // the race stands still
  if (_session && _session->RecoverPlayer()) UpdateFrame(0);
}

void Self::SetCountdown(int seconds) {
  _startTitleTime = 0;
  _view.SetCountdown(seconds);
}

void Self::ShowStartTitle() {
  // While this runs, UpdateWarnings does not send the 0 that would hide the title.
  _startTitleTime = _config.StartTitleDuration;
  _view.ShowStartTitle();
}

void Self::SetResumeCountdown(int seconds) {
  // The same number again does nothing, so the countdown is not restarted. A 0 hides it and lets
  // UpdateWarnings write there again.
  if (std::exchange(_resumeCountdown, seconds) != seconds) SetCountdown(seconds);
}

}  // namespace minigames
