#pragma once
// The rates of wheels, engines and assists are written for 0.01 s. These factors turn them into those of the step
// that the settings have chosen. The component also lowers every sound of the world in slow motion.

#include "engine/scene/component.h"

namespace engine {
class MixerGroup;
}

namespace vehicles {

class TimeMaster : public engine::Component {
 public:
  static inline float FixedTimeFactor = 0.5f;      // 0.01 s over the step
  static inline float InverseFixedTimeFactor = 2;  // the step over 0.01 s

  static void SetInitialFixedTime(float seconds);
  // Hundredths of a second that this step counts for: the factor above, times the time scale.
  static float StepRate();

  const engine::MixerGroup* masterMixer = nullptr;  // its pitch follows the time scale
  bool destroyOnLoad = false;

  void OnCreated() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnDestroyed() override;
  int UpdateOrder() const override;

 private:
  static inline float _initialFixedTime = 0.02f;
  static inline float _originalTimeScaleUpdate = 1, _originalTimeScaleFixedUpdate = 1;
  static inline bool _needUpdateFixed = false, _needUpdateSimple = false;
};

}  // namespace vehicles
