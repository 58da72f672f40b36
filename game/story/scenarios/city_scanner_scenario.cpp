/*
 * Flies the cinematic camera from the gameplay view to the nearest scanner screen and back again.
 * Entering the CityScanner cinematic starts the screen's animation and the flight there; the end
 * of that animation finishes the cinematic and starts the flight back, which closes the cut scene
 * on landing. The exit event and the animation's end compete through _isWatching: whichever comes
 * first clears it, and the other then returns at once. Init must run before AddListeners, which
 * goes through the stored pointers.
 */
#include "game/story/scenarios/city_scanner_scenario.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/world/city_scanner_screen.h"

namespace story {
using engine::Pose;
using engine::Quat;
using engine::Vec3;
namespace {

Pose PoseOf(const engine::Node& node) { return {node.Position(), node.Rotation()}; }

}  // namespace

void CityScannerScenario::Init(state::PlayerMachine& playerMachine,
                               scene::GamePlayScenarioHandler& scenarioHandler) {
  _playerMachine = &playerMachine;
  _scenarioHandler = &scenarioHandler;
}

void CityScannerScenario::AddListeners() {
  _listening.Add(_playerMachine->CutSceneState.OnCinematicEnterEvent, this,
                 &CityScannerScenario::OnCinematicEnter);
  _listening.Add(_playerMachine->CutSceneState.OnCinematicExitEvent, this,
                 &CityScannerScenario::OnCinematicExit);
  for (const auto& scanner : _bindings)
    _listening.Add(scanner.screen->OnAnimationFinished, this, &CityScannerScenario::OnAnimationFinished);
}

void CityScannerScenario::OnCinematicEnter(core::Cinematic cinematic) {
  if (cinematic != core::Cinematic::CityScanner) return;
  // The one camera of the game shows the flight too, so his own view is gone once it has begun.
  _hisView = PoseOf(_scenarioHandler->GetGameplayCameraTransform());
  // The factory below builds no scenario from an empty list, so there is an element to point to.
  // Of two equally near screens the earlier one wins.
  const auto& scanner = *std::ranges::min_element(_bindings, {}, [this](const auto& each) {
    return Vec3::Distance(each.cityScannerLook.position, _hisView.position);
  });
  scanner.screen->StartAnimation();
  _isWatching = true;

  _scenarioHandler->StartCutScene();
  _scenarioHandler->ActivateCinematicCamera();
  _scenarioHandler->SetCinematicCameraPosition(_hisView.position, _hisView.rotation);
  Fly(_hisView, scanner.cityScannerLook, nullptr);
}

// An arrest takes him away from the screen, which searches on by itself.
void CityScannerScenario::OnCinematicExit() {
  if (!std::exchange(_isWatching, false)) return;
  _cameraTween.Stop();
  GiveViewBack();
}

void CityScannerScenario::OnAnimationFinished() {
  // The flag is cleared before FinishCinematic, so an exit event raised by that call does not cut
  // the flight home short.
  if (!std::exchange(_isWatching, false)) return;
  _playerMachine->FinishCinematic();
  // Keeping just y and w and normalizing leaves the turn about the vertical: a pure yaw of 90
  // degrees, (0, 0.71, 0, 0.71), stays as it is, while a downward tilt drops out.
  Quat level = Quat(0, _hisView.rotation.y, 0, _hisView.rotation.w).Normalized();
  // Starts from where the camera is now, as the animation may end before the flight there has.
  Fly(PoseOf(_scenarioHandler->GetCinematicCameraTransform()), {_hisView.position, level},
      [this] { GiveViewBack(); });
}

void CityScannerScenario::GiveViewBack() {
  _scenarioHandler->DeactivateCinematicCamera();
  _scenarioHandler->FinishCutScene();
}

void CityScannerScenario::Fly(const Pose& from, const Pose& to, std::function<void()> onComplete) {
  // The poses are copied into the lambda because the tween calls it in later frames, when the
  // references are gone.
  auto place = [this, from, to](float share) {
    _scenarioHandler->SetCinematicCameraPosition(Vec3::Lerp(from.position, to.position, share),
                                                 Quat::Slerp(from.rotation, to.rotation, share));
  };
  // Two flights running at once would both place the camera.
  _cameraTween.Stop();
  _cameraTween = engine::TheTweens().Run(this, place,
                                         {.duration = CameraMoveDuration,
                                          .ease = engine::ease::InOutStrong,
                                          .onComplete = std::move(onComplete)});
}

static const scene::SceneObject<CityScannerScenario> row(
    "CityScannerScenario",
    [](scene::GamePlayHandler&) -> std::unique_ptr<CityScannerScenario> {
      constexpr float kLookDistance = 1.15f;  // metres before the screen, which is read along its forward
      std::vector<CityScannerScenarioBindings> scanners;
      for (auto* screen : scene::GameObjects::GetSceneObjects<ui::CityScannerScreen>()) {
        const engine::Node& node = screen->GetNode();
        // A screen at z = 10 that faces along +z is looked at from z = 8.85, with the screen's own
        // rotation.
        scanners.push_back({screen, {node.Position() - node.Forward() * kLookDistance, node.Rotation()}});
      }
      return scanners.empty() ? nullptr : std::make_unique<CityScannerScenario>(std::move(scanners));
    },
    [](scene::GamePlayHandler& game, CityScannerScenario& self) {
      self.Init(*game.PlayerMachine, *game.GamePlayScenarioHandler);
    });

}  // namespace story
