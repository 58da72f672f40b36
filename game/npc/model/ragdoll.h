#pragma once
// Bodies and their joints for whatever has limbs: the player when he is thrown out of a car, everybody else, beasts.
//
//   Ragdoll& ragdoll = Node::Create("Ragdoll", &root).AddComponent<Ragdoll>(*person.skeleton, layer);
//   ragdoll.SetPresent(true);          // the limbs follow the pose: they can be shot, and push nothing
//   ragdoll.SetLimp(true);             // now the pose follows the limbs
//   ragdoll.SetVelocity(thrown);
//
// Its node lies beside the figure's, not below it, and stays where it is. A limp one falls asleep when it rests. The
// limbs have the figure's size, also after it has grown.

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/model/body_plan.h"
#include "game/npc/model/skeleton.h"

namespace npc {

class Ragdoll : public engine::Component {
 public:
  // Body and collider lie on one node, whose origin is the bone's and whose y runs along the limb.
  struct Limb {
    engine::Ref<engine::Node> bone;
    engine::Quat turn;  // of its node, seen from the bone
    engine::RigidBody* body = nullptr;
    engine::Collider* collider = nullptr;
    engine::Joint* joint = nullptr;  // to the limb that it hangs on; the pelvis has none
  };

  // A person's eleven limbs. They are made by Build, or else when this comes to life.
  Ragdoll(Skeleton& skeleton, int layer) : _skeleton(skeleton), _layer(layer) {}
  Ragdoll(BodyPlan plan, int layer) : _plan(std::move(plan)), _layer(layer) {}
  void Build();

  // The trunk first, and each limb after the one that it hangs on.
  const std::vector<Limb>& Limbs() const { return _limbs; }
  const BodyPlan& Plan() const { return _plan; }
  engine::RigidBody& Pelvis() const { return *_limbs[0].body; }
  engine::RigidBody& Head() const { return *_limbs[_plan.head].body; }
  Skeleton& GetSkeleton() const { return *_skeleton; }  // a person's
  float LyingHeight() const { return _plan.lyingHeight * _size; }
  engine::Vec3 Facing() const;  // of one who lies, along the ground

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
  void FitSize();
  void FollowBones();
  void SleepAtRest();

  engine::Ref<Skeleton> _skeleton;
  BodyPlan _plan;
  int _layer;
  float _size = 1;
  std::vector<Limb> _limbs;
  std::vector<engine::Ref<engine::Node>> _between;  // bones without a limb, but with limbs on both sides
  bool _isPresent = false, _isLimp = false;
  std::vector<engine::Vec3> _restPlaces;  // where the limbs lay when they last moved
  float _restTime = 0;
};

}  // namespace npc
