/*
 * Ties a throttle slider to one plane at a time. A move of the slider passes through
 * NormalizePlaneSlider to the callbacker, while the plane's landing event resets the input and
 * starts a coroutine that walks the slider back to zero. Subscribe comes first, as without a
 * callbacker neither path has an effect.
 */
#include "game/vehicles/features/input/plane_control_ui_view.h"

#include "engine/ui/controls.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"

namespace vehicles {
namespace {

constexpr float kSpeedChangeDelay = 0.2f;  // seconds

SimpleAirPlaneController* PlaneOf(IVehicle* vehicle) {
  return vehicle ? vehicle->GetController<SimpleAirPlaneController>() : nullptr;
}

}  // namespace

void PlaneControlUiView::Subscribe(IVehicle* vehicle, IPlaneControlCallbacker& callbacker) {
  // Drops the former listeners first, so that subscribing twice does not make each change count
  // double.
  Unsubscribe();
  _currentVehicle = vehicle;
  _planeCallbacker = callbacker;
  planeSlider->OnChanged.Add(this, &PlaneControlUiView::NormalizePlaneSlider);
  if (auto* plane = PlaneOf(vehicle)) plane->OnLanding.Add(this, &PlaneControlUiView::ResetPlaneInputs);
}

void PlaneControlUiView::Unsubscribe() {
  StopCoroutine(_runningBack);
  if (planeSlider) planeSlider->OnChanged.Remove(this, &PlaneControlUiView::NormalizePlaneSlider);
  // Needs the vehicle still set, so the references are cleared last.
  if (auto* plane = PlaneOf(_currentVehicle.Get()))
    plane->OnLanding.Remove(this, &PlaneControlUiView::ResetPlaneInputs);
  _currentVehicle.Clear();
  _planeCallbacker.Clear();
}

void PlaneControlUiView::ApplySliderValue() { NormalizePlaneSlider(planeSlider->Value()); }

void PlaneControlUiView::SetThrottleValue(float value) { planeSlider->SetValue(value, false); }

void PlaneControlUiView::NormalizePlaneSlider(float value) {
  // -0.05 becomes 0, while -0.1 itself still passes as reverse.
  if (value > MaxReverseSpeed && value < 0) SetThrottleValue(value = 0);
  if (_planeCallbacker) _planeCallbacker->SetAccelerationAir(value);
}

void PlaneControlUiView::ResetPlaneInputs() {
  if (!_planeCallbacker) return;
  _planeCallbacker->ResetInput();
  StopCoroutine(_runningBack);
  if (IsActive()) _runningBack = StartCoroutine(RunBack());
}

engine::Routine PlaneControlUiView::RunBack() {
  while (planeSlider->Value() != 0) {
    // The last step is cut short at zero: 0.25 goes to 0.15, 0.05 and 0.
    planeSlider->SetValue(engine::MoveTowards(planeSlider->Value(), 0, PlaneSpeedChangeValue));
    co_yield engine::Wait::Seconds(kSpeedChangeDelay);
  }
}

}  // namespace vehicles
