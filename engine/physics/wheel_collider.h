#pragma once
// A wheel as a ray, a spring and a spinning mass. Its node is the top of the spring, below the body that it carries;
// the wheel hangs down from there. It has no shape: nothing bumps into it.

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace engine {

// Grip, as a share of the wheel's load, by slip: it rises to the extremum, goes on to the asymptote and stays there.
// A slip of 1 slides as fast as the wheel travels.
struct WheelFrictionCurve {
  float extremumSlip = 0.4f, extremumValue = 1;
  float asymptoteSlip = 0.8f, asymptoteValue = 0.5f;
  float stiffness = 1;  // times all of it
  float Evaluate(float slip) const;
};

struct WheelHit : Hit {
  float forwardSlip = 0, sidewaysSlip = 0;
};

class WheelCollider : public Component {
 public:
  float radius = 0.5f;              // m
  float mass = 20;                  // kg: only for how heavily it spins
  float suspensionDistance = 0.3f;  // m
  float spring = 35000;             // N for each metre that it is pushed up
  float damper = 4500;              // N s/m
  WheelFrictionCurve forwardFriction, sidewaysFriction;
  LayerMask layers = kAllLayers;  // what it rolls on; never that of its own body

  float motorTorque = 0, brakeTorque = 0;  // N m
  float steerAngle = 0;                    // degrees to the right

  float Rpm() const { return _spin * 30 / kPi; }
  const WheelHit* GetGroundHit() const { return _ground ? &_hit : nullptr; }  // of the last step

  void OnEnabled() override;
  void OnFixedUpdate() override;
  int UpdateOrder() const override { return 1; }  // after whoever sets its torques

 private:
  float Inertia() const { return mass * radius * radius / 2; }
  float ApplyTorques(float seconds);
  void Grip(float load, float brakeLeft, float seconds);

  RigidBody* _body = nullptr;
  int _wheelsOfBody = 1;
  float _spin = 0;  // rad/s
  WheelHit _hit;
  Ref<Collider> _ground;
};

}  // namespace engine
