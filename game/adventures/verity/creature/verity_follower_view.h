#pragma once
// The body of Verity as it follows the player: it walks by an agent, and is a loose ball after a blow. Its controller
// decides everything.
//
//              agent             rigid body        interaction collider
//   put away   off               kinematic         off, and so is the object
//   walking    on, on the mesh   kinematic         on
//   reacting   off               dynamic           on, but it does not answer

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/adventures/verity/creature/verity_radar_target.h"
#include "game/npc/beasts/verity_look.h"
#include "game/player/i_interactable.h"
#include "game/scene/markers/virtual_velocity.h"

namespace engine {
class AudioClip;
class AudioSource;
class NavAgent;
class RigidBody;
}  // namespace engine
namespace scene {
class UnitDamageReceiver;
}

namespace adventures {

class VerityBotConfig;

enum class VerityFace : uint8_t { Default, ClosedEyes, Happy, Angry };

class VerityFollowerView : public engine::Component,
                           public player::IInteractable,
                           public scene::IVirtualVelocity {
 public:
  using Vec3 = engine::Vec3;
  static constexpr float MinimumGroundNormalY = 0.65f;        // of a contact that holds it
  static constexpr float MaximumLandingVerticalSpeed = 0.5f;  // m/s
  static constexpr float LandingStableDuration = 0.15f;       // s

  // Set before it wakes; each may be missing.
  engine::Ref<VerityRadarTarget> radarTarget;
  engine::Ref<npc::VerityBall> visualRoot;
  engine::Ref<engine::Node> sorryView;
  engine::Ref<engine::AudioSource> sorryAudioSource;

  float WeaponImpactMultiplier = 1;
  engine::Event<> OnInteracted;
  engine::Event<const engine::Contact&> OnCollisionEntered;
  engine::Event<engine::Node*>& OnHit() const;  // by whom

  void Init(const VerityBotConfig& config, float weaponImpactMultiplier);
  bool Activate();  // false, and it is hidden, away from the mesh
  void Deactivate();

  bool IsReady() const;
  bool IsMoving() const;
  bool HasLanded() const;
  Vec3 GroundPosition() const;
  Vec3 Velocity() const override;
  int AgentTypeId() const;
  bool IsSorryVisible() const;

  void MoveTo(Vec3 position);
  void StopFacing(Vec3 targetPosition);
  bool Warp(Vec3 position, Vec3 targetPosition);
  bool Warp(Vec3 position, const engine::Quat& rotation);
  bool TryResumeNavigation(Vec3 position, const engine::Quat& rotation, bool requireLanding);

  void UpdateRolling(float rollRadius);
  void SetFace(VerityFace face);
  void SetSorryVisible(bool visible);
  void SetReaction(VerityFace face, bool showSorry);
  void FaceSorryTo(const engine::Node* target);
  void SetRadarState(VerityRadarState state);

  void BeginImpact();
  void ReceiveDamage(int amount, engine::Node* attacker);
  void ApplyVehicleImpact(Vec3 direction, float horizontalSpeed, float upwardSpeed);
  void PassThrough(const engine::Node& vehicle, float seconds);  // else it would be shoved on, or run over
  void Interact() override;

  void OnCreated() override;
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& contact) override;
  void OnContactStay(const engine::Contact& contact) override { NoteGround(contact); }
  void OnContactExit(const engine::Contact& contact) override;

 private:
  void RotateRootTo(Vec3 targetPosition);
  void Stand();  // where it is, with its face in front
  void ResetVisualPose();
  void MakeKinematic();
  void MakeLoose();
  void ForgetGround();
  void NoteGround(const engine::Contact& contact);
  void LeaveGround(const engine::Collider* collider);
  bool HasGroundSupport() const;

  engine::Ref<engine::Collider> _interactionCollider;
  engine::Ref<engine::RigidBody> _body;
  engine::Ref<engine::NavAgent> _agent;
  engine::Ref<scene::UnitDamageReceiver> _damageReceiver;
  const VerityBotConfig* _config = nullptr;
  std::vector<engine::Ref<engine::Collider>> _groundColliders;
  engine::Quat _initialVisualRotation;
  Vec3 _lastRollingPosition;
  bool _isReacting = false;
  float _groundedDuration = 0;  // s
};

}  // namespace adventures
