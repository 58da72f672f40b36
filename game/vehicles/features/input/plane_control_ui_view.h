#pragma once

#include "engine/scene/component.h"

namespace engine {
class Slider;
}

namespace vehicles {

class IVehicle;

class IPlaneControlCallbacker {
 public:
  virtual ~IPlaneControlCallbacker() = default;
  virtual void ResetInput() = 0;
  virtual void SetAccelerationAir(float value) = 0;
};

// A plane's throttle: a slider that stays where it is put, and runs back by itself after a landing.
class PlaneControlUiView : public engine::Component {
 public:
  static constexpr float PlaneSpeedChangeValue = 0.1f;  // each step of running back
  static constexpr float MaxReverseSpeed = -0.1f;       // between this and 0 it snaps to 0

  engine::Ref<engine::Slider> planeSlider;

  void Subscribe(IVehicle* vehicle, IPlaneControlCallbacker& callbacker);
  void Unsubscribe();
  void ApplySliderValue();
  void SetThrottleValue(float value);  // only moves the slider
  void NormalizePlaneSlider(float value);
  void ResetPlaneInputs();

 private:
  engine::Routine RunBack();

  engine::Ref<IVehicle> _currentVehicle;
  engine::Ref<IPlaneControlCallbacker> _planeCallbacker;
  engine::RoutineHandle _runningBack;
};

}  // namespace vehicles
