/*
 * Switches background loading between high and below normal priority by counting requests. Only
 * the first Fast and the Performance that brings the count below 1 change the priority and raise
 * an event.
 */
#include "game/core/loading/loading_priority_provider.h"

#include "engine/app/application.h"
#include "engine/engine.h"

namespace core {

void LoadingPriorityProvider::Fast() {
  ++_fastCounter;
  if (_isFast) return;
  _isFast = true;
  engine::TheApplication().performance.loading = engine::LoadingPriority::High;
  OnFastModeEvent();
}

void LoadingPriorityProvider::Performance() {
  // Two requests and one return leave 1, so loading stays fast.
  if (--_fastCounter >= 1) return;
  _fastCounter = 0;
  _isFast = false;
  engine::TheApplication().performance.loading = engine::LoadingPriority::BelowNormal;
  OnPerformantModeEvent();
}

}  // namespace core
