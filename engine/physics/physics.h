#pragma once
// The world of bodies: steps, queries, who collides with whom. What stands in it are components on nodes
// (collider.h, rigid_body.h, joint.h, character_capsule.h) and static geometry without nodes (static_set.h).
// Components hear of touches by the OnContact... and OnTrigger... callbacks of component.h.

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {

class CharacterCapsule;
class Collider;
class Node;
class RigidBody;

// The layers that a query sees, one bit each.
using LayerMask = uint32_t;
constexpr LayerMask kAllLayers = ~LayerMask(0);
template <class... Layers>
constexpr LayerMask MaskOf(Layers... layers) {
  return (LayerMask(0) | ... | (LayerMask(1) << int(layers)));
}

enum class Triggers : uint8_t { Ignore, Include };

// What was found. The pointers hold until the end of the frame; keep them by Ref.
struct Found {
  Collider* collider = nullptr;  // always one: for a piece of a static set its stand-in (static_set.h)
  RigidBody* body = nullptr;     // the body that the collider belongs to
  Node* node = nullptr;          // of the body, else of the collider, or the one that its static set names
  int layer = 0;                 // of the collider's own node
  uint32_t tag = 0;              // a static piece's own
};

struct Hit : Found {
  Vec3 point, normal;
  float distance = 0;  // along the ray, or how far the shape's centre travelled
};

class Physics {
 public:
  Physics();
  ~Physics();
  Physics(const Physics&) = delete;
  Physics& operator=(const Physics&) = delete;

  // --- queries: at once, also for nodes moved a moment ago. What the shape overlaps at its start is no hit. ---
  // Directions need not have length 1.
  bool Raycast(Vec3 origin, Vec3 direction, float distance, LayerMask mask = kAllLayers, Hit* hit = nullptr,
               Triggers triggers = Triggers::Ignore);
  bool Linecast(Vec3 from, Vec3 to, LayerMask mask = kAllLayers, Hit* hit = nullptr,
                Triggers triggers = Triggers::Ignore);
  // All hits, the nearest first, one for each collider; as many as fit. Returns their number.
  int RaycastAll(Vec3 origin, Vec3 direction, float distance, LayerMask mask, std::span<Hit> hits,
                 Triggers triggers = Triggers::Ignore);
  bool SphereCast(Vec3 center, float radius, Vec3 direction, float distance, LayerMask mask = kAllLayers,
                  Hit* hit = nullptr, Triggers triggers = Triggers::Ignore);
  int SphereCastAll(Vec3 center, float radius, Vec3 direction, float distance, LayerMask mask,
                    std::span<Hit> hits, Triggers triggers = Triggers::Ignore);
  // `from` and `to` are the centres of the capsule's two spheres.
  bool CapsuleCast(Vec3 from, Vec3 to, float radius, Vec3 direction, float distance,
                   LayerMask mask = kAllLayers, Hit* hit = nullptr, Triggers triggers = Triggers::Ignore);
  int BoxCastAll(Vec3 center, Vec3 halfSize, const Quat& rotation, Vec3 direction, float distance,
                 LayerMask mask, std::span<Hit> hits, Triggers triggers = Triggers::Ignore);
  // All that a shape touches.
  std::vector<Found> OverlapSphere(Vec3 center, float radius, LayerMask mask,
                                   Triggers triggers = Triggers::Ignore);
  std::vector<Found> OverlapBox(Vec3 center, Vec3 halfSize, const Quat& rotation, LayerMask mask,
                                Triggers triggers = Triggers::Ignore);
  std::vector<Found> OverlapCapsule(Vec3 from, Vec3 to, float radius, LayerMask mask,
                                    Triggers triggers = Triggers::Ignore);
  // The same for who needs only a few, whichever they are: as many as fit into `found`. Returns their number, so a
  // full buffer says that there may be more.
  int OverlapSphere(Vec3 center, float radius, LayerMask mask, std::span<Found> found,
                    Triggers triggers = Triggers::Ignore);
  int OverlapBox(Vec3 center, Vec3 halfSize, const Quat& rotation, LayerMask mask, std::span<Found> found,
                 Triggers triggers = Triggers::Ignore);
  int OverlapCapsule(Vec3 from, Vec3 to, float radius, LayerMask mask, std::span<Found> found,
                     Triggers triggers = Triggers::Ignore);
  // Whether the two would overlap at these poses; `push` is the shortest way that takes `a` out of `b`.
  bool Penetrates(const Collider& a, const Pose& aPose, const Collider& b, const Pose& bPose,
                  Vec3* push = nullptr);

  // --- who collides ---
  void SetLayersCollide(int a, int b, bool collide);
  bool DoLayersCollide(int a, int b) const { return _matrix[a] >> b & 1; }
  // The layers that this one collides with.
  LayerMask CollidingLayers(int layer) const { return _matrix[layer]; }
  // Forgotten when one of the two is destroyed.
  void IgnoreCollision(Collider& a, Collider& b, bool ignore = true);
  bool IsCollisionIgnored(const Collider& a, const Collider& b) const;

  Vec3 Gravity() const { return _gravity; }
  void SetGravity(Vec3 gravity);

  // Bodies and capsules that fall below this height come back to free ground above the place where they fell.
  float worldBottom = -100;
  Event<Node&> OnRescued;

  // --- for the frame loop ---
  void BeginSteps();         // nodes show the true poses again
  void Step(float seconds);  // moves the bodies, then tells the components about contacts and triggers
  void Interpolate(float fraction);  // nodes show the poses between the last two steps

  struct World;
  World& GetWorld() { return *_world; }

 private:
  friend struct World;
  LayerMask _matrix[32];
  Vec3 _gravity{0, -9.81f, 0};
  std::unique_ptr<World> _world;
};

}  // namespace engine
