/*
 * Plays an arrest or a death as a chain of steps, most of them started by the end of an effect or
 * a fade. Begin stages the scene on the spot, MoveInside and Move bring him to cell or ward behind
 * a covered screen, and Leave picks one of three ways back. The coroutines copy the links before
 * their first wait and look at the scenario again after it, as it may be gone by then. _awaitsMove
 * and _isLeaving are shared by all steps and keep late callbacks and repeated requests from doing
 * a step twice.
 */
#include "game/scene/scenarios/confinement_scenario.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/model/skeleton.h"
#include "game/player/camera/clear_orbit.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/player_handler.h"
#include "game/scene/scenarios/i_death_handler.h"
#include "game/scene/scenarios/speakers_view.h"
#include "game/scene/scenarios/timeline_tracks.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/effects/effects_screen.h"
#include "game/ui/screens/fade_screen.h"
#include "game/ui/screens/respawn_screen.h"
#include "game/world/world_module.h"

namespace scene {

using engine::Quat;
using engine::Ref;
using engine::Task;
using engine::Vec3;
using state::LeaveState;

void StartDirector(engine::TimelineDirector& director) {
  director.GetNode().SetActive(true);
  director.Play();
}

void EndDirector(engine::TimelineDirector& director) {
  director.Stop();
  director.GetNode().SetActive(false);
}

namespace {

// Vehicles count as walls, since he may be caught or fall right beside one.
engine::LayerMask Walls() {
  return engine::LayerMask(core::TagsLayers::WorldLayers | core::TagsLayers::GetVehiclesLayer());
}

// The camera stands before him: whoever was caught with a wall before his eyes turns round.
void FaceTheRoom(player::PlayerHandler& player) {
  constexpr float kClearance = 0.25f, kEnough = 4, kChest = 1.2f;  // m
  const player::ClearOrbit room(Walls(), kClearance, kEnough);
  const engine::Node& figure = player.GetActorAnimator()->GetNode();
  const Vec3 chest = figure.Position() + Vec3::Up() * kChest;
  // FindSide gives a heading in the world, so it becomes his whole rotation and is not added to
  // the one he has, as the turns in FallAlongWalls are. He stays on his spot.
  player.MoveActor(figure.Position(),
                   Quat::Yaw(room.FindSide(chest, figure.Forward() * (kEnough + kClearance))));
}

// He falls on his back, and his head or his feet would lie in a wall.
void FallAlongWalls(player::PlayerHandler& player) {
  constexpr float kHalf = 0.9f, kWidth = 0.2f,
                  kThick = 0.3f;  // m: from his hips to his head; of that; of him
  const engine::Node& figure = player.GetActorAnimator()->GetNode();
  // Raised by 0.3 m, the sphere of 0.2 m keeps 0.1 m above level ground and does not take the
  // ground for a wall.
  const Vec3 hips = figure.Position() + Vec3::Up() * kThick;
  // His own direction is tried first, then the smaller turns, so he turns no more than he must. If
  // no direction is free he stays as he is.
  for (float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f}) {
    const Quat rotation = Quat::Yaw(turn) * figure.Rotation();
    const Vec3 head = -rotation.Forward();
    // Both halves of his body are tried from the hips. With its radius the sphere reaches 0.9 +
    // 0.2 = 1.1 m each way.
    if (engine::ThePhysics().SphereCast(hips, kWidth, head, kHalf, Walls()) ||
        engine::ThePhysics().SphereCast(hips, kWidth, -head, kHalf, Walls()))
      continue;
    return player.MoveActor(figure.Position(), rotation);
  }
}

}  // namespace

// An effect or a fade can end after the scenario is gone. The step is then dropped, as most steps
// hold a bare this.
std::function<void()> ConfinementScenario::WhileAlive(std::function<void()> step) const {
  return [life = Life(), step = std::move(step)] {
    if (life.IsAlive()) step();
  };
}

void ConfinementScenario::Begin() {
  player::PlayerHandler& player = _links.playerHandler;
  // The same scenario serves one arrest or death after another, so both flags start anew each
  // time.
  _awaitsMove = true;
  _isLeaving = false;
  bool isDriving = player.GetCurrentVehicle() != nullptr;  // it has had no room to let him out
  TimelineTracks::SetMuteTrackState(*_cast.process, TimelineTracks::CharacterTrack, isDriving);
  TimelineTracks::SetDirectorCharacter(*_cast.process, *player.GetActorAnimator());
  TimelineTracks::BindTrackObject(*_cast.process, TimelineTracks::CameraMovementTrack,
                                  _cast.cameraBoom.Get());
  TimelineTracks::SetDirectorCharacter(*_cast.inside, *player.GetActorAnimator());
  if (!isDriving) {
    // The actor has to stand where the body is before he is turned, as both helpers measure from
    // the actor's place.
    player.UnRigActor();
    player.SyncActorWithBody();
    _cast.isPrison ? FaceTheRoom(player) : FallAlongWalls(player);
  }
  player.SetActorCutSceneMode();
  SpeakersView::Heads heads;  // his car would turn see-through round him
  if (!isDriving)
    heads.emplace_back(
        player.GetActorAnimator()->GetNode().GetFirstBelow<npc::Skeleton>(true)->Get(npc::Bone::Head));
  _cast.view->Show(std::move(heads));
  StartDirector(*_cast.process);

  if (_deathHandler && _deathHandler->TryHandleDeath()) {
    // The handler has taken this death, so there is no ward to go to: until the next Begin,
    // MoveInside does nothing.
    _awaitsMove = false;
    return _links.effectsScreen.KilledEffect(WhileAlive([this] { _deathHandler->CompleteDefeat(); }));
  }
  _links.respawnScreen.ShowScreen(_cast.isPrison);
  auto afterBanner = WhileAlive([this] { MoveInside(); });
  if (_cast.isPrison) {
    _links.effectsScreen.BustedEffect(afterBanner);
  } else {
    _links.effectsScreen.KilledEffect(afterBanner);
  }
}

