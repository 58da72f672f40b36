/*
 * Plays the closing timeline once the final mission is complete, moving the player's own figure
 * along with it. Completion notes a debt in the saved progress and starts a coroutine that waits
 * for a free moment and then enters the Outro cinematic. Its enter handler builds the stage,
 * UpdateFrame carries the actor through it, and Stop undoes the changes and clears the debt. Init
 * must precede AddListeners, which reads the links and the debt.
 */
#include "game/story/scenarios/outro_story_scenario.h"

#include "engine/render/cameras/follow_camera.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/model/skeleton.h"
#include "game/player/player_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/scene/scenarios/speakers_view.h"
#include "game/scene/scenarios/timeline_tracks.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/story/missions/abstract_mission_data.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"
#include "game/story/missions/missions_storage.h"
#include "game/story/scenarios/scenario_data.h"
#include "game/story/scenarios/timeline/storyline.h"
#include "game/world/city/city.h"
#include "game/world/world_module.h"

namespace story {
using core::Cinematic;
using engine::Wait;
using scene::GamePlayHandler;
using scene::TimelineTracks;

void OutroStoryScenario::AddListeners() {
  _listening.Add(_links->playerMachine.CutSceneState.OnCinematicEnterEvent, this,
                 &OutroStoryScenario::OnCinematicEnter);
  _listening.Add(_links->missionsHandler.OnCompleteEvent, this, &OutroStoryScenario::OnMissionComplete);
  // The debt was left by an earlier session, so no mission event will come for it.
  if (_links->progress.GetData().isOutroOwed) _gamePlayHandler.StartCoroutine(PlayWhenFree());
}

void OutroStoryScenario::SetOwed(bool isOwed) {
  _links->progress.GetData().isOutroOwed = isOwed;
  _links->progress.RequestFlush();
}

void OutroStoryScenario::OnMissionComplete(IMission* mission) {
  // Compared by id, since the event brings a mission and the data holds its description. Without a
  // final mission in the data the outro is never owed.
  if (!mission || !_data.FinalMission || mission->GetID() != _data.FinalMission->id) return;
  SetOwed(true);
  _gamePlayHandler.StartCoroutine(PlayWhenFree());
}

// Neither in a car, nor in a ward or a cell, nor in another scene.
bool OutroStoryScenario::IsPlayerFree() const {
  const state::ExplorationState& exploration = _links->playerMachine.ExplorationState;
  return exploration.IsActive() && exploration.IsWalking() && !exploration.IsPause() &&
         !_links->scenarioHandler.IsCutSceneActive();
}

engine::Routine OutroStoryScenario::PlayWhenFree() {
  co_yield Wait::Seconds(
      _links->missionsHandler.GetData().readyMissionDelay);  // after a start he looks round first
  // Loading takes time, and he may get into a car or be arrested meanwhile. So his freedom is
  // checked again afterwards, and if it is lost, both the wait and the loading are repeated.
  do {
    co_yield Wait::Until([this] { return IsPlayerFree(); });
    co_yield Wait::For(_links->worldModule.Preload(_bindings.scenePosition.position));
  } while (!IsPlayerFree());
  _links->playerMachine.StartCinematic(Cinematic::Outro);
}

void OutroStoryScenario::OnCinematicEnter(Cinematic cinematic) {
  if (cinematic != Cinematic::Outro) return;
  // Stop takes these two back in reverse order.
  _links->missionsHandler.GetCharacterController().Pause();
  _links->missionsHandler.GetCharacterController().HideCharacters();
  _links->scenarioHandler.StartCutSceneWithActor();
  using Clock = scene::DayNightCycleHandler;  // its day begins in the morning; the curtain hides the jump
  // Converts an hour of the clock into hours since the day's start. If the day began at 6, hour 22
  // would give (22 - 6 + 24) % 24 = 16 and hour 2 would give 20. Without the 24 added, the latter
  // would be -4, as % keeps the sign.
  _links->dayNight.SetDayPercent(
      Clock::HoursToPercent(float((_data.Hour - Clock::GetTimeAt(0).Hours + 24) % 24)));

  const engine::Pose& place = _bindings.scenePosition;
  engine::Node& root =
      _gamePlayHandler.InstantiateTemplate(*_data.StorylineTemplate, place.position, place.rotation, nullptr);
  _director = root.Require<engine::TimelineDirector>();
  auto& inner = root.Require<OutroStoryInnerBindings>();

  npc::PersonAnimator& actor = *_links->playerHandler.GetActorAnimator();
  // The player's figure is not part of the template, so its camera gets his head as a target here.
  inner.heroCamera->follow = inner.heroCamera->lookAt =
      actor.GetNode().GetFirstBelow<npc::Skeleton>(true)->Get(npc::Bone::Head);
  _heroPoint = inner.heroPoint;
  constexpr float kRoom = 25;  // metres: strangers in their midst would look like guests
  // His own head comes first, followed by those of the figures in the storyline.
  scene::SpeakersView::Heads heads{inner.heroCamera->lookAt};
  for (const auto* skeleton : root.GetBelow<npc::Skeleton>(true))
    heads.emplace_back(skeleton->Get(npc::Bone::Head));
  root.AddComponent<scene::SpeakersView>(_links->scenarioHandler.GetCameraBrain().GetNode())
      .Show(std::move(heads), kRoom);
  TimelineTracks::SetDirectorCharacter(*inner.heroDirector, actor, BindCharacterAnimations);
  // The movement track drives a point of the stage, not the actor; UpdateFrame copies that point
  // to him.
  TimelineTracks::BindTrackObject(*inner.heroDirector, BindCharacterMovement, _heroPoint.Get());

  _director->Play();
  _playing = true;
  _gamePlayHandler.RegisterUpdater(*this);
  // Puts him on his mark at once instead of a frame later. It has to follow _playing = true, or it
  // would return without moving him.
  UpdateFrame();
}

void OutroStoryScenario::UpdateFrame() {
  if (!_playing) return;
  // Moved before the end is tested, because Stop destroys the stage.
  _links->playerHandler.MoveActor(_heroPoint->Position(), _heroPoint->Rotation());
  if (_director->Time() >= _director->timeline->Length() - kStorylineEndMargin) Stop();
}

void OutroStoryScenario::Stop() {
  _playing = false;
  // The debt is dropped here and not at the start, so a showing that was broken off still counts
  // as owed.
  SetOwed(false);
  _gamePlayHandler.UnregisterUpdater(*this);
  _director->Stop();
  _director->GetNode().Destroy();
  _links->playerMachine.FinishCinematic();
  _links->scenarioHandler.FinishCutSceneWithActor();
  _links->missionsHandler.GetCharacterController().ShowCharacters();
  _links->missionsHandler.GetCharacterController().Resume();
}

static const scene::ScenePart part("Outro", [](scene::SceneBuild& build) {
  const world::Place& place = build.city.Find("outro");
  build.game.Bind(OutroStoryBindings{{place.position, engine::Quat::Yaw(place.yaw)}});
});

static const scene::SceneObject<OutroStoryScenario> row(
    "OutroStoryScenario",
    [](GamePlayHandler& game) -> std::unique_ptr<OutroStoryScenario> {
      // Init turns both pointers into references, so neither may be null.
      if (!game.PlayerHandler || !game.DayNightCycleHandler) return nullptr;  // nobody to show it to
      return std::make_unique<OutroStoryScenario>(game, game.Bindings<OutroStoryBindings>(),
                                                  *game.Data->outroStoryData);
    },
    [](GamePlayHandler& game, OutroStoryScenario& self) {
      self.Init({*game.PlayerMachine, *game.PlayerHandler, *game.MissionsHandler,
                 *game.GamePlayScenarioHandler, *game.WorldModule, *game.DayNightCycleHandler,
                 *game.SaveMachine->MissionsStorage});
    });

}  // namespace story
