#pragma once

namespace vehicles {

// Within a step and within a frame. Each reads what the ones after it left in the step before.
enum StepOrder {
  kStepSettings = 100,
  kStepDriver,
  kStepRoot,
  kStepSteering,
  kStepEngine,
  kStepTransmission,
  kStepSuspension,
  kStepWheel,
  kStepAssists,
  kStepEffects,
};

}  // namespace vehicles
