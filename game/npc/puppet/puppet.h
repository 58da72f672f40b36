#pragma once
// The body of somebody who can be knocked over. While he stands, the limbs of his ragdoll follow his pose and only
// report what touches them. When he falls or dies they take over, and his model follows them until he has got up.
// It lies on the ragdoll's node, beside the model.

#include <optional>

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "engine/physics/physics.h"
#include "game/npc/model/ragdoll.h"

namespace npc {

class NpcAnimator;
class Puppet;

// Active and Kinematic have limbs, Disabled has none. Only a fall, which makes it Active, changes the mode unasked.
// A fall that is under way goes on in any mode.
ENGINE_ENUM(PuppetMode, Active, Kinematic, Disabled);
// Dead is limp and stays down. Frozen is the same, but leaves the physical world once it lies still.
ENGINE_ENUM(PuppetState, Alive, Dead, Frozen);
ENGINE_ENUM(PuppetBehaviour, Normal, Fallen, GetUp);

// On the node of each limb.
class Muscle : public engine::Component {
 public:
  Muscle(Puppet& puppet, const Ragdoll::Limb& limb, std::string area)
      : _puppet(puppet), _limb(limb), _area(std::move(area)) {}

  Puppet& GetPuppet() const { return _puppet; }
  engine::Node* Bone() const { return _limb.bone.Get(); }
  const std::string& Area() const { return _area; }  // Head, Body, Arm or Leg
  engine::RigidBody& Body() const { return *_limb.body; }
  engine::Collider& GetCollider() const { return *_limb.collider; }

  // A force in N that lasts one step, taken at the next one. With an `unpin` above 0 it fells him from the puppet's
  // knockOutForce on; a weaker one makes him flinch.
  void Hit(float unpin, engine::Vec3 force, engine::Vec3 point);

  void OnContactEnter(const engine::Contact& contact) override;
  void OnContactStay(const engine::Contact& contact) override { OnContactEnter(contact); }

 private:
  Puppet& _puppet;
  Ragdoll::Limb _limb;
  std::string _area;
};

class Puppet : public engine::Component {
 public:
  // So many standing puppets move their limbs in one physics step; they take turns.
  static inline int KinematicPuppetsPerFrame = 12;

  Puppet(Ragdoll& ragdoll, NpcAnimator& animator);
  ~Puppet() override;

  PuppetMode defaultMode = PuppetMode::Active;
  float knockOutForce = 1000;   // N
  float restBeforeGetUp = 1;    // s
  float getUpBlendTime = 0.6f;  // s from the way he lies into the way up
  bool canGetUp = true;
  engine::LayerMask groundLayers;
  engine::Vec3 platformVelocity;  // of what he lies on

  engine::Node& TargetRoot() const;  // the model
  Ragdoll& GetRagdoll() const { return _ragdoll; }
  const std::vector<Muscle*>& Muscles() const { return _muscles; }  // the pelvis first
  Muscle& Chest() const { return *_muscles[_ragdoll.Plan().chest]; }
  Muscle& Head() const { return *_muscles[_ragdoll.Plan().head]; }
  bool HasActiveMuscles() const { return _ragdoll.IsPresent() && IsActive(); }
  void SetSolverIterations(int iterations);  // as thoroughly as the world's, at least

  bool IsInitialized() const { return _isInitialized; }
  engine::Event<> OnInitialized;

  PuppetMode Mode() const { return _mode; }
  void SetMode(PuppetMode mode);
  void SwitchToActiveMode() { SetMode(PuppetMode::Active); }
  void SwitchToKinematicMode() { SetMode(PuppetMode::Kinematic); }
  void SwitchToDisabledMode() { SetMode(PuppetMode::Disabled); }
  // Disabled, and whatever went on is over: for one who goes back into his pool.
  void DisableImmediately();

  PuppetState State() const { return _state; }
  void SetState(PuppetState state);

  PuppetBehaviour GetBehaviour() const { return _behaviour; }
  void SetBehaviour(PuppetBehaviour behaviour);
  engine::Event<> OnLoseBalance, OnRegainBalance;
  engine::Event<> OnFlinch;  // by a hit that was too weak

  void Teleport(engine::Vec3 position, const engine::Quat& rotation);  // with the model and the limbs
  // Fells him with this velocity at the next step, whatever is done to him until then.
  void Throw(engine::Vec3 velocity);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;
  void OnFixedUpdate() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return -1; }  // before its ragdoll

 private:
  friend class Muscle;

  // All that has struck him since the last step.
  struct Knock {
    bool fells = false;
    engine::Vec3 impulse;                // N s
    std::optional<engine::Vec3> thrown;  // m/s
    Muscle* muscle = nullptr;            // the last one that was hit, and where
    engine::Vec3 point;
  };

  // A vehicle that drives on against him while he is down.
  struct Push {
    engine::Vec3 aside;    // the shorter way out
    float first, last;     // s, game time
    float speed = 0;       // m/s, the vehicle's
    bool isLetGo = false;  // his limbs pass through it until it is gone
  };

  void TakeKnock();
  engine::Vec3 WayPast(engine::Vec3 vehicle, engine::Vec3 velocity) const;
  void BePushed(engine::Vec3 vehicle, engine::Vec3 velocity);
  void RollAside();
  void EndPush();
  void GoLimp();
  void StandUp(float blendTime);
  engine::Pose PlaceToStand() const;
  void WatchFall(float delta);
  void RefreshPresence();
  void TakeTurn();
  void Blend(float delta);

  Ragdoll& _ragdoll;
  NpcAnimator& _animator;
  std::vector<Muscle*> _muscles;
  PuppetMode _mode = PuppetMode::Active;
  PuppetState _state = PuppetState::Alive;
  PuppetBehaviour _behaviour = PuppetBehaviour::Normal;
  std::optional<Knock> _knock;
  std::optional<Push> _push;
  std::vector<engine::Quat> _lyingTurns;  // the pose that the blend starts from
  engine::Vec3 _lyingTrunk;
  float _restTime = 0, _getUpLeft = 0, _blendLeft = 0, _blendTime = 0;  // s
  float _turnCredit = 0;
  bool _isInitialized = false, _hasSettled = false, _isCounted = false;
};

}  // namespace npc
