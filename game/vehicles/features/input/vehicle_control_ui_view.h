#pragma once
// What the buttons, sticks and sliders of the driving screen do, and the free finger or stick that looks around.
// All of it goes into VehicleInputSystem. Everything is let go when the screen comes or goes, and in a pause.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"
#include "game/state/modes/vehicle_exit_reason.h"
#include "game/vehicles/features/input/plane_control_ui_view.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {
class PlayerHandler;
}

namespace vehicles {

class IEnterableVehicle;

class VehicleControlUiView : public engine::Component,
                             public IPlaneControlCallbacker,
                             public scene::IUpdatable {
 public:
  using Hub = VehicleInputSystem;
  static constexpr float TouchMoveSensitivityMultiplier = 1.8f;

  engine::Ref<PlaneControlUiView> planeControlUiView;
  engine::Ref<engine::Slider> helicopterSlider;

  void Init(player::PlayerHandler& playerHandler, core::TimeScaleProvider& timeScaleProvider);

  void SetSteering(float value) { Hub::SetHorizontal(value); }
  void SetAcceleration(float value) { Hub::SetVertical(value); }
  void SetPrimaryAxis(engine::Vec2 direction);
  void SetPlaneAxis(engine::Vec2 direction);      // on the ground its x steers the plane, too
  void SetSecondaryAxis(engine::Vec2 direction);  // its x steers, as the primary one's does
  void SetSteeringSecondary(float value) { Hub::SetHorizontalSecondary(value); }
  void SetAccelerationSecondary(float value) { Hub::SetVerticalSecondary(value); }
  void SetAccelerationAir(float value) override { Hub::SetVerticalAir(value); }
  void SetSteeringAir(float value) { Hub::SetHorizontalAir(value); }
  void SetBraking(bool held) { Hub::SetBraking(held); }
  void SetShifting(bool held) { Hub::SetShifting(held); }
  void SetSecondaryFire(bool held) { Hub::SetSecondaryFire(held); }

  // Only moves the lever that is on the screen: a plane's throttle there, a helicopter's where it keeps doing what it
  // does.
  void SetAirSliderValue(float value);
  bool IsHighUp() const;  // in an aircraft off the ground
  void ResetInput() override;

  void OnEnabled() override { ResetUnlessFlyingAPlane(); }
  void OnDisabled() override { ResetUnlessFlyingAPlane(); }
  void OnUpdate() override;
  void UpdateFrame() override;  // also behind a window

 private:
  bool IsIn(VehicleType type) const { return _currentVehicle && _currentVehicle->GetVehicleType() == type; }
  void SetCurrentVehicle(IEnterableVehicle* vehicle);
  void ResetCurrentVehicle(state::VehicleExitReason);
  void RestoreSliderInput();
  void ResetUnlessFlyingAPlane();
  engine::Vec2 LookMovement();
  void MoveLeverByKeys();
  void HoldCourse(float lever);
  void SetLift(float lever);
  void LevelOut();

  engine::Vec2 _input;       // the look, smoothed: x follows the finger's ups and downs, y its way across
  int _touchId = -1;         // of the finger that looks
  engine::Vec2 _levelling;   // what nobody asks of a plane
  bool _stickTurns = false;  // a plane on the ground
  engine::Ref<IVehicle> _currentVehicle;
};

}  // namespace vehicles
