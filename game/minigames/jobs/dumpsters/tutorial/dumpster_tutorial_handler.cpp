/*
 * Runs the dumpsters' tutorial from start to finish or failure. Start picks the nearest dumpster,
 * brings the player there, enters the first step and starts a distance watch; the run then ends
 * through the machine's finish event or through Stop. Machine and screen are made on first use and
 * kept for later runs, while subscriptions last for one run.
 */
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"

#include "game/core/time/coroutine_handler.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/scene/objects/i_instantiator.h"
#include "game/story/tutorial/stage/tutorial_screen.h"

namespace minigames {

using Self = DumpsterTutorialHandler;

void Self::Start() {
  const DumpstersWorld& world = _links.world;
  if (!world.rules.tutorialEnabled) return;
  // A run still going is first ended as failed.
  Stop();
  Dumpster* dumpster = _links.dumpstersHandler.TryGetNearestDumpster();
  if (!dumpster) return;
  OnTutorialStartedEvent();
  _isActive = true;
  _dumpsterId = dumpster->Id;
  BringPlayerTo(*dumpster);
  dumpster->Enable();

  if (_stateMachine) {
    _stateMachine->ResetDumpster(*dumpster);
  } else {
    _stateMachine = std::make_unique<TutorialStateMachine>(_links, Screen(), *dumpster);
  }
  _duringRun.Add(_stateMachine->OnStepCompleted, std::ref(OnStepCompletedEvent));
  _duringRun.Add(_stateMachine->OnTutorialFinished, [this] {
    // Ended before the event goes out, so listeners already find IsActive false.
    EndRun();
    OnTutorialFinishedEvent();
  });
  _stateMachine->EnterFirst();
  _distanceWatch = world.routines.StartCoroutine(
      WatchDistance(world.rules.dumpsterCheckDistanceInterval, dumpster->Position()));
}

void Self::Stop() {
  if (!_isActive) return;
  // Cuts the subscriptions before the machine exits, so the step it reports on the way out is not
  // passed on as completed.
  EndRun();
  // The id must be read before Exit, which clears the active state.
  OnTutorialFailedEvent(_stateMachine->ActiveState()->Id());
  _stateMachine->Exit();
}

void Self::EndRun() {
  _isActive = false;
  _links.world.routines.StopCoroutine(_distanceWatch);
  _duringRun.Clear();
}

void Self::Dispose() {
  EndRun();
  _stateMachine.reset();
  if (_screen) _screen->GetNode().Destroy();
}

story::TutorialScreen& Self::Screen() {
  if (!_screen) {
    _screen = _instantiator.InstantiateTemplate(_screenTemplate, nullptr).Require<story::TutorialScreen>();
    // Added only when the screen is made; adding it for each run would repeat the event.
    _screen->OnStartHiding.Add(this, std::ref(OnTutorialContinueEvent));
  }
  return *_screen;
}

void Self::BringPlayerTo(const Dumpster& dumpster) {
  const DumpstersWorld& world = _links.world;
  if (world.DistanceToPlayer(dumpster.Position()) < world.rules.tutorialDisablingDistance) return;
  const engine::Node& point = dumpster.PlayerTeleportPoint();
  _travel.begin(point.Position(), point.Rotation());
}

engine::Routine Self::WatchDistance(float period, engine::Vec3 dumpster) {
  // Waits before the first test, and ignores the distance while the travel is under way, when the
  // player may still be far off.
  do {
    co_yield engine::Wait::Seconds(period);
  } while (_travel.isUnderWay() ||
           _links.world.DistanceToPlayer(dumpster) <= _links.world.rules.tutorialDisablingDistance);
  Stop();
}

}  // namespace minigames
