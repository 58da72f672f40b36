#pragma once
// A vehicle that is one rigid body and is always simulated in full: a boat, an aircraft, a kit car. It sits on the
// body's node.

#include "engine/scene/component.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

struct VehicleBuild;

class BodyVehicle : public engine::Component, public IVehicle {
 public:
  // Takes its body, its camera's views and its points from the shape, and makes people mind it.
  explicit BodyVehicle(VehicleBuild& build);

  engine::RigidBody& body;
  const VehicleCameraData* cameraSettings;
  std::vector<engine::Ref<engine::Node>> cameraPositions;
  engine::Ref<engine::Node> topPoint, ejectionPoint;

  engine::Node* GetTransform() const override { return &GetNode(); }
  engine::Node* GetMovingTransform() const override { return &GetNode(); }
  engine::RigidBody* GetRigidBody() const override { return &body; }
  const VehicleCameraData* GetCameraSettings() const override { return cameraSettings; }
  const std::vector<engine::Ref<engine::Node>>& GetCameraViewsPositions() const override {
    return cameraPositions;
  }
  engine::Node* GetTopPoint() const override;
  engine::Node* GetEjectionPoint() const override;

 protected:
  // Upright and at rest, so many metres higher; it keeps its heading.
  void LevelOut(float lift);
  engine::Routine LevelOutAfterStep(float lift);
};

// How much of its power an engine has left at this share of its health: all of it down to 40 %.
float PowerAtHealth(float health);

}  // namespace vehicles
