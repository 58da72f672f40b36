/*
 * Declares the handler that owns a run: its field, the borrowed car, the protected vehicles and
 * the way back. The screen drives it through StartCollecting, LeaveActivity and FinishActivity, in
 * that order, with LeaveActivity skipped when the run ends by itself. The rest is set off by the
 * state's events.
 */
#pragma once
// The collector's run: the player is taken to an arena, gathers what he can against the clock, and is brought back.

#include <optional>

#include "engine/async/task.h"
#include "game/core/base/forward.h"
#include "game/core/time/worker.h"
#include "game/minigames/jobs/collector/collector_field.h"
#include "game/minigames/states/collector_state.h"
#include "game/npc/spawning/loan.h"
#include "game/services/adverts/counter_hold.h"

namespace npc {
class CarUnit;
}
namespace scene {
class GamePlayHandler;
class IDamage;
}  // namespace scene
namespace ui {
class FadeScreen;
}

namespace minigames {

struct CollectorBindings {
  engine::Ref<engine::Node> map;  // where the arena is put
};

// Tracked, so that fades and tasks can hold a Ref and notice when the handler is gone.
class CollectorHandler : public engine::Tracked {
 public:
  CollectorHandler(scene::GamePlayHandler& game, CollectorBindings bindings, const CollectorManagerData& data,
                   const CollectorActivityData& activity);
  void Init();
  void AddListeners();
  void RemoveListeners();

  const CollectorActivityData& GetActivity() const { return _activity; }
  int GetRecord() const;
  bool HasRecord() const { return GetRecord() > 0; }

  void StartCollecting();
  void LeaveActivity() { OnFinish(false, true); }  // the summary follows
  void FinishActivity();                           // back to the city

 private:
  using Step = engine::Task<> (CollectorHandler::*)();

  ui::FadeScreen& Fade() const;
  void WhileCovered(Step step);
  engine::Task<> RunAndUncover(Step step);
  engine::Task<> CleanUpWorld();

  void OnEnterMiniGame();
  engine::Task<> Enter();
  void MovePlayerToActivity();
  void MakeVehiclesImmortal();

  void Process();
  void OnItemCollected(CollectorCollectible& item);
  void OnObstacleTouched(CollectorObstacle& obstacle);
  void OnFinish(bool isTimeOut, bool isLeave);
  CollectorFinishData CreateFinishData(bool isTimeOut, bool isLeave);

  engine::Task<> Leave();
  void OnExitMiniGame();
  void MovePlayerToGame();

  scene::GamePlayHandler& _game;
  CollectorBindings _bindings;
  const CollectorActivityData& _activity;
  core::Worker _worker;
  CollectorState* _collectorState = nullptr;
  // Filled in Enter and emptied on exit; code that has waited tests it to see whether the run is
  // still on.
  std::optional<CollectorField> _field;
  // Empty until the player is taken to the arena, which is how the exit knows whether to bring him
  // back.
  npc::Loan<npc::CarUnit> _playerVehicle;
  // May name the same vehicle more than once.
  std::vector<engine::Ref<scene::IDamage>> _immortals;
  // Taken after he has left his own car, before the move.
  engine::Pose _lastPlayerWorldPose;
  bool _isLeaving = false;
  // The first lasts as long as the handler listens, the second for one run.
  core::Subscriptions _listening, _duringRun;
  services::CounterHold _withoutAdverts;
};

}  // namespace minigames
