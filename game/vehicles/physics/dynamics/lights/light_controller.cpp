/*
 * Decides each frame which lamps of a vehicle are lit, and shows it. The controller times the
 * blinkers, works out braking and reversing from the vehicle and its transmission, and writes on
 * and halfOn into its lamps. The lamps update one place later in the order, so they turn this
 * frame's flags into materials and lights.
 */
#include "game/vehicles/physics/dynamics/lights/light_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "game/vehicles/physics/dynamics/damage/breakable_parts.h"
#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {
namespace {

void Switch(engine::Component* light, bool on) {
  if (light && light->IsEnabled() != on) light->SetEnabled(on);
}

}  // namespace

void VehicleLight::OnCreated() {
  _rend = GetNode().GetComponent<engine::MeshRenderer>();
  _shatter = GetNode().GetComponent<ShatterPart>();
  if (_rend) _offMaterial = _rend->material;
}

void VehicleLight::OnUpdate() {
  if (_shatter) shattered = _shatter->shattered;
  if (sharedLight && sharer) {
    // The shared light replaces both single ones while both lamps shine. Only on counts here;
    // halfOn affects nothing but the material.
    bool both = Shines() && sharer->Shines();
    Switch(sharedLight, both);
    Switch(targetLight, Shines() && !both);
  }
  if (!_rend) return;
  if (shattered && _shatter->brokenMaterial) {
    _rend->material = _shatter->brokenMaterial;
  } else {
    _rend->material = on || halfOn ? onMaterial : _offMaterial;
  }
}

void LightController::OnCreated() { _vp = &GetNode().Require<VehicleParent>(); }

void LightController::SetLights(const Lamps& lights, bool condition, bool halfCondition) {
  for (VehicleLight* light : lights) {
    light->on = condition;
    light->halfOn = halfCondition;
  }
}

void LightController::OnUpdate() {
  Blink();
  // A car that was parked backwards is still in that gear.
  if (transmission) reverseLightsOn = transmission->IsActive() && transmission->IsReversing();
  brakelightsOn = IsBraking();
  // High beams set on and plain headlights set halfOn: both give the lit material, but only high
  // beams can switch a light.
  SetLights(headlights, highBeams, headlightsOn);
  SetLights(brakeLights, headlightsOn || highBeams, brakelightsOn);
  SetLights(RightBlinkers, rightBlinkersOn && blinkerIntervalOn);
  SetLights(LeftBlinkers, leftBlinkersOn && blinkerIntervalOn);
  SetLights(ReverseLights, reverseLightsOn);
}

void LightController::Blink() {
  if (!rightBlinkersOn && !leftBlinkersOn) {
    blinkerIntervalOn = false;
    _blinkerSwitchTime = 0;
  } else if (_blinkerSwitchTime == 0) {
    // A timer of 0 means flip now, so blinking starts lit at once. With an interval of 0.3 s and
    // frames of 0.2 s it runs 0.3, 0.1, 0 and flips on the next frame; the clamp below makes it
    // reach exactly 0.
    blinkerIntervalOn = !blinkerIntervalOn;
    _blinkerSwitchTime = blinkerInterval;
  } else {
    _blinkerSwitchTime = std::max(_blinkerSwitchTime - engine::TheClock().DeltaTime(), 0.0f);
  }
}

bool LightController::IsBraking() const {
  float speed = _vp->localVelocity.z, throttle = _vp->accelInput;
  if (_vp->accelAxisIsBrake)
    return throttle != 0 && F::Sign(throttle) != F::Sign(speed) && std::fabs(speed) > 1;
  if (!_vp->brakeIsReverse) return _vp->brakeInput > 0;
  // Here the brake pedal also reverses, so it lights the lamps only above 1 m/s forwards or in a
  // burnout. Throttle counts as braking while rolling back faster than 1 m/s.
  return (_vp->brakeInput > 0 && (_vp->burnout > 0 || speed > 1)) || (throttle > 0 && speed < -1);
}

}  // namespace vehicles
