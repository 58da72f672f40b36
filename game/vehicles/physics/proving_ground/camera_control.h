#pragma once

#include <string>

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace vehicles {

class VehicleParent;

// A plain chase camera for the proving ground; beside a Camera.
class CameraControl : public engine::Component {
 public:
  engine::Ref<engine::Node> target;
  float height = 2.2f, distance = 6.5f;  // m
  bool stayFlat = true;                  // otherwise it leans with the ground
  engine::LayerMask castMask = 0;        // it stays in front of these
  float xInput = 0, yInput = 0;          // a direction to look in: right, and ahead

  void Initialize();  // for a new target
  void SetInput(float x, float y) { xInput = x, yInput = y; }
  void OnLateUpdate() override;

 private:
  engine::Ref<VehicleParent> _vp;
  engine::Vec3 _forwardLook{0, 0, 1}, _upLook{0, 1, 0};
  float _smoothYRot = 0;  // degrees by which the input has turned it
};

// Turns the CameraControl beside it by two axes of the key bindings.
class BasicCameraInput : public engine::Component {
 public:
  std::string xInputAxis, yInputAxis;
  void OnFixedUpdate() override;
};

}  // namespace vehicles
