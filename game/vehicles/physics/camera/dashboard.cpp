/*
 * Shows a vehicle's speed, gear, revs and readiness to be left on the driver's widgets. Reset
 * picks the buttons that suit the vehicle and forgets what was shown; Refresh then compares new
 * values with _shown and skips needless writes. Widgets that are not there are passed over.
 */
#include "game/vehicles/physics/camera/dashboard.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/text/palette.h"

namespace vehicles {

using engine::Color;

void Dashboard::Reset(IVehicle* vehicle) {
  // Clears Initialized too, so the next Refresh writes its values even where they equal the
  // defaults.
  _shown = {};
  if (_widgets.tachometer) _widgets.tachometer->SetActive(vehicle && vehicle->HasTachometer());
  if (!vehicle) return;
  const VehicleType type = vehicle->GetVehicleType();
  const bool isCarOrBoat = type == VehicleType::Car || type == VehicleType::Boat;  // the others have no horn
  if (_widgets.hornButton) _widgets.hornButton->SetActive(isCarOrBoat && !vehicle->HasSiren());
  if (_widgets.sirenButton) _widgets.sirenButton->SetActive(vehicle->HasSiren());
}

// Aircraft count in units of their own.
static float Kmh(const IVehicle& vehicle) {
  constexpr float kPerMetre = 3.6f;
  const VehicleType type = vehicle.GetVehicleType();
  const engine::RigidBody* body = vehicle.GetRigidBody();
  const bool isAircraft = type == VehicleType::Helicopter || type == VehicleType::Plane;
  // A plane at 50 m/s shows 50 * 3.6 = 180, climb included; without a body it falls back on
  // GetSpeed.
  return isAircraft && body ? body->Velocity().Length() * kPerMetre : vehicle.GetSpeed();
}

void Dashboard::Refresh(IVehicle& vehicle) {
  const IVehicleTachometer* tachometer = vehicle.GetTachometer();
  const float speed = vehicle.GetSpeed();
  ShowWayOut(speed <= SpeedEdgeToAskExit);  // also where there is no dial
  if (tachometer) {
    ShowSpeed(Kmh(vehicle));
    ShowGear(*tachometer, speed);
    ShowNeedle(tachometer->GetMotorRpm());
  }
  // Set last, since each of the steps above relies on it to tell a first showing.
  _shown.Initialized = true;
}

void Dashboard::ShowSpeed(float speed) {
  // Compares whole numbers, as shown: 59.2 and 59.9 are both 59, so the text stays.
  if (_shown.Initialized && int(speed) == _shown.Speed) return;
  _shown.Speed = int(speed);
  if (_widgets.speedText) _widgets.speedText->SetText(std::to_string(_shown.Speed));
}

void Dashboard::ShowWayOut(bool canExit) {
  if (!_widgets.exitButton) return;
  const Color color = canExit ? core::Palette::ActiveButtonColor : core::Palette::RegularButtonColor;
  // The button paints its icon itself whenever it is pressed or comes back.
  if (_widgets.exitButton->color != color) _widgets.exitButton->color = color;
}

void Dashboard::ShowGear(const IVehicleTachometer& tachometer, float speed) {
  using enum GearUiState;
  int gear = tachometer.GetCurrentGear();
  // A boat or a helicopter that glides on without throttle has no gear in; that is not reverse.
  bool coasts = gear <= 0 && tachometer.IsNeutralGear();
  // An automatic shows neutral when almost at rest, even with a gear in. At speed 20, gear 0 is
  // neutral if it coasts, otherwise reverse.
  bool isNeutral = tachometer.IsAutomaticGear() ? speed <= 1 || coasts : tachometer.IsNeutralGear();
  GearUiState state = isNeutral ? Neutral : gear > 0 ? Normal : Reverse;
  if (_shown.Initialized && state == _shown.GearState && gear == _shown.Gear) return;
  _shown.GearState = state;
  _shown.Gear = gear;
  if (!_widgets.gearText) return;
  _widgets.gearText->SetText(state == Normal    ? std::to_string(gear)
                             : state == Reverse ? GearReverse
                                                : GearNeutral);
  _widgets.gearText->color = state == Normal ? Color(0, 1, 0) : state == Reverse ? Color(1, 0, 0) : Color();
}

void Dashboard::ShowNeedle(float rpm) {
  float now = engine::TheClock().UnscaledTime();
  // Unscaled time keeps the needle's pace the same when the game's time is slowed.
  if (_shown.Initialized && now < _shown.NextTachometerUpdateTime) return;
  _shown.NextTachometerUpdateTime = now + TachometerUpdateInterval;
  // 0 rpm gives -175, 3500 gives 0 and 5300 gives 90, where the needle stops.
  float angle = engine::Clamp(rpm / 20 - 175, -180.0f, 90.0f);
  // The skipped angle isn't stored, so slow changes add up until they are large enough to show.
  if (_shown.Initialized && std::fabs(angle - _shown.NeedleAngle) < NeedleMinAngleDelta) return;
  _shown.NeedleAngle = angle;
  if (_widgets.tachometerNeedle)
    _widgets.tachometerNeedle->SetLocalRotation(engine::Quat::FromEuler(0, 0, -angle));
}

}  // namespace vehicles
