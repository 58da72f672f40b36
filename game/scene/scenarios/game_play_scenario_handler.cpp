/*
 * Stages the scenes that take the camera from the player, as the player's machine, fast travel and
 * the respawn screen call for them. Arrests and deaths go on to two ConfinementScenario objects,
 * while houses, dialogues and teleports are played here. Init has to come before AddListeners,
 * since it makes the links and both scenarios that the listeners use. Dialogues and cut scenes
 * share one cinematic camera, and after a dialogue it still turns back for a while with the cut
 * scene on. Whatever begins in that time first finishes _dialogueReturn.
 */
#include "game/scene/scenarios/game_play_scenario_handler.h"

#include "engine/anim/timeline.h"
#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/render/cameras/follow_camera.h"
#include "engine/render/scenery/room_light.h"
#include "game/npc/model/person_animator.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/property_present_rig.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/scenarios/speakers_view.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/modes/property_overview_rig.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/ui/effects/effects_screen.h"
#include "game/ui/screens/fade_screen.h"
#include "game/ui/screens/respawn_screen.h"
#include "game/world/world_module.h"

namespace scene {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using Handler = GamePlayScenarioHandler;

namespace {
void PutAt(Node& camera, const Node& place) { camera.SetPose(place.Position(), place.Rotation()); }

// Whoever speaks fills the picture above his words, from near by and from afar. In degrees.
float FieldOfViewOf(float distance, float widest) {
  constexpr float kShown = 1.3f,
                  kNarrowest = 20;  // metres from his head to the upper and lower edge; degrees
  // At 3 m this gives 2 * atan(1.3 / 3), about 47 degrees. At 10 m it would be about 15 and is
  // raised to 20. At no distance at all it would be 180 and is cut to the widest.
  return engine::Clamp(2 * std::atan2(kShown, distance) * engine::kRadToDeg, kNarrowest, widest);
}
}  // namespace

void Handler::Init(const ScenarioLinks& links) {
  const ScenarioBindings& b = _bindings;
  _links.emplace(links);
  // Read once, before any dialogue narrows the lens. Later scenes go back to this value.
  _usualFieldOfView = GetCinematicLens().fieldOfView;
  _speakersView = GetCinematicCameraTransform().AddComponent<SpeakersView>(GetCinematicCameraTransform());
  auto viewOf = [&](engine::TimelineDirector& process) {
    // The view sits on the director's own node, which StartDirector switches on and EndDirector
    // switches off.
    return &process.GetNode().AddComponent<SpeakersView>(GetCameraBrain().GetNode());
  };
  _prison.emplace(links,
                  ConfinementScenario::Cast{true, b.arrestProcess, b.prisonDirector, b.prisonStartPosition,
                                            b.bustedCameraBoom, viewOf(*b.arrestProcess)});
  _hospital.emplace(
      links, ConfinementScenario::Cast{false, b.deathProcess, b.hospitalDirector, b.hospitalStartPosition,
                                       b.bustedCameraBoom, viewOf(*b.deathProcess)});
  // Only deaths have such a handler, never arrests. It must be known by now to be passed on here.
  if (_deathHandler) _hospital->SetDeathHandler(*_deathHandler);
}

// The listeners take the addresses of what _prison and _hospital hold, so neither may be filled
// anew while they listen.
void Handler::AddListeners() {
  state::PlayerMachine& player = _links->playerMachine;
  _listening.Add(player.PrisonState.OnEnterStateEvent, this, &Handler::ScenarioTransitionToPrison);
  _listening.Add(player.PrisonState.OnLeaveEvent, &*_prison, &ConfinementScenario::Leave);
  _listening.Add(player.HospitalState.OnEnterStateEvent, this, &Handler::ScenarioTransitionToHospital);
  _listening.Add(player.HospitalState.OnLeaveEvent, &*_hospital, &ConfinementScenario::Leave);

  state::CutSceneState& scene = player.CutSceneState;
  // The next scene is only being prepared, but the way back from a dialogue must already be over,
  // since its end calls FinishCutScene.
  _listening.Add(scene.OnEnterPrepareStateEvent, [this] { _dialogueReturn.Finish(); });
  _listening.Add(scene.OnPresentPropertyEnterEvent, this, &Handler::ScenarioPropertyPresent);
  _listening.Add(scene.OnPresentPropertyExitEvent, this, &Handler::EndPropertyPresent);
  _listening.Add(scene.OnOverviewPropertyEnterEvent, [this](auto*) { ScenarioPropertyOverviewEnter(); });
  _listening.Add(scene.OnOverviewPropertyExitEvent, this, &Handler::ScenarioPropertyOverviewExit);
  _listening.Add(scene.OnOverviewCameraChangedEvent, this, &Handler::ScenarioPropertyOverviewCameraChanged);
  // A dialogue may come without an item. It then has no target, and the camera stays as the player
  // saw things.
  _listening.Add(scene.OnDialogueEnterEvent, [this](story::DialogueItem* item) {
    ScenarioDialogueEnter(item ? item->GetTarget() : nullptr);
  });
  _listening.Add(scene.OnDialogueExitEvent, this, &Handler::ScenarioDialogueExit);

  _listening.Add(_links->eventMachine.OnPlayerFastTravel,
                 [this](const Vec3& position, const Quat& rotation, const std::string&) {
                   PlayerTeleport(position, rotation);
                 });
  // A click on the respawn screen leads to the same MoveInside as the end of the banner.
  _listening.Add(_links->respawnScreen.OnVariationButtonClicked, this, &Handler::StartFade);
  _listening.Add(_links->respawnScreen.OnRewardShowed, this, &Handler::StopFailedEffect);
}

// The way back from a dialogue is cut short, or its end would end the scene that begins now.
void Handler::StopAnimations() {
  // These two are dropped without their end: the switcher's would ask for another camera in a
  // scene that is over, and the dialogue's entry would go on turning the camera against the next
  // one.
  _propertyOverviewCameraChanger.Stop();
  _dialogueEntry.Stop();
  _dialogueReturn.Finish();
}

// --- for scenarios ---

void Handler::ActivateCinematicCamera() {
  // This has to come first: the end of the way back switches this very camera off and would undo
  // the last line here.
  _dialogueReturn.Finish();
  GetCinematicLens().fieldOfView = _usualFieldOfView;
  _bindings.cinematicVirtualCamera->SetActive(true);
}

void Handler::DeactivateCinematicCamera() { _bindings.cinematicVirtualCamera->SetActive(false); }

void Handler::SetCinematicCameraPosition(Vec3 position, const Quat& rotation) {
  _bindings.cinematicVirtualCamera->SetPose(position, rotation);
}

Node& Handler::GetGameplayCameraTransform() const { return *_links->playerHandler.GetCameraTransform(); }
engine::CameraBrain& Handler::GetCameraBrain() const { return *_bindings.cameraBrain; }

// Without his body people would walk into him, and stand in his eyes when he has it back.
void Handler::KeepPlayersPlaceFree() {
  constexpr float kWide = 0.8f, kTall = 2;  // metres
  // An earlier place goes first, so two starts in a row leave one obstacle and not two.
  if (_playersPlace) _playersPlace->Destroy();
  if (!_links->playerHandler.IsWalker()) return;
  _playersPlace = Node::Create("PlayersPlace");
  _playersPlace->SetPosition(_links->playerHandler.GetMovingTransform()->Position());
  _playersPlace->AddComponent<engine::NavObstacle>(Vec3(kWide, kTall, kWide)).isRound = true;
}

void Handler::StartCutScene() {
  _dialogueReturn.Finish();
  // Before the cut scene mode, while the player handler can still tell whether he walks and where
  // he is.
  KeepPlayersPlaceFree();
  _links->playerHandler.SetCutSceneMode();
}

void Handler::StartCutSceneWithActor() {
  // No place is kept free here, as the actor himself stays in the scene.
  _dialogueReturn.Finish();
  _links->playerHandler.SetActorCutSceneMode();
}

void Handler::FinishCutScene() {
  if (_playersPlace) _playersPlace->Destroy();
  _links->playerHandler.UnsetCutSceneMode();
}
void Handler::FinishCutSceneWithActor() { _links->playerHandler.UnsetActorCutSceneMode(); }
bool Handler::IsCutSceneActive() const { return _links->playerHandler.IsCutSceneActive(); }
void Handler::FadeIn(std::function<void()> onCovered) { _links->fadeScreen.FadeIn(std::move(onCovered)); }
void Handler::FadeOut(std::function<void()> onUncovered) {
  _links->fadeScreen.FadeOut(std::move(onUncovered));
}

void Handler::PlayerTeleport(Vec3 position, const Quat& rotation) {
  // One watch is made before the fade and handed on by copy, so that a disturbance during the fade
  // or the loading is noticed as well. It is asked here and again right before he is moved.
  const minigames::RaceInteractionGate::Watch races(RaceInteractions);
  if (races.IsDisturbed()) return;
  // The handler may be gone when the fade ends, so the callback holds a Ref and not a bare this.
  FadeIn([self = engine::Ref(*this), position, rotation, races] {
    if (self) Teleport(self, position, rotation, races).Forget();
  });
}

engine::Task<> Handler::Teleport(engine::Ref<Handler> self, Vec3 position, Quat rotation,
                                 minigames::RaceInteractionGate::Watch races) {
  const ScenarioLinks links = *self->_links;
  try {
    co_await links.worldModule.Preload(position);
    if (!self) co_return;
    // The races were disturbed while the place was loading: he stays where he was, and only the
    // cover is lifted.
    if (races.IsDisturbed()) co_return self->FadeOut();
    links.playerHandler.PlayerTeleport(position, rotation);
    // The cleanup is told through the callback whether the screen is still covered. A fade screen
    // that no longer exists counts as not covered.
    co_await links.worldModule.CleanupWhileCovered(
        position, [fade = engine::Ref(links.fadeScreen)] { return fade && fade->IsFaded(); });
  } catch (...) {
    engine::LogError("Teleport", std::current_exception());
  }
  // Reached after a failure too, so that a teleport gone wrong does not leave him before a covered
  // screen.
  if (self) self->FadeOut();
}

// --- prison and hospital ---

void Handler::UpdateFollowCameras() {
  engine::FollowCamera& camera = *_bindings.bustedVirtualCamera;
  // Set anew for each arrest or death, so the camera follows the actor he has at that moment.
  camera.follow = camera.lookAt = _links->playerHandler.GetActorAnimator()->GetNode();
}

void Handler::ScenarioTransitionToPrison() {
  // The cameras are made ready before Begin, which starts the director at once.
  StopAnimations();
  UpdateFollowCameras();
  _prison->Begin();
}

void Handler::ScenarioTransitionToHospital() {
  StopAnimations();
  UpdateFollowCameras();
  PutAt(*_bindings.hospitalVirtualCamera, *_bindings.hospitalCameraPosition);
  _hospital->Begin();
}

void Handler::StartFade(bool isPrison) {
  (isPrison ? _prison : _hospital)->MoveInside();
  // The banner is stopped because its own end would ask for the same move again.
  StopFailedEffect();
}

void Handler::StopFailedEffect() {
  _links->effectsScreen.StopFailedEffect();
  _links->effectsScreen.DisableCanvas();
}

// --- houses ---

void Handler::ScenarioPropertyPresent(player::PropertyPresentRig* rig) {
  // The camera gets its place before the director starts, or the first picture could still be that
  // of the last house.
  PutAt(*_bindings.propertyPresentCamera, *rig->cameraPosition);
  StartCutScene();
  StartDirector(*_bindings.propertyPresentDirector);
  // The tween moves nothing and serves as a clock. When it runs out the machine is asked to
  // finish, and EndPropertyPresent cleans up on the machine's exit event, the same way as after an
  // early end.
  _propertyPresentation =
      engine::TheTweens().Run(this, [](float) {}, {.duration = PropertyPresentDuration, .onComplete = [this] {
                                                     _links->playerMachine.FinishPresentProperty();
                                                   }});
}

// Also when an arrest cuts it short.
void Handler::EndPropertyPresent() {
  // After an early end the clock would otherwise run on and finish whatever presentation came
  // next.
  _propertyPresentation.Stop();
  FinishCutScene();
  EndDirector(*_bindings.propertyPresentDirector);
}

void Handler::ScenarioPropertyOverviewEnter() {
  StartCutScene();
  StartDirector(*_bindings.propertyOverviewDirector);
  StartCameraSwitcher();
}

// Each change of the camera starts it anew.
void Handler::StartCameraSwitcher() {
  _propertyOverviewCameraChanger.Stop();
  _propertyOverviewCameraChanger = engine::TheTweens().Run(
      this, [](float) {}, {.duration = PropertyOverviewSwitchDelay, .onComplete = [this] {
                             // This keeps the round going: the machine picks the next camera, its
                             // event calls ScenarioPropertyOverviewCameraChanged, and that sets
                             // the clock again.
                             _links->playerMachine.NextOverviewPropertyCamera();
                           }});
}

void Handler::ScenarioPropertyOverviewCameraChanged(state::OverviewCameraRig* rig) {
  StartCameraSwitcher();
  // Stopped and played again around the change of place, so that the camera's movement belongs to
  // the new view and is not carried over from the last.
  _bindings.propertyOverviewDirector->Stop();
  PutAt(*_bindings.propertyOverviewCamera, rig->GetNode());
  _bindings.propertyOverviewDirector->Play();
  _links->dialogueController.Hide();
  _links->dialogueController.Show(rig->title, rig->text, story::DialogueType::None);
}

void Handler::ScenarioPropertyOverviewExit() {
  // Without this one more change of camera could come after the exit and show its text over the
  // game.
  _propertyOverviewCameraChanger.Stop();
  _links->dialogueController.Hide();
  FinishCutScene();
  EndDirector(*_bindings.propertyOverviewDirector);
}

// --- dialogues ---

engine::VirtualCamera& Handler::GetCinematicLens() const {
  // The lens is a child of the camera's node: turning is done on the node, the field of view is
  // set on the lens.
  return GetCinematicCameraTransform().Find("Lens")->Require<engine::VirtualCamera>();
}

engine::Tween Handler::TurnCinematicCamera(const Quat& to, float fieldOfView,
                                           std::function<void()> onComplete) {
  Node& camera = GetCinematicCameraTransform();
  engine::VirtualCamera& lens = GetCinematicLens();
  // Rotation and width are taken at the start, so the turn begins from wherever the camera is,
  // even in the middle of another. From 60 to 40 degrees, a share of a half gives 50.
  return engine::TheTweens().Run(
      &camera,
      [&, from = camera.Rotation(), to, wide = lens.fieldOfView, fieldOfView](float share) {
        camera.SetRotation(Quat::Slerp(from, to, share));
        lens.fieldOfView = engine::Lerp(wide, fieldOfView, share);
      },
      {.duration = DialogueCameraMoveDuration,
       .ease = engine::ease::InOutStrong,
       .onComplete = std::move(onComplete)});
}

void Handler::ScenarioDialogueEnter(Node* target) {
  // Right after another dialogue the screen still shows that one's view, not his own.
  if (_dialogueReturn.IsOver())
    _viewBeforeDialogue = {GetGameplayCameraTransform().Position(), GetGameplayCameraTransform().Rotation()};
  // Only after the question above: this ends the way back, and IsOver could no longer tell that
  // the screen still showed the last dialogue.
  StopAnimations();
  StartCutScene();
  ActivateCinematicCamera();
  // The camera starts from the view he has just had, so the switch to it makes no jump.
  SetCinematicCameraPosition(_viewBeforeDialogue.position, _viewBeforeDialogue.rotation);
  if (!target) return;
  _speakersView->Show({target});
  GetCinematicLens().subject = target->Position();
  GetCinematicLens().subjectRadius = 0.3f;  // metres: his head
  const Vec3 way = target->Position() - _viewBeforeDialogue.position;
  // The camera stays in place and only turns and narrows. Distance and direction are therefore
  // measured from the stored view, not from the player.
  _dialogueEntry =
      TurnCinematicCamera(Quat::LookRotation(way), FieldOfViewOf(way.Length(), _usualFieldOfView), nullptr);
  LightSpeaker(*target);
}

void Handler::LightSpeaker(Node& head) {
  // One lamp at most: a new speaker takes the light from the last.
  if (_speakersLamp) _speakersLamp->Destroy();
  _speakersLamp = Node::Create("SpeakersLamp", &head);
  auto& light = _speakersLamp->AddComponent<engine::FaceLight>(engine::Color::Hex(0xFFE9CF, 0.8f));
  // The light comes up in the time the camera takes to turn. The tween is run on the lamp itself,
  // as its step holds the light by reference and must not outlast it.
  engine::TheTweens().Run(_speakersLamp.Get(), [&light](float share) { light.share = share; },
                          {.duration = DialogueCameraMoveDuration});
}

void Handler::ScenarioDialogueExit() {
  StopAnimations();
  if (_speakersLamp) _speakersLamp->Destroy();
  _speakersView->Show({});
  // With no radius the lens has no head to keep in view any more.
  GetCinematicLens().subjectRadius = 0;
  const Quat& view = _viewBeforeDialogue.rotation;
  // Only the turn about the upright axis is kept, so the camera ends level. A view turned by 90
  // degrees and tilted by 60 has y and w of about 0.61 each. Normalized without x and z they
  // become 0.71, which is again 90 degrees.
  _dialogueReturn = TurnCinematicCamera(Quat(0, view.y, 0, view.w).Normalized(), _usualFieldOfView, [this] {
    // The camera goes off and the player gets his body back only at the end of the turn. Until
    // then the cut scene is still on, which is why the other scenes finish this tween first.
    DeactivateCinematicCamera();
    FinishCutScene();
  });
}

namespace {

template <class Screen>
Screen& Find() {
  auto* screen = GameObjects::GetSceneObject<Screen>();
  // A missing screen stops the setup at once and by name, since the links hold references and
  // cannot be empty.
  if (!screen) throw engine::InvalidOperation("The scene has no " + engine::TypeNameOf(typeid(Screen)) + ".");
  return *screen;
}

const SceneObject<Handler> row(
    "GamePlayScenarioHandler",
    [](GamePlayHandler& game) { return std::make_unique<Handler>(game.Bindings<ScenarioBindings>()); },
    [](GamePlayHandler& game, Handler& self) {
      // Making and wiring are two steps: the constructor gets just the bindings, and Init the
      // other parts, which must exist by then. The values are matched by position, so they have to
      // keep the order of the fields in ScenarioLinks.
      self.Init({*game.Machine, *game.PlayerMachine, *game.EventMachine, *game.PlayerHandler,
                 *game.Find<story::DialogueController>(), *game.WorldModule, Find<ui::EffectsScreen>(),
                 Find<ui::FadeScreen>(), Find<ui::RespawnScreen>()});
    },
    &GamePlayHandler::GamePlayScenarioHandler);

}  // namespace
}  // namespace scene
