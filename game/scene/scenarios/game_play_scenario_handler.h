#pragma once
// Directs what the player watches instead of plays: prison and hospital, the tour of a house, the look at somebody who
// speaks, and the teleport behind the fade. It also lends the story's scenarios its camera and its fade; for their
// timelines there is timeline_tracks.h.

#include <optional>

#include "engine/anim/tween.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/races/race_interaction_gate.h"
#include "game/scene/scenarios/confinement_scenario.h"
#include "game/scene/scenarios/scenario_bindings.h"

namespace engine {
class VirtualCamera;
}
namespace player {
class PropertyPresentRig;
}
namespace state {
class OverviewCameraRig;
}

namespace scene {

class SpeakersView;

class GamePlayScenarioHandler : public engine::Tracked {
 public:
  static constexpr float PropertyPresentDuration = 5, PropertyOverviewSwitchDelay = 12;  // seconds
  static constexpr float DialogueCameraMoveDuration = 1;                                 // seconds

  explicit GamePlayScenarioHandler(const ScenarioBindings& bindings) : _bindings(bindings) {}
  void Init(const ScenarioLinks& links);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  engine::Ref<minigames::RaceInteractionGate> RaceInteractions;  // nobody is teleported from a race meeting

  // Before Init. It is asked first when the player dies.
  void SetDeathHandler(IDeathHandler& handler) { _deathHandler = &handler; }

  // --- for scenarios ---
  void ActivateCinematicCamera();
  void DeactivateCinematicCamera();
  void SetCinematicCameraPosition(engine::Vec3 position, const engine::Quat& rotation);
  engine::Node& GetCinematicCameraTransform() const { return *_bindings.cinematicVirtualCamera; }
  engine::Node& GetGameplayCameraTransform() const;
  engine::CameraBrain& GetCameraBrain() const;
  void StartCutScene();
  void FinishCutScene();
  void StartCutSceneWithActor();
  void FinishCutSceneWithActor();
  bool IsCutSceneActive() const;
  void FadeIn(std::function<void()> onCovered = nullptr);
  void FadeOut(std::function<void()> onUncovered = nullptr);
  // Covers the screen, brings the city up there, and uncovers it whatever has happened.
  void PlayerTeleport(engine::Vec3 position, const engine::Quat& rotation);

  // The view turns to whoever speaks, if anybody, shows him large and comes back afterwards. Nobody hides him, and by
  // night a lamp shows his face.
  void ScenarioDialogueEnter(engine::Node* target);
  void ScenarioDialogueExit();

 private:
  void ScenarioTransitionToPrison();
  void ScenarioTransitionToHospital();
  void UpdateFollowCameras();
  void StartFade(bool isPrison);
  void StopFailedEffect();
  static engine::Task<> Teleport(engine::Ref<GamePlayScenarioHandler> self, engine::Vec3 position,
                                 engine::Quat rotation, minigames::RaceInteractionGate::Watch races);

  void ScenarioPropertyPresent(player::PropertyPresentRig* rig);
  void EndPropertyPresent();
  void ScenarioPropertyOverviewEnter();
  void ScenarioPropertyOverviewCameraChanged(state::OverviewCameraRig* rig);
  void ScenarioPropertyOverviewExit();
  void StartCameraSwitcher();

  void LightSpeaker(engine::Node& head);
  engine::VirtualCamera& GetCinematicLens() const;
  engine::Tween TurnCinematicCamera(const engine::Quat& to, float fieldOfView,
                                    std::function<void()> onComplete);
  void StopAnimations();
  void KeepPlayersPlaceFree();

  const ScenarioBindings _bindings;
  std::optional<ScenarioLinks> _links;
  IDeathHandler* _deathHandler = nullptr;
  std::optional<ConfinementScenario> _prison, _hospital;
  core::Subscriptions _listening;
  engine::Tween _propertyPresentation, _propertyOverviewCameraChanger, _dialogueEntry, _dialogueReturn;
  engine::Pose _viewBeforeDialogue;
  float _usualFieldOfView = 60;  // degrees
  engine::Ref<engine::Node> _speakersLamp, _playersPlace;
  engine::Ref<SpeakersView> _speakersView;
};

}  // namespace scene