void ConfinementScenario::MoveInside() {
  // The banner's end and a click can both get past this line, as the flag falls only when the
  // screen is covered. The second look, inside the callback, lets just one of them move him.
  if (!_awaitsMove) return;
  _links.fadeScreen.FadeIn(WhileAlive([this] {
    // While he watches an advert the screen stays covered: he goes on by its reward, or by giving it up.
    if (!_awaitsMove || _links.respawnScreen.IsRespawnClicked()) return;
    _awaitsMove = false;
    Move(this).Forget();
  }));
}

// Never fails: better a place that is not quite there than a covered screen.
Task<> ConfinementScenario::Preload(engine::Vec3 position) {
  try {
    co_await _links.worldModule.Preload(position);
  } catch (...) {
    engine::LogError("Scenario", std::current_exception());
  }
}

Task<> ConfinementScenario::Move(Ref<ConfinementScenario> self) {
  // Copied while the scenario surely lives. The parts below need both even after waits that it may
  // not outlast.
  const ScenarioLinks links = self->_links;
  const Cast cast = self->_cast;
  try {
    links.respawnScreen.HideScreen();
    EndDirector(*cast.process);
    engine::Vec3 position = cast.startPosition->Position();
    co_await self->Preload(position);
    if (!self) co_return;
    // He is put there only after the place has been preloaded and while the screen is covered.
    links.playerHandler.SetActorScenarioPosition(
        position, cast.startPosition->Rotation(),
        cast.isPrison ? player::ActorScenarioType::Arrested : player::ActorScenarioType::Killed);
    co_await links.worldModule.CleanupWhileCovered(
        position, [fade = Ref(links.fadeScreen)] { return fade && fade->IsFaded(); });
    if (!self) co_return;
    StartDirector(*cast.inside);
  } catch (...) {
    // A failure is only logged and the way goes on to the fade below, or the screen would stay
    // covered.
    engine::LogError("Scenario", std::current_exception());
  }
  if (!self) co_return;
  links.fadeScreen.FadeOut(self->WhileAlive([&machine = links.playerMachine, isPrison = cast.isPrison] {
    // He enters cage or bed only when the screen is clear again.
    isPrison ? machine.EnterCage() : machine.EnterBed();
  }));
}

void ConfinementScenario::Leave(LeaveState way) {
  if (std::exchange(_isLeaving, true)) return;
  // A fade towards the inside may still be on its way. Its callback now finds the flag down and
  // leaves him where he is.
  _awaitsMove = false;
  if (_deathHandler && _deathHandler->IsRespawning()) {
    // He may have chosen while the banner was still on, and its end must not answer for him the next time.
    _links.effectsScreen.StopFailedEffect();
    _links.effectsScreen.DisableCanvas();
    _links.fadeScreen.FadeIn(WhileAlive([this] { GoOn(this).Forget(); }));
  } else if (_links.respawnScreen.IsRespawnClicked() && _links.respawnScreen.IsRewardShowed()) {
    // Here he was brought back by the reward before he got inside, so it is the first scene that
    // ends, and no door is looked for.
    EndDirector(*_cast.process);
    _links.fadeScreen.FadeIn(WhileAlive([this] { Free(); }));
  } else {
    _links.fadeScreen.FadeIn(WhileAlive([this, way] { Return(this, way).Forget(); }));
  }
}

Task<> ConfinementScenario::GoOn(Ref<ConfinementScenario> self) {
  const ScenarioLinks links = self->_links;
  co_await self->Preload(self->_deathHandler->RespawnPosition());
  if (!self) co_return;
  EndDirector(*self->_cast.process);
  // Each call has its own guard, so that a failure in one does not keep the cut scene mode and the
  // cover from being lifted.
  engine::Guard("Scenario", [&] { links.gameMachine.Heal(); });
  links.playerHandler.UnsetActorCutSceneMode();
  engine::Guard("Scenario", [&] { self->_deathHandler->CompleteRespawn(); });
  links.fadeScreen.FadeOut();
}

Task<> ConfinementScenario::Return(Ref<ConfinementScenario> self, LeaveState way) {
  const ScenarioLinks links = self->_links;
  // Cell and ward lie far from the doors that he comes out of.
  auto type = self->_cast.isPrison ? player::RespawnType::Prison : player::RespawnType::Hospital;
  // With no such point on the map he is let out all the same, only without preloading.
  if (auto* door = links.playerHandler.FindRespawnPoint(type))
    co_await self->Preload(door->GetNode().Position());
  if (!self) co_return;
  EndDirector(*self->_cast.inside);
  self->Free();
  // Both effects follow Free, so an escape lowers his health to 0.3 after he was healed or
  // released, not before.
  if (way == LeaveState::SuperPower) links.eventMachine.FireImmortalityStarted();
  if (way == LeaveState::Escape) links.playerHandler.SetHealthPercent(DamagedHealthPercent);
}

void ConfinementScenario::Free() {
  engine::Guard("Scenario",
                [&] { _cast.isPrison ? _links.gameMachine.Release() : _links.gameMachine.Heal(); });
  _links.playerHandler.UnsetActorCutSceneMode();
  _links.fadeScreen.FadeOut();
}

}  // namespace scene
