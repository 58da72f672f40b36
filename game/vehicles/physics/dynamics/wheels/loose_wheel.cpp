/*
 * Turns a wheel that is knocked off into a body of its own, and undoes that. Release builds a new
 * node with copies of the wheel's meshes, a rigid body and a convex hull, then hides the wheel;
 * PutBack destroys the copy and shows the wheel again. The mass noted by Release leaves the
 * vehicle and PutBack returns that same amount, so the two have to be called in turn.
 */
#include "game/vehicles/physics/dynamics/wheels/loose_wheel.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace vehicles {

using engine::Node;
using engine::Vec3;

namespace {

std::vector<Vec3> Disc(float radius, float width) {
  std::vector<Vec3> corners;
  // Sixteen steps of 22.5 degrees with two sides each give 32 corners; 360 is left out, as it
  // would repeat the corner at 0.
  for (float degrees = 0; degrees < 360; degrees += 22.5f) {
    Vec3 edge = engine::Quat::FromEuler(0, 0, degrees) * Vec3(radius, 0, 0);
    for (float side : {-0.5f, 0.5f}) corners.push_back(edge + Vec3(0, 0, side * width));
  }
  return corners;
}

}  // namespace

void LooseWheel::Release(Node& wheel, engine::RigidBody& vehicle, const Build& build) {
  _mass = build.mass;
  _node = &Node::Build(vehicle.GetNode().name + "'s Detached Wheel", nullptr, [&](Node& copy) {
    copy.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDetachablePart);
    copy.SetPose(wheel.Position(), wheel.Rotation());
    for (const engine::MeshRenderer* shown : wheel.GetBelow<engine::MeshRenderer>()) {
      Node& piece = Node::Create("Detached " + shown->GetNode().name, &copy);
      piece.SetPose(shown->GetNode().Position(), shown->GetNode().Rotation());
      piece.AddComponent<engine::MeshRenderer>(shown->GetModel(), shown->tint);
    }
    copy.AddComponent<engine::RigidBody>(build.mass).SetAngularDrag(0.5f);
    copy.AddComponent<engine::ConvexCollider>(Disc(build.radius, build.width)).SetMaterial(build.material);
  });
  vehicle.SetMass(vehicle.Mass() - _mass);
  auto& body = _node->Require<engine::RigidBody>();
  // The speed at the wheel's own place includes what the vehicle's turning adds there.
  body.SetVelocity(vehicle.PointVelocity(wheel.Position()));
  body.SetAngularVelocity(vehicle.AngularVelocity());
  wheel.SetActive(false);
}

void LooseWheel::PutBack(Node& wheel, engine::RigidBody& vehicle) {
  Destroy();
  vehicle.SetMass(vehicle.Mass() + _mass);
  wheel.SetActive(true);
}

void LooseWheel::Destroy() {
  if (_node) _node->Destroy();
}

}  // namespace vehicles
