#pragma once

#include "engine/anim/curve.h"
#include "engine/scene/component.h"

namespace vehicles {

// One link of the chain from engine to wheel: speed and torque go down it, the wheels' speed comes back.
class DriveForce : public engine::Component {
 public:
  float rpm = 0, torque = 0;
  const engine::Curve* curve = nullptr;  // the engine's torque by thousands of rpm
  float feedbackRPM = 0;
  bool active = true;

  void SetDrive(const DriveForce& from, float multiplier = 1) {
    rpm = from.rpm;
    torque = from.torque * multiplier;
    curve = from.curve;
  }
};

}  // namespace vehicles
