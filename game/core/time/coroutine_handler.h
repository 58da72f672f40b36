#pragma once

#include "engine/async/routine.h"

namespace core {

// Hosts routines for plain objects; the gameplay scene's root is one.
class ICoroutineHandler {
 public:
  virtual ~ICoroutineHandler() = default;
  virtual engine::RoutineHandle StartCoroutine(engine::Routine routine) = 0;
  virtual void StopCoroutine(engine::RoutineHandle handle) = 0;
};

}  // namespace core
