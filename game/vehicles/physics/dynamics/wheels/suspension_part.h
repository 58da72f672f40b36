#pragma once

#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace vehicles {

class Suspension;
class Wheel;

// A piece of the linkage that is only seen: a hub, an arm or spring that reaches for a point, or a solid axle.
// Arms and axles lie along their node's z.
class SuspensionPart : public engine::Component {
 public:
  Suspension* suspension = nullptr;
  bool isHub = false;  // goes with the rim, without spinning
  engine::Node* connectObj = nullptr;
  engine::Vec3 connectPoint, initialConnectPoint;  // in that node's space
  bool rotate = true, stretch = false;
  bool solidAxle = false, invertRotation = false;
  bool solidAxleConnector = false;  // lies between two wheels
  Wheel *wheel1 = nullptr, *wheel2 = nullptr;

  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEffects; }

 private:
  void FollowRim();
  void Reach();
  void SpanWheels();
  void LeanWithCaster();

  float _initialDist = 1;
  engine::Vec3 _initialScale;
};

}  // namespace vehicles
