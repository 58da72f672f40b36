#pragma once
// Eleven bodies and their joints for a skeleton: the player's when he is thrown out of a car, and everybody else's.
//
//   Ragdoll& ragdoll = Node::Create("Ragdoll", &root).AddComponent<Ragdoll>(*person.skeleton, layer);
//   ragdoll.SetPresent(true);          // the limbs follow the pose: they can be shot, and push nothing
//   ragdoll.SetLimp(true);             // now the pose follows the limbs
//   ragdoll.SetVelocity(thrown);
//
// Its node lies beside the figure's, not below it, and stays where it is. A limp one falls asleep when it rests.

#include <array>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/model/skeleton.h"

namespace npc {

class Ragdoll : public engine::Component {
 public:
  // Body and collider lie on one node, whose origin is the bone's.
  struct Limb {
    Bone bone = Bone::Hips;
    engine::RigidBody* body = nullptr;
    engine::Collider* collider = nullptr;
    engine::Joint* joint = nullptr;  // to the limb that it hangs on; the pelvis has none
  };
  static constexpr size_t kLimbs = 11;

  // The figure must have its size already. The limbs are made by Build, or else when this comes to life.
  Ragdoll(Skeleton& skeleton, int layer) : _skeleton(skeleton), _layer(layer) {}
  void Build();

  // The pelvis first, and each limb after the one that it hangs on.
  const std::array<Limb, kLimbs>& Limbs() const { return _limbs; }
  engine::RigidBody& Pelvis() const { return *_limbs[0].body; }
  engine::RigidBody& Head() const { return *_limbs[2].body; }
  Skeleton& GetSkeleton() const { return *_skeleton; }

  // Whether the limbs are in the world at all; they are not at first.
  bool IsPresent() const { return _isPresent; }
  void SetPresent(bool present);
  // Limp limbs start from the pose of that moment.
  bool IsLimp() const { return _isLimp; }
  void SetLimp(bool limp);
  bool followsPose = true;  // off: limbs that are not limp stay where they are

  void SnapToBones();  // at once and without speed, as after a teleport
  void PoseBones();    // done by itself after each frame's animation while it is limp
  void SetVelocity(engine::Vec3 velocity);
  void AddVelocity(engine::Vec3 change);
  void Topple(engine::Vec3 change);  // all of it for the head, none for the feet
  void Flail();                      // or he would fly like a doll
  void SetUsesGravity(bool uses);

  float Mass() const;  // kg
  engine::Vec3 CenterOfMass() const;
  bool IsFrontUp() const;
  bool IsAsleep() const { return Pelvis().IsSleeping(); }

  void OnCreated() override { Build(); }
  void OnFixedUpdate() override;
  void OnLateUpdate() override;

 private:
  void FollowBones();
  void SleepAtRest();

  engine::Ref<Skeleton> _skeleton;
  int _layer;
  std::array<Limb, kLimbs> _limbs;
  bool _isPresent = false, _isLimp = false;
  std::array<engine::Vec3, kLimbs> _restPlaces;  // where the limbs lay when they last moved
  float _restTime = 0;
};

}  // namespace npc
