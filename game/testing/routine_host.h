#pragma once
// Runs the routines of a plain object in a test, as the scene's root does in the game.

#include "engine/engine.h"
#include "game/core/time/coroutine_handler.h"

namespace game::test {

class RoutineHost : public engine::Tracked, public core::ICoroutineHandler {
 public:
  engine::RoutineHandle StartCoroutine(engine::Routine routine) override {
    return engine::TheRoutines().Start(std::move(routine), this);
  }
  void StopCoroutine(engine::RoutineHandle handle) override { engine::TheRoutines().Stop(handle); }
};

}  // namespace game::test
