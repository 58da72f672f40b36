#include "game/vehicles/physics/aircraft/rotor_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace vehicles {

using engine::Axis;

void RotorController::OnCreated() { _originalRotate = GetNode().LocalRotation().Euler(); }

void RotorController::OnUpdate() {
  float turn = _rotorSpeed * engine::TheClock().DeltaTime();
  _rotateDegree = std::fmod(_rotateDegree + (inverseRotate ? -turn : turn), FullRotorCycle);
  engine::Vec3 angles = _originalRotate;
  (rotateAxis == Axis::X ? angles.x : rotateAxis == Axis::Y ? angles.y : angles.z) = _rotateDegree;
  GetNode().SetLocalRotation(engine::Quat::FromEuler(angles));
}

}  // namespace vehicles
