#pragma once
// A pad that a vehicle floats on. It pushes along its own up, drives along its x, and steers along its z.

#include "engine/anim/curve.h"
#include "game/vehicles/physics/dynamics/step_order.h"
#include "game/vehicles/physics/dynamics/wheels/loose_wheel.h"

namespace engine {
class Archive;
class ParticleSystem;
}  // namespace engine

namespace vehicles {

class VehicleParent;

struct HoverWheelSettings {
  float hoverDistance = 0;   // m: how far it reaches
  float bufferDistance = 0;  // m: nearer than this a fall is cushioned
  float floatForce = 1, bufferFloatForce = 2, floatExponent = 1, floatDampening = 0;
  engine::Curve floatForceCurve = engine::Curve::Linear(0, 0, 1, 1);
  float brakeForce = 1, ebrakeForce = 2;
  float steerFactor = 0, sideFriction = 0;
  float visualTiltRate = 10, visualTiltAmount = 0.5f;
  bool useJetParticles = false;
  float detachForce = INFINITY;
  float mass = 0.05f;  // kg
  engine::PhysicMaterial detachedWheelMaterial;
  void Fields(engine::Archive& a);
};

struct HoverContact {
  bool grounded = false;
  engine::Ref<engine::Collider> col;
  engine::Vec3 point, normal;
  engine::Vec3 relativeVelocity;  // in the pad's axes
  float distance = 0;
};

class HoverWheel : public engine::Component, public HoverWheelSettings {
 public:
  explicit HoverWheel(const HoverWheelSettings& settings = {}) : HoverWheelSettings(settings) {}

  engine::Node* visualWheel = nullptr;  // its z points where the jet blows
  engine::ParticleSystem* jetParticles = nullptr;

  HoverContact contactPoint;
  bool getContact = true, grounded = false, doFloat = false;
  float compression = 1;                   // 0: on the ground, 1: out of reach
  float targetSpeed = 0, targetForce = 0;  // from the engine
  float steerRate = 0;                     // from the steering
  float flippedSideFactor = 1;
  bool connected = true, canDetach = false;

  void SetFloatState(bool on);
  void SetJetParticlesState(bool on);
  void Detach();
  void Reattach();

  void OnCreated() override;
  void OnDisabled() override { SetFloatState(false); }
  void OnDestroyed() override { _detachedWheel.Destroy(); }
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepWheel; }

 private:
  void GetWheelContact();
  void ApplyFloat();
  void ApplyFloatDrive();
  void TiltWheel();
  float Braking() const;

  engine::RigidBody* _rb = nullptr;
  VehicleParent* _vp = nullptr;
  LooseWheel _detachedWheel;
};

}  // namespace vehicles
