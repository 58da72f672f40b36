#pragma once
// Ties the body on this node to another body, or to the world when there is none. Anchors and axes are in the
// space of each body's node. A change takes effect at once; both ends wake up.

#include <memory>

#include "engine/base/event.h"
#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace engine {

class Joint : public Component {
 public:
  ~Joint() override;

  void SetConnectedBody(RigidBody* body);
  Vec3 Anchor() const { return _anchor; }
  void SetAnchor(Vec3 anchor);
  // The matching point on the other side, as its node sees it; in the world when there is no body. By default the place where the
  // anchor is when the joint is made.
  Vec3 ConnectedAnchor() const { return _connectedAnchor; }
  void SetConnectedAnchor(Vec3 anchor);
  // How the own body is turned, seen from the other one, in the pose from which angles and limits count. By default
  // as it is when the joint is made. Set it after the connected body.
  void SetRestTurn(const Quat& turn);
  // The joint tears and removes itself beyond this force, in N.
  void SetBreakForce(float force);
  Event<> OnBroken;

  void OnEnabled() override;
  void OnDisabled() override;

  struct Solid;

 protected:
  Joint();
  virtual void Build(Solid& solid) = 0;
  virtual void Pull(float /*seconds*/) {}  // before a step, for those that act as a spring
  void Rebuild();
  Solid& GetSolid() const { return *_solid; }

 private:
  friend class RigidBody;
  friend struct Physics::World;
  void Clear();
  void CheckBroken();
  std::unique_ptr<Solid> _solid;
  Ref<RigidBody> _connected;
  Vec3 _anchor, _connectedAnchor;
  Quat _turn;  // of the own body as seen from the other one, when the joint was made
  float _breakForce = 1e30f;
  bool _hasConnectedAnchor = false, _isAutomatic = true, _hasTurn = false;
};

// Pulls the anchors together when they are farther apart than the slack, pushes when they are closer than the least
// distance.
class SpringJoint : public Joint {
 public:
  float spring = 10;      // N/m
  float damper = 0.2f;    // N s/m
  float minDistance = 0;  // m
  float maxDistance = 0;  // m: the slack
  float massScale = 1;    // the own body answers as if it were this many times heavier

 protected:
  void Build(Solid& solid) override;
  void Pull(float seconds) override;
};

// Turns about one axis, like a door.
class HingeJoint : public Joint {
 public:
  explicit HingeJoint(Vec3 axis = {0, 1, 0}) : _axis(axis) {}
  // In degrees from the pose at the start.
  void SetLimits(float least, float most);
  // Pulls towards an angle like a spring.
  void SetSpring(float spring, float damper, float targetAngle = 0);
  float Angle() const;

 protected:
  void Build(Solid& solid) override;
  void Pull(float seconds) override;

 private:
  Vec3 _axis;
  float _least = 1, _most = -1, _spring = 0, _damper = 0, _target = 0;
};

// A ball joint that swings within a cone and twists a little, like a hip or an elbow.
class ConeTwistJoint : public Joint {
 public:
  // The bone's axis, and how far it may swing to both sides and twist, in degrees.
  explicit ConeTwistJoint(Vec3 axis = {0, 1, 0}, float swing = 40, float swing2 = 40, float twist = 20)
      : _axis(axis), _swing(swing), _swing2(swing2), _twist(twist) {}

 protected:
  void Build(Solid& solid) override;

 private:
  Vec3 _axis;
  float _swing, _swing2, _twist;
};

// Holds the two together as they are.
class FixedJoint : public Joint {
 protected:
  void Build(Solid& solid) override;
};

}  // namespace engine
