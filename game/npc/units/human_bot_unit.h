#pragma once
// Everybody who walks by himself: pedestrians, police, passengers, gangsters, monsters. Roles and features command
// his brain, his body and his voice through this one facade.

#include <memory>
#include <span>
#include <vector>

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "game/npc/brain/brain_types.h"
#include "game/npc/units/animation_optimization_context.h"
#include "game/npc/units/unit_base.h"

namespace engine {
class NavAgent;
struct Contact;
}  // namespace engine
namespace scene {
class CharacterGeometricPointsExtension;
class IDamage;
class WaterEffectsConfig;
}  // namespace scene
namespace skins {
class SkinConfiguration;
}

namespace npc {

class NpcAiFunEffectsExtension;
class NpcAiPuppetExtension;
class NpcAiReactionExtension;
class NpcAiSwimExtension;
class NpcBrain;
class Puppet;

class HumanBotUnit : public UnitBase {
 public:
  using Vec3 = engine::Vec3;
  using WaypointList = std::vector<Vec3>;

  static constexpr float TimeoutTime = 9999;             // s: ends whatever a timer waits for
  static constexpr float PuppetFallExitTime = 0.2f;      // s
  static constexpr float CollisionPuppetActiveTime = 5;  // s
  static constexpr int LaunchWaitSteps = 50;
  static constexpr float LaunchCatchUpDistance = 1.5f;  // m
  static constexpr float LaunchFlightTime = 2;          // s
  static constexpr int WeaponTypeDistanceUnreachable = 2147483647;

  engine::Event<HumanBotUnit&> OnReleaseLockStateChangedEvent, OnReleaseEvent, OnStunnedEvent;

  // --- life (human_bot_unit.cpp). The root stays where it was made; it is the model that moves. ---
  Vec3 Position() const override;  // the last one known once the model is gone
  engine::Quat Rotation() const override;
  void Init(engine::Node& gameObject) override;
  void LockRelease() override;
  void UnlockRelease() override;
  void Respawn(Vec3 position, const engine::Quat& rotation) override;
  void Release() override;
  void Hide();
  void Show();
  bool IsVisible() const;

  // --- his parts; null when he has none, or it is gone ---
  NpcBrain* Brain() const;
  npc::Puppet* Puppet() const;
  engine::NavAgent* Agent() const;
  engine::Node* Model() const;
  engine::Node* Head() const;
  scene::IDamage* Damage() const;
  skins::SkinConfiguration* SkinConfiguration() const;
  bool HasSkinConfiguration() const { return SkinConfiguration() != nullptr; }
  scene::CharacterGeometricPointsExtension* GeometricPointsExtension() const;

  // --- how he is ---
  bool IsValid() const;
  bool IsDead() const override;
  bool IsInitialized() const;
  bool IsActive() const { return _isSpawned && IsInitialized() && !IsDead(); }
  bool CanMove() const { return IsActive() && IsAgentActive(); }
  bool IsAgentActive() const;
  bool IsOnNavMesh() const;
  bool IsAgentReady() const { return IsAgentActive() && IsOnNavMesh(); }
  bool IsSwimming() const;
  bool TryGetPosition(Vec3& position) const;
  float Lifetime() const;  // s since his spawn
  int BaseHealth() const { return _baseHealth; }

  // --- health (human_bot_commands.cpp, as all down to the map) ---
  void SetStartingHealth(int health) { SetHealth(health, health); }
  void SetHealth(int maximum, int current);  // outlives the pool
  void RestoreHealth();
  void Kill();
  void Kill(engine::Node* attacker);  // a blow that counts as the player's
  void SetInvulnerable(bool on);
  void SetDamageMultiplier(float multiplier);

  // --- walking ---
  void ResumeMovement();
  void StopMovement();
  void ResetBrainTimers();
  void SetIdleState();
  void SetIdleStateWithOverride(int id);
  void SetIdleStateWithOverride(std::span<const int> ids);
  void OverrideIdleAnimation(int id);
  void OverrideIdleAnimation(std::span<const int> ids);  // one of them
  int GetRandomIdleAnimationId() const;

