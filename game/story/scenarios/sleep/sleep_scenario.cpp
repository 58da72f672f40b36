/*
 * Puts the player to bed and moves the day on to his waking, as one coroutine. A bed calls Sleep,
 * which enters the Sleep cinematic; the enter event starts RunGuarded, and Run lays him down,
 * glides to the bed, shows the time lapse outside and brings him back behind a black screen. An
 * exception leads to Abort instead, which reads _timeLapse and _actorScene to see what is still
 * open. From Sleep until either path ends, _running shuts out a second sleep and the shop's
 * offers.
 */
#include "game/story/scenarios/sleep/sleep_scenario.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/model/skeleton.h"
#include "game/player/model/player_skin.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/scene/characters/face.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/services/analytics_provider.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/modes/player_machine.h"
#include "game/story/scenarios/sleep/bed_sleep_spot.h"
#include "game/story/scenarios/sleep/sleep_settings.h"
#include "game/story/scenarios/sleep/sleep_views.h"
#include "game/story/scenarios/sleep/sleep_window_finder.h"
#include "game/story/tutorial/tutorial_provider.h"

namespace story {
using engine::Node;
using engine::Pose;
using engine::Routine;
using engine::Vec3;
using engine::Wait;
using scene::DayNightCycleHandler;
using scene::GamePlayHandler;
namespace {

Pose PoseOf(const Node& node) { return {node.Position(), node.Rotation()}; }

// Calls `step` with the share of the time that has passed, from 0 to just below 1.
Routine During(float seconds, std::function<void(float)> step) {
  // At 0.25 s a frame, one second gives the shares 0, 0.25, 0.5 and 0.75, so a caller sets the
  // final state itself. Zero seconds give no step and no division. Unscaled time keeps it going
  // when the game's time is slowed or stopped.
  for (float time = 0; time < seconds; time += engine::TheClock().UnscaledDeltaTime()) {
    step(time / seconds);
    co_yield Wait::Frame();
  }
}

// Ends on the condition or on the timeout and does not say which, so the sequence goes on either
// way.
Routine Await(std::function<bool()> condition, float timeout) {
  for (float time = 0; time < timeout && !condition(); time += engine::TheClock().UnscaledDeltaTime())
    co_yield Wait::Frame();
}

// The shop's gate while a sleep scenario stands before it.
struct OfferGuard {
  // A pointer, so that the gate reads the flag as it is at the moment of asking.
  const bool* running;
  std::function<bool()> previous;
  bool operator()() const { return !*running && (!previous || previous()); }
};

}  // namespace

void SleepScenario::AddListeners() {
  _listening.Add(_links->playerMachine.CutSceneState.OnCinematicEnterEvent, this,
                 &SleepScenario::OnCinematicEnter);
  if (shop::ShopProvider* shop = _game.ProviderContainer->ShopProvider)
    shop->CanShow = OfferGuard{&_running, shop->CanShow};
}

void SleepScenario::RemoveListeners() {
  _listening.Clear();
  shop::ShopProvider* shop =
      core::ProviderContainer::Instance ? _game.ProviderContainer->ShopProvider : nullptr;
  // Gives null if the gate is now of another type, and the pointer comparison below tells this
  // scenario's guard from another's. A gate set by someone else is left alone.
  const OfferGuard* guard = shop ? shop->CanShow.target<OfferGuard>() : nullptr;
  // The guard lives inside the function being overwritten, so its previous gate is copied out
  // first.
  if (guard && guard->running == &_running) shop->CanShow = std::function(guard->previous);
}

bool SleepScenario::CanSleep() const {
  // Clock() uses the template unchecked, so without one there is no sleep at all.
  if (_running || !_settings || !_settings->clockTemplate || !_game.IsGamePlayReady()) return false;
  const state::ExplorationState& exploration = _links->playerMachine.ExplorationState;
  if (_links->dumpsterTutorial && _links->dumpsterTutorial->IsActive()) return false;
  return exploration.IsActive() && exploration.IsWalking() && !exploration.IsPause() &&
         _links->miniGameMachine.ExplorationState.IsActive() && !_links->playerHandler.IsWanted() &&
         !_links->tutorialProvider.PlayingTutorial();
}

void SleepScenario::Sleep(BedSleepSpot* bed) {
  if (!bed || !bed->IsSetUp() || !CanSleep()) return;
  _bed = bed;
  // Bed and flag are set before the cinematic starts, because OnCinematicEnter ignores a Sleep
  // cinematic without a bed.
  _running = true;
  LogSleep();
  _links->playerMachine.StartCinematic(core::Cinematic::Sleep);
}

void SleepScenario::LogSleep() const {
  services::AnalyticsProvider* analytics = _game.ProviderContainer->AnalyticsProvider;
  if (!analytics) return;
  int hour = DayNightCycleHandler::GetTimeAt(_dayNight.DayPercent()).Hours;
  analytics->LogEvent({"sleep", {{"title", _bed->AnalyticsId()}, {"type", _bed->PlaceId()}, {"hour", hour}}},
                      /*fb=*/true);
}

void SleepScenario::OnCinematicEnter(core::Cinematic cinematic) {
  if (cinematic == core::Cinematic::Sleep && _bed) _game.StartCoroutine(RunGuarded());
}

// --- the sequence ------------------------------------------------------------------------------------------------

Routine SleepScenario::RunGuarded() {
  try {
    // A failure in Run or in a routine it waits for surfaces here. Abort is a plain function, as a
    // coroutine cannot suspend inside a catch block.
    co_yield Run();
  } catch (...) {
    engine::LogError("Sleep", std::current_exception());
    Abort();
  }
}

Routine SleepScenario::Run() {
  LieDown();
  co_yield GlideToBed();
  co_yield Wait::RealSeconds(_settings->bedViewDuration);

  float from = _dayNight.DayPercent();
  // Going to bed at 22:07 with 8 hours to skip leads to 6:07, which is then brought to a multiple
  // of wakeRoundMinutes.
  float to = DayNightCycleHandler::RoundPercentToMinutes(
      from + DayNightCycleHandler::HoursToPercent(float(_settings->skipHours)), _settings->wakeRoundMinutes);
  // Started beside this routine and not awaited, so the snoring dies away while the sky is already
  // shown.
  _game.StartCoroutine(FadeOutSnore());
  HideZzz();
  PlaceCamera(PickOutsideView());
  co_yield FastForward(from, to);
  co_yield Wait::RealSeconds(_settings->wakeDelay);

  // The teleport, the camera's jump and the end of the cut scene all happen while the screen is
  // black.
  co_yield Fade(true);
  LeaveBed();
  // The cut scene holds him until there is ground under his feet, or until the wait times out.
  co_yield WaitForFloor();
  ReleaseCutScene();
  co_yield Wait::Frame();  // the camera cuts back to his eyes
  _bed.Clear();
  co_yield Fade(false);
  // Cleared after the picture is back, so neither a bed nor the shop can come in during the fade.
  _running = false;
}

void SleepScenario::Abort() {
  // Each step is guarded by itself, so that one failing does not keep the later ones from running.
  auto attempt = [](auto step) { engine::Guard("Sleep", step); };
  // A lapse that was broken off is ended at the planned waking time instead of staying open.
  if (std::exchange(_timeLapse, false)) attempt([&] { _dayNight.EndTimeLapse(_wakePercent); });
  attempt([&] { HideZzz(); });
  if (_snore) attempt([&] { _snore->Stop(); });
  // _actorScene also tells that _startCamera and _wake hold this night's values, since LieDown
  // stores them before it sets the flag. ReleaseCutScene clears it, so this has to come first.
  if (_actorScene) attempt([&] { LeaveBed(); });
  attempt([&] { ReleaseCutScene(); });
  attempt([&] { _links->scenarioHandler.FadeOut(); });
  _bed.Clear();
  _running = false;
}

void SleepScenario::LieDown() {
  player::PlayerHandler& player = _links->playerHandler;
  // Both poses are the way back and must be taken before the cut scene and MoveActor change
  // anything.
  _startCamera = PoseOf(_links->scenarioHandler.GetGameplayCameraTransform());
  _wake = PoseOf(*player.GetBodyTransform());
  _links->scenarioHandler.StartCutSceneWithActor();
  _actorScene = true;

  player.MoveActor(_bed->lyingPoint->Position(), _bed->lyingPoint->Rotation());
  if (npc::PersonAnimator* actor = player.GetActorAnimator()) {
    actor->LoopIndex = int(_settings->layingClip);
    // He lies from the first frame instead of sinking down from his standing pose.
    actor->SkipBlend();
  }
  if (scene::Face* face = player.GetPlayerSkin()->GetFace()) face->Sleep();
  StartSnore();
  ShowZzz();
  _links->scenarioHandler.ActivateCinematicCamera();
  // The cinematic camera takes over exactly where the gameplay view was, so the glide begins
  // without a jump.
  PlaceCamera(_startCamera);
}

Routine SleepScenario::GlideToBed() {
  Pose to = PoseOf(*_bed->bedView);
  co_yield During(_settings->cameraMoveDuration, [this, to](float share) {
    PlaceCamera({Vec3::Lerp(_startCamera.position, to.position, engine::SmoothStep(share)),
                 engine::Quat::Slerp(_startCamera.rotation, to.rotation, engine::SmoothStep(share))});
  });
  // The last share stays below 1, so the exact end is set here. With no duration this is the whole
  // move.
  PlaceCamera(to);
}

Pose SleepScenario::PickOutsideView() {
  float fieldOfView = _links->scenarioHandler.GetCameraBrain().OutputCamera().fieldOfView;
  // A real window near the bed comes first, then a view from the settings, and the bed's own view
  // if there are none.
  if (auto window = SleepWindowFinder::TryFind(*_bed, *_settings, fieldOfView)) return *window;

  int count = int(_settings->outsideViews.size());
  if (count == 0) return PoseOf(*_bed->outsideView);
  int index = engine::TheRandom().Range(0, count);
  // With 3 views and the last one being 1, a second draw of 1 moves on by 1 or 2 and gives 2 or 0.
  // A single view has to repeat.
  if (count > 1 && index == _lastOutsideView) index = (index + engine::TheRandom().Range(1, count)) % count;
  _lastOutsideView = index;
  const SleepViewPoint& view = _settings->outsideViews[size_t(index)];
  return {view.position, view.Rotation()};
}

Routine SleepScenario::FastForward(float from, float to) {
  constexpr float kShortest = 0.01f;  // seconds
  _timeLapse = true;
  // Stored for Abort, which has no other way to know the time aimed at.
  _wakePercent = to;
  _dayNight.BeginTimeLapse();
  _dayNight.ShowTimeLapse(from, to, 0);
  Clock().Show(DayNightCycleHandler::GetTimeAt(from));

  // A duration of zero would skip the steps altogether, hence the lower limit.
  co_yield During(std::max(_settings->timeLapseDuration, kShortest), [this, from, to](float share) {
    float settle = _settings->timeLapseSettleShare;
    // With a settle share of 0.2 the blend towards the waking time is half done at share 0.9. A
    // settle share of 0 would leave no span to divide by, so it means no blend.
    float blend = settle > 0 ? engine::SmoothStep(engine::InverseLerp(1 - settle, 1, share)) : 0;
    float fraction = engine::Lerp(from, to, _settings->EvaluateTimeLapse(share));
    _dayNight.ShowTimeLapse(fraction, to, blend);
    Clock().SetTime(DayNightCycleHandler::GetTimeAt(fraction));
  });

  // Cleared before the call, so that a failure in it does not make Abort end the lapse a second
  // time.
  _timeLapse = false;
  _dayNight.EndTimeLapse(to);
  Clock().SetTime(DayNightCycleHandler::GetTimeAt(to));
}

Routine SleepScenario::Fade(bool toBlack) {
  // Shared, because the fade may report its end after the timeout, when this routine and its
  // locals are gone.
  auto isDone = std::make_shared<bool>(false);
  auto finish = [isDone] { *isDone = true; };
  // FadeIn brings the black in, FadeOut takes it away.
  toBlack ? _links->scenarioHandler.FadeIn(finish) : _links->scenarioHandler.FadeOut(finish);
  co_yield Await([isDone] { return *isDone; }, FadeTimeout);
}

void SleepScenario::LeaveBed() {
  // Tested directly: Clock() would create a clock just to hide it.
  if (_clock) _clock->Hide();
  if (npc::PersonAnimator* actor = _links->playerHandler.GetActorAnimator())
    actor->LoopIndex = int(npc::Loop::Idle);
  if (scene::Face* face = _links->playerHandler.GetPlayerSkin()->GetFace()) face->Wake();
  PlaceCamera(_startCamera);
  _links->playerHandler.PlayerTeleport(_wake.position, _wake.rotation);
}

Routine SleepScenario::WaitForFloor() {
  // The place of his body is its middle.
  Vec3 feet = _wake.position -
              Vec3::Up() * (_links->playerHandler.GetPlayerController()->characterController->Height() / 2);
  auto hasFloor = [feet] {
    // The ray starts above the feet, so a floor level with them or slightly higher is still met.
    // For a body 1.8 m tall the feet are 0.9 m below _wake.
    return engine::ThePhysics().Raycast(feet + Vec3::Up() * FloorProbeUp, -Vec3::Up(),
                                        FloorProbeUp + FloorProbeDown, SleepWindowFinder::SolidLayers());
  };
  co_yield Await(hasFloor, FloorWaitTimeout);
}

void SleepScenario::ReleaseCutScene() {
  // Something else may have ended the cinematic already.
  if (_links->playerMachine.CutSceneState.IsCinematicPresented()) _links->playerMachine.FinishCinematic();
  _links->scenarioHandler.DeactivateCinematicCamera();
  // The exchange matches one finish to each start, even when Abort follows a release that failed
  // later on.
  if (std::exchange(_actorScene, false)) _links->scenarioHandler.FinishCutSceneWithActor();
}

// --- what is seen and heard --------------------------------------------------------------------------------------

void SleepScenario::PlaceCamera(const Pose& pose) {
  _links->scenarioHandler.SetCinematicCameraPosition(pose.position, pose.rotation);
}

SleepClockView& SleepScenario::Clock() {
  // Created on first use and kept for later nights.
  if (!_clock)
    _clock = _game.InstantiateTemplate(*_settings->clockTemplate, nullptr).Require<SleepClockView>();
  return *_clock;
}

void SleepScenario::StartSnore() {
  if (!_settings->snoreClip) return;
  if (!_snore)
    _snore = Node::Create("SleepSnore").AddComponent<engine::AudioSource>(_settings->snoreClip, true);
  _snore->group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  // Set again each time, because the last fade left the volume near zero.
  _snore->volume = _settings->snoreVolume;
  _snore->Play();
}

Routine SleepScenario::FadeOutSnore() {
  if (!_snore || !_snore->IsPlaying()) co_return;
  co_yield During(SnoreFadeDuration,
                  [this, volume = _snore->volume](float share) { _snore->volume = volume * (1 - share); });
  _snore->Stop();
}

void SleepScenario::ShowZzz() {
  npc::PersonAnimator* actor = _links->playerHandler.GetActorAnimator();
  if (!actor || !_settings->zzzEffect) return;
  Node& head = actor->GetNode().GetFirstBelow<npc::Skeleton>(true)->Get(npc::Bone::Head);
  // The effect hangs on the head of the current figure. If he has another figure by now, the old
  // effect is dropped and a new one is made on the new head.
  if (!_zzz || _zzz->Parent() != &head) {
    if (_zzz) _zzz->Destroy();
    _zzz = _game.InstantiateTemplate(*_settings->zzzEffect, &head);
    _zzz->SetLocalPose(_settings->zzzLocalPosition, _settings->ZzzLocalRotation());
  }
  _zzz->SetActive(true);
}

void SleepScenario::HideZzz() {
  if (_zzz) _zzz->SetActive(false);
}

static const scene::SceneObject<SleepScenario> row(
    "SleepScenario",
    [](GamePlayHandler& game) -> std::unique_ptr<SleepScenario> {
      // Without a scenario the beds offer no button.
      if (!game.PlayerHandler || !game.DayNightCycleHandler) return nullptr;
      return std::make_unique<SleepScenario>(game, game.Data->sleepSettings, *game.DayNightCycleHandler);
    },
    [](GamePlayHandler& game, SleepScenario& self) {
      self.Init({*game.PlayerMachine, *game.MiniGameMachine, *game.PlayerHandler,
                 *game.GamePlayScenarioHandler, *game.ProviderContainer->TutorialProvider,
                 game.DumpsterTutorial});
    },
    &GamePlayHandler::SleepScenario);

}  // namespace story
