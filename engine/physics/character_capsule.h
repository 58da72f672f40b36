#pragma once
// An upright capsule that walks: Move slides along walls, climbs kerbs and stairs, follows slopes down and stops at
// whatever its layer collides with. The node's origin is the capsule's centre. It pushes nothing by itself: subscribe
// to OnHit for that. Bodies that run into it touch it like a wall (OnContactEnter on its node).

#include "engine/physics/collider.h"

namespace engine {

struct CapsuleHit : Hit {
  Vec3 direction;  // where the capsule was going
};

class CharacterCapsule : public Collider {
 public:
  explicit CharacterCapsule(float height = 1.8f, float radius = 0.35f) : _height(height), _radius(radius) {}

  enum Touch : unsigned { kNothing = 0, kSides = 1, kAbove = 2, kBelow = 4 };

  // Goes as far as it can, sliding; call it as often a frame as needed. Returns what it touched (Touch).
  // What carries it there is not in its way.
  unsigned Move(Vec3 displacement, const Node* carrier = nullptr);
  // By the last Move that went down or sideways.
  unsigned Touches() const { return _touches; }
  bool IsGrounded() const { return _touches & kBelow; }

  // With both round ends. It grows and shrinks around the centre.
  float Height() const { return _height; }
  // False, and nothing changes, where a taller capsule finds no room (neither with its feet in place nor around its
  // centre).
  bool SetHeight(float height);
  float Radius() const { return _radius; }

  float skinWidth = 0.05f;   // the gap that it keeps to everything, in m
  float slopeLimit = 45;     // steeper ground is a wall, and the capsule slides down it; in degrees
  float stepHeight = 0.35f;  // what it climbs without a jump, in m
  // What it runs into or stands on, each thing once a move.
  Event<const CapsuleHit&> OnHit;

 protected:
  void BuildShape(Solid& solid, Vec3 scale) override;

 private:
  struct Mover;
  float _height, _radius;
  unsigned _touches = 0;
};

}  // namespace engine