  WanderType GetWanderType() const;
  void SetWanderType(WanderType type);
  void SetWanderDynamic();
  void SetWanderStationary();
  void SetWanderWaypoints();
  void SetWanderRadius(float radius);
  void UpdateStartingPosition();
  void UpdateDynamicWanderPosition() { SetDynamicWanderPosition(Position()); }
  void SetDynamicWanderPosition(Vec3 position);
  void UpdateDynamicWaypoint();

  WaypointList& GetWaypoints() const;  // the brain's own
  void SetWaypointsType(WaypointType type);
  void SetWaypoints(std::shared_ptr<WaypointList> list);  // shared with the caller from now on
  void SetWaypoints(WaypointList list) { SetWaypoints(std::make_shared<WaypointList>(std::move(list))); }
  void AddWaypoint(Vec3 position) { GetWaypoints().push_back(position); }
  void ClearWaypoints() { GetWaypoints().clear(); }

  void SetDestinationPosition(Vec3 position);
  void Follow(Vec3 position);
  bool WalkTo(Vec3 position,
              float stoppingDistance);  // false, and nothing changes, unless the agent is ready
  bool IsWalkingTo(Vec3 position, float tolerance) const;
  Vec3 SingleDestination() const;
  bool HasReachedDestination() const;
  bool IsReachedDestination() const { return HasReachedDestination(); }
  float StoppingDistance() const;
  void SetStoppingDistance(float distance);
  void ResetStoppingDistance();

  MovementState CurrentMovementState() const;
  void SetDefaultMovementType(MovementState state);
  void SetMovementType(MovementState state);
  void SetRunSpeed(float speed);
  void SetWalkSpeed(float speed);

  // Whole seconds; -1: until it is stopped.
  void RotateTowards(engine::Node* target, int duration);
  void RotateTowards(Vec3 position, int duration);
  void StopRotateTowards();
  bool IsRotatingTowards() const;
  void Jump();

  // --- temper and targets. Behaviour and confidence outlive the pool. ---
  void SetBehaviour(Behaviour behaviour);
  void SetConfidence(Confidence confidence);
  void SetPlayerRelation(Relation relation);
  void StartFollowCompanion(engine::Node* target);
  void StopFollowCompanion(Behaviour behaviour);
  engine::Node* CurrentFollowTarget() const;
  bool IsReachedFollower() const;
  void RefreshFollowingStoppingDistance();
  engine::Node* CurrentTarget() const;
  float DistanceFromTarget() const;
  void ClearTarget(bool withFollower = false);
  void OverrideCombatTarget(engine::Node* target);
  void DeactivateCombatState();
  void FleeFromTarget(engine::Node* target);
  void ResetBrainState();
  int GetStartingChaseDistance() const;
  void SetChaseDistance(float distance);
  void ResetChaseDistance();
  void SetWeaponTypeSwitcher(WeaponType type);
  void SetWeaponRangedMode();
  void SetWeaponMeleeMode();
  void SetDontAttackBehind(bool on);
  void SetWaterChase(bool allowed, bool always);

  // --- what is seen and heard of him ---
  void SetLookAtState(bool on);  // off after every spawn
  void ClearLookAt();
  void PlayEmoteAnimation(int id);
  void PlayEmoteAnimation(std::span<const int> ids);  // one of them
  void PlayEmoteLoopAnimation(int id, bool forced = false);
  void StopEmoteLoopAnimation(bool forced = false);
  void DisableAllItems();
  bool TryActivateItem(int id);
  void PlayPositiveReactionSound();
  void PlayNegativeReactionSound();
  void StartReactionsOnPlayer();
  void StopReactionsOnPlayer();
  void SetSwimEffects(const scene::WaterEffectsConfig* config);
  void StartFart();
  void StopFart();
  void StartVomiting();
  void StopVomiting();
  void ShowOnMap();
  void HideOnMap();

