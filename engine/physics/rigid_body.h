#pragma once
// Makes a node move by physics, with all colliders on it and below it. To teleport it, move the node.

#include <memory>
#include <vector>

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace engine {

class Joint;

enum class ForceMode : uint8_t {
  Force,           // in N, acts during the next step only: apply it before every step for a lasting push
  Acceleration,    // the same in m/s², whatever the mass
  Impulse,         // in N s, at once
  VelocityChange,  // in m/s, at once
};

enum class Freeze : uint8_t {
  None = 0,
  PositionX = 1,
  PositionY = 2,
  PositionZ = 4,
  RotationX = 8,
  RotationY = 16,
  RotationZ = 32,
  Position = 7,
  Rotation = 56,
  All = 63,
};
constexpr Freeze operator|(Freeze a, Freeze b) { return Freeze(uint8_t(a) | uint8_t(b)); }

class RigidBody : public Component {
 public:
  explicit RigidBody(float mass = 1);
  ~RigidBody() override;

  float Mass() const { return _mass; }
  void SetMass(float kilograms);
  // The share of speed lost each second (it may be above 1).
  float Drag() const { return _drag; }
  void SetDrag(float drag);
  float AngularDrag() const { return _angularDrag; }
  void SetAngularDrag(float drag);
  bool UsesGravity() const { return _usesGravity; }
  void SetUsesGravity(bool uses);
  // Kinematic: moves only as it is told and pushes everything else.
  bool IsKinematic() const { return _isKinematic; }
  void SetKinematic(bool kinematic);
  Freeze Constraints() const { return _constraints; }
  void SetConstraints(Freeze constraints);
  // Off: passes through everything, but queries still find it.
  bool DetectsCollisions() const { return _detectsCollisions; }
  void SetDetectsCollisions(bool detects);
  // On: it pushes nothing and nothing pushes it, but both sides hear of the contact, also between two kinematic
  // bodies. For people who stand, and for bumpers. A walking capsule still goes round it.
  bool OnlyReportsContacts() const { return _onlyReportsContacts; }
  void SetOnlyReportsContacts(bool onlyReports);
  // Layers that it passes through, besides those that the table of layers keeps from it.
  LayerMask ExcludedLayers() const { return _excludedLayers; }
  void SetExcludedLayers(LayerMask layers);
  // Swept from pose to pose, so that it passes through nothing thin. For what is small and fast.
  bool IsContinuous() const { return _isContinuous; }
  void SetContinuous(bool continuous);
  // Whether the node shows the pose between the last two steps (default) or jumps from step to step.
  void SetInterpolated(bool interpolated) { _isInterpolated = interpolated; }

  Vec3 Velocity() const;  // of the centre of mass, in m/s
  void SetVelocity(Vec3 velocity);
  Vec3 AngularVelocity() const;  // in rad/s
  void SetAngularVelocity(Vec3 velocity);
  Vec3 PointVelocity(Vec3 worldPoint) const;

  // The true pose, while the node may show one in between.
  Vec3 Position() const;
  Quat Rotation() const;
  // Goes there in the next step; a kinematic body takes along what it touches.
  void MoveTo(Vec3 position, const Quat& rotation);
  void MovePosition(Vec3 position);
  void MoveRotation(const Quat& rotation);

  // In the node's space. It follows from the colliders until it is set.
  Vec3 CenterOfMass() const;
  void SetCenterOfMass(Vec3 local);
  Vec3 WorldCenterOfMass() const;
  // About the node's axes through the centre of mass, in kg m². It follows from the colliders until it is set.
  Vec3 InertiaTensor() const;
  void SetInertiaTensor(Vec3 tensor);

  void AddForce(Vec3 force, ForceMode mode = ForceMode::Force);
  void AddRelativeForce(Vec3 force, ForceMode mode = ForceMode::Force);  // in the node's axes
  void AddForceAtPosition(Vec3 force, Vec3 worldPoint, ForceMode mode = ForceMode::Force);
  void AddTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
  void AddRelativeTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
  // Away from the source, weaker with the distance, nothing beyond the radius. The source counts as lying
  // `upwards` metres lower, which lifts things.
  void AddExplosionForce(float force, Vec3 source, float radius, float upwards = 0,
                         ForceMode mode = ForceMode::Force);
  // What has been added for the next step, without gravity: in N, and in N m about the centre of mass.
  Vec3 PendingForce() const;
  Vec3 PendingTorque() const;

  bool IsSleeping() const;
  void Sleep();
  void WakeUp();

  // How thoroughly contacts and joints of this body are solved.
  int SolverIterations() const { return _solverIterations; }
  void SetSolverIterations(int iterations);

  // Its solid and trigger colliders that are switched on.
  const std::vector<Collider*>& Colliders() const { return _colliders; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;

  struct Solid;  // its part of the world

 private:
  friend class Physics;
  friend class Collider;
  friend class Joint;
  friend struct Physics::World;
  void Changed();
  std::unique_ptr<Solid> _solid;
  std::vector<Collider*> _colliders;
  float _mass, _drag = 0, _angularDrag = 0.05f;
  Freeze _constraints = Freeze::None;
  bool _usesGravity = true, _isKinematic = false, _detectsCollisions = true, _isContinuous = false;
  bool _isInterpolated = true, _onlyReportsContacts = false;
  LayerMask _excludedLayers = 0;
  int _solverIterations = 0;
};

}  // namespace engine
