#pragma once
// What Verity does as a pet, besides what all pets do: it rolls where it goes, hops while it waits, and says sorry to
// whom it bumps into.

#include "engine/base/event.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/beasts/verity_look.h"
#include "game/pets/body/pet_template.h"

namespace engine {
class AudioClip;
class AudioSource;
class NavAgent;
}  // namespace engine

namespace adventures {

// Beside a body that only reports contacts.
class VerityNpcCollisionObserver : public engine::Component {
 public:
  core::LayerSet collisionLayers = 1;  // the first layer alone
  engine::Ref<engine::Collider> npcCollider;
  engine::Event<> OnCollidedEvent;
  void OnStarted() override;
  void OnContactEnter(const engine::Contact& contact) override;
};

class VerityPetNpcKnockdown : public engine::Component {
 public:
  enum class VerityFace : uint8_t { Default, ClosedEyes };

  engine::Ref<VerityNpcCollisionObserver> collisionObserver;
  engine::Ref<engine::NavAgent> agent;
  float minimumHitSpeed = 2.5f;                              // m/s
  float cooldownBetweenHits = 2.5f, apologyDuration = 1.5f;  // s
  engine::Ref<npc::VerityAnimator> faceRenderer;
  engine::Ref<engine::Node> sorryView;
  engine::Ref<engine::AudioSource> sorryAudioSource;
  const engine::AudioClip* sorryClip = nullptr;

  void TriggerNpcHitReaction();  // at once, however fast it is
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void OnNpcCollided();
  void SetReaction(VerityFace face, bool showSorry);
  void SetSorryVisible(bool visible);

  engine::Ref<pets::PetChargeAttack> _chargeAttack;
  float _nextHitTime = 0, _emotionTimer = 0;  // game time, s
};

class VerityPetVisualRoller : public engine::Component {
 public:
  engine::Ref<engine::NavAgent> agent;
  engine::Ref<engine::Node> visualMesh;
  float rollRadius = 0.5f, rotationSnapSpeed = 15;  // m, a second
  engine::Vec3 rollAxis{1, 0, 0};
  float stopBounceHeight = 0.2f, stopBounceDuration = 0.2f;    // m, s
  bool bounceWhileIdle = true;                                 // else once, as it stops
  float idleBounceIntervalMin = 2, idleBounceIntervalMax = 5;  // s
  float idleBounceHeight = 0.15f, idleBounceDuration = 0.25f;

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void Roll(float speed, float delta);
  void Rest(float delta);
  float Height(float delta);  // of the mesh
  void DrawInterval();

  float _currentRollAngle = 0;                                                       // degrees
  float _stopBounceTimer = 0, _idleBounceTimer = 0, _currentIdleBounceInterval = 0;  // s
  bool _isBouncing = false, _hasBouncedThisStop = false;
  engine::Vec3 _lastMoveDir{0, 0, 1};
  float _initialLocalY = 0;
};

class VerityPetTemplate : public pets::PetTemplate {
 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;
};

}  // namespace adventures