  // --- what he costs (human_bot_optimization.cpp) ---
  NpcOptimizationState Optimization() const { return _optimization; }
  void ActivateFullOptimization(bool keepPuppet);
  void ActivateMediumOptimization();
  void DeactivateOptimization();
  // While it is set, nobody is to choose a level for him.
  bool IsOptimizationLocked() const { return _isOptimizationLocked; }
  void SetOptimizationLocked(bool locked) { _isOptimizationLocked = locked; }
  bool IsPuppetOptimizationLocked() const;
  void TryWakePuppet(const engine::Contact& collision);  // so that a car fells one who has no limbs
  void SetActivePuppet();
  void SetKinematicPuppet();
  void SetDisabledPuppet();
  void SwitchPuppetToDefaultMode();
  bool HasActivePuppetMuscles() const;

  // --- taking his body from his brain (human_bot_body.cpp) ---
  bool BeginEffectControl();  // false when he is held already, or dead: leave him alone then
  void EndEffectControl();
  bool IsControlledByEffect() const { return _controlledByEffect; }
  void SetWanderAfterEffect(WanderType type);
  // A lock keeps the levels of optimisation off his animator and puppet.
  bool IsPuppetLocked() const {
    return _puppetLockedByEffect || _puppetLockedBySwim || _puppetLockedByLaunch;
  }
  void SetPuppetEffectLock(bool locked) { SetPuppetLock(_puppetLockedByEffect, locked); }
  void SetPuppetSwimLock(bool swimming) { SetPuppetLock(_puppetLockedBySwim, swimming); }
  void LockPuppetToAnimation(bool locked);

  void KnockDown();  // he stays down until he is allowed up
  void AllowGetUp();
  void ForceGetUp();
  void EndKnockDown();
  bool IsKnockedDown() const;  // also while he gets up
  bool IsGettingUp() const;
  void MarkStunned();
  int StunCount() const { return _stunCount; }
  void Launch(Vec3 velocity);
  void Teleport(Vec3 position, const engine::Quat& rotation);

  // A post is a place off the mesh, a tower for example, where he stands and fights.
  void HoldPost(Vec3 position, const engine::Quat& rotation);
  bool IsKnockedOffPost() const;
  void ReturnFromPost(Vec3 groundPosition);
  void DropPost();   // he walks on from where he stands
  void LeavePost();  // he has died on it

 private:
  struct Post {  // what holding it has changed
    float runSpeed, walkSpeed, stoppingDistance;
  };
  struct BeforeEffect {
    WanderType wanderType = WanderType::Dynamic;
    CombatState combatState = CombatState::NotActive;
    Vec3 startingDestination;
  };

  void FindParts(engine::Node& gameObject);
  void Reset();
  void ResetPuppet();
  void LeaveFallPose();
  void SetPuppetLock(bool& lock, bool locked);
  void SetAgentDrives(bool drives);
  void EndPost();
  void ResumeAfterEffect();
  void WakeBrain(NpcOptimizationState level);
  static engine::Routine Fly(engine::Ref<HumanBotUnit> self, Vec3 velocity);

  int _baseHealth = 0, _stunCount = 0;
  engine::Ref<engine::Node> _model, _head;
  engine::Ref<NpcBrain> _brain;
  engine::Ref<npc::Puppet> _puppet;
  engine::Ref<NpcAiPuppetExtension> _puppetExtension;
  engine::Ref<NpcAiSwimExtension> _swimExtension;
  engine::Ref<NpcAiReactionExtension> _reactions;
  engine::Ref<NpcAiFunEffectsExtension> _funEffectsExtension;
  engine::Ref<scene::CharacterGeometricPointsExtension> _geometricPointsExtension;
  engine::Ref<skins::SkinConfiguration> _skinConfiguration;
  engine::Ref<scene::IDamage> _damage;

  mutable Vec3 _lastKnownPosition;
  float _spawnTime = 0, _puppetOptimizationLockUntil = 0;  // game time
  bool _isOptimizationLocked = false, _lookAtTarget = false;
  bool _controlledByEffect = false;
  bool _puppetLockedByEffect = false, _puppetLockedBySwim = false, _puppetLockedByLaunch = false;
  BeforeEffect _beforeEffect;
  std::optional<Post> _post;
  NpcOptimizationState _optimization = NpcOptimizationState::None;
  AnimationOptimizationContext _animationOptimization;
};

}  // namespace npc
