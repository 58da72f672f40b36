/*
 * Builds the pet's rolling body and makes it apologise to people it runs into. AddBody wires the
 * parts together: a bumper reports contacts through an event, the knockdown component decides
 * whether the contact deserves a reaction, and a timer later restores the face. Apart from that,
 * the roller turns the agent's velocity into spin, heading and small hops of the ball each frame.
 * The knockdown's OnCreated uses its observer and the roller's uses its mesh without a check, so
 * both fields must be set before those run.
 */
#include "game/adventures/verity/creature/verity_pet.h"

#include <cmath>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/creature/rolling_sound.h"
#include "game/adventures/verity/creature/sorry_bubble.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/brain/npc_brain.h"
#include "game/ui/world/camera_faced_sticker.h"

ENGINE_ASSET(adventures::VerityPetTemplate);

namespace adventures {

using core::TagsLayers;
using engine::Clamp01;
using engine::Node;
using engine::Quat;
using engine::Vec3;

// --- whom it bumps into ---

void VerityNpcCollisionObserver::OnStarted() {
  // AddBody leaves this collider disabled, so contacts begin only once the observer has started.
  if (npcCollider) npcCollider->SetEnabled(true);
}

void VerityNpcCollisionObserver::OnContactEnter(const engine::Contact& contact) {
  if (collisionLayers.Contains(contact.other.layer)) OnCollidedEvent();
}

void VerityPetNpcKnockdown::OnCreated() {
  _chargeAttack = GetNode().GetInParents<pets::PetChargeAttack>();
  SetReaction(VerityFace::Default, false);
  collisionObserver->OnCollidedEvent.Add(this, &VerityPetNpcKnockdown::OnNpcCollided);
}

void VerityPetNpcKnockdown::OnNpcCollided() {
  // A missing or disabled agent counts as standing still, so with a positive minimumHitSpeed
  // people who walk into a resting pet get no apology. Neither do those hit during a charge.
  const float speed = agent && agent->IsEnabled() ? agent->Velocity().Length() : 0;
  if (speed < minimumHitSpeed || engine::TheClock().Time() < _nextHitTime ||
      (_chargeAttack && _chargeAttack->IsCharging()))
    return;
  TriggerNpcHitReaction();
}

void VerityPetNpcKnockdown::TriggerNpcHitReaction() {
  // The cooldown is a point in game time, while the apology is counted down in OnUpdate. A hit
  // allowed before the apology ends starts it anew.
  _nextHitTime = engine::TheClock().Time() + cooldownBetweenHits;
  _emotionTimer = apologyDuration;
  SetReaction(VerityFace::ClosedEyes, true);
}

void VerityPetNpcKnockdown::OnUpdate() {
  if (_emotionTimer <= 0) return;
  // The early return and the clamp to zero make the face go back once, in the frame the timer runs
  // out.
  _emotionTimer = std::max(0.0f, _emotionTimer - engine::TheClock().DeltaTime());
  if (_emotionTimer <= 0) SetReaction(VerityFace::Default, false);
}

// Only ClosedEyes sets a mood here; every other face, Happy and Angry included, just clears it.
void VerityPetNpcKnockdown::SetReaction(VerityFace face, bool showSorry) {
  if (faceRenderer && face == VerityFace::ClosedEyes) {
    faceRenderer->mood = npc::Mood::Shut;
  } else if (faceRenderer) {
    faceRenderer->mood.reset();
  }
  SetSorryVisible(showSorry);
}

void VerityPetNpcKnockdown::SetSorryVisible(bool visible) {
  if (sorryView) sorryView->SetActive(visible);
  if (!sorryAudioSource) return;
  sorryAudioSource->Stop();
  if (visible && sorryClip) sorryAudioSource->PlayOneShot(sorryClip);
}

// --- how it rolls ---

void VerityPetVisualRoller::OnCreated() {
  _initialLocalY = visualMesh->LocalPosition().y;
  DrawInterval();
}

void VerityPetVisualRoller::DrawInterval() {
  _currentIdleBounceInterval = engine::TheRandom().Range(idleBounceIntervalMin, idleBounceIntervalMax);
}

void VerityPetVisualRoller::OnUpdate() {
  constexpr float kMoves = 0.1f;  // m/s
  if (!agent || !visualMesh || !agent->IsActive() || !agent->IsOnMesh()) return;
  const float delta = engine::TheClock().DeltaTime();
  const Vec3 velocity = agent->Velocity().Flat(), forward = agent->GetNode().Forward();
  const float speed = velocity.Length();
  const bool isMoving = speed > kMoves;
  // Eases the heading instead of snapping it: with a delta of 0.02 and a rotationSnapSpeed of 10
  // it covers a fifth of the way each frame. At rest it drifts back to the agent's forward.
  _lastMoveDir =
      Vec3::Lerp(_lastMoveDir, isMoving ? velocity / speed : forward, Clamp01(delta * rotationSnapSpeed));
  // Blending between opposite directions can pass through zero, which has no heading to look
  // along.
  if (_lastMoveDir.SqrLength() < 0.01f) _lastMoveDir = forward;
  if (isMoving) {
    // After a sharp turn the eased heading still points the old way, so the ball rolls backwards
    // until the heading has come round.
    Roll(Vec3::Dot(velocity, _lastMoveDir) >= 0 ? speed : -speed, delta);
  } else {
    Rest(delta);
  }
  // Comes before the rotation is written, because the end of a hop sets the roll angle to zero.
  const float height = Height(delta);
  visualMesh->SetRotation(Quat::LookRotation(_lastMoveDir.Normalized()) *
                          Quat::AngleAxis(_currentRollAngle, rollAxis));
  const Vec3 place = visualMesh->LocalPosition();
  visualMesh->SetLocalPosition({place.x, height, place.z});
}

// Moving breaks off a hop and clears its flags, so the next stop can have its own; Height then
// eases the ball down from wherever it was.
void VerityPetVisualRoller::Roll(float speed, float delta) {
  _isBouncing = _hasBouncedThisStop = false;
  _idleBounceTimer = 0;
  DrawInterval();
  // At 1 m/s, 0.02 s and a radius of 0.5 m this adds 0.04 rad, about 2.3 degrees. Repeat keeps the
  // angle within a turn when rolling backwards too: -10 becomes 350.
  _currentRollAngle = engine::Repeat(_currentRollAngle + speed * delta / rollRadius * engine::kRadToDeg, 360);
}

void VerityPetVisualRoller::Rest(float delta) {
  constexpr float kUpright = 15;  // a second
  _currentRollAngle = engine::LerpAngle(_currentRollAngle, 0, Clamp01(delta * kUpright));
  _idleBounceTimer += delta;
  // With bounceWhileIdle a hop starts each time the drawn interval has passed, counted from the
  // start of the last hop. Without it there is one hop per stop, in the first resting frame.
  if (_isBouncing || (bounceWhileIdle ? _idleBounceTimer < _currentIdleBounceInterval : _hasBouncedThisStop))
    return;
  _isBouncing = _hasBouncedThisStop = true;
  _stopBounceTimer = _idleBounceTimer = 0;
  if (bounceWhileIdle) DrawInterval();
}

float VerityPetVisualRoller::Height(float delta) {
  constexpr float kSettles = 10;  // a second
  if (!_isBouncing)
    return engine::Lerp(visualMesh->LocalPosition().y, _initialLocalY, Clamp01(delta * kSettles));
  _stopBounceTimer += delta;
  // Half a sine wave over the duration: at t = 0.5 the ball is at full height, and near 1 it is
  // back at the start.
  const float t = _stopBounceTimer / (bounceWhileIdle ? idleBounceDuration : stopBounceDuration);
  if (t < 1)
    return _initialLocalY +
           std::sin(engine::kPi * t) * (bounceWhileIdle ? idleBounceHeight : stopBounceHeight);
  _isBouncing = false;
  _currentRollAngle = 0;
  return _initialLocalY;
}

// --- its body ---

void VerityPetTemplate::AddBody(Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const {
  PetTemplate::AddBody(root, brain, made);
  Node& model = brain.GetNode();
  // The cast is unchecked, so this template only works with a body whose animator is a
  // VerityAnimator.
  auto& animator = static_cast<npc::VerityAnimator&>(*made.animator);
  // The roller below writes the same ball's rotation, so the animator must not roll it as well.
  animator.rolls = false;
  auto& roller = model.AddComponent<VerityPetVisualRoller>();
  roller.agent = brain.Agent();
  roller.visualMesh = animator.Ball();
  roller.rollRadius = made.size.y / 2;
  RollingSound::AddTo(model);

  // It hears of people, and touches nobody.
  const core::LayerMask people = TagsLayers::GetAICharacterLayer();
  Node& bumper = Node::Create("NpcBumper", &model);
  bumper.layer = TagsLayers::LayerIndex(TagsLayers::LayerAICharacter);
  auto& body = bumper.AddComponent<engine::RigidBody>(1.0f);
  body.SetKinematic(true);
  body.SetOnlyReportsContacts(true);
  body.SetExcludedLayers(~engine::LayerMask(people));
  // The centre is raised by one radius so that the sphere stands on the model's origin: a height
  // of 0.6 gives a radius of 0.3 with its centre at 0.3.
  auto& touch = bumper.AddComponent<engine::SphereCollider>(made.size.y / 2, Vec3(0, made.size.y / 2, 0));
  touch.SetEnabled(false);
  auto& observer = bumper.AddComponent<VerityNpcCollisionObserver>();
  observer.collisionLayers = people;
  observer.npcCollider = touch;

  auto& manners = bumper.AddComponent<VerityPetNpcKnockdown>();
  manners.collisionObserver = observer;
  manners.agent = brain.Agent();
  manners.faceRenderer = animator;
  const SorryBubble sorry = SorryBubble::Make(model, made.size.y);
  sorry.view->AddComponent<ui::CameraFacedSticker>().keepPosition = true;
  manners.sorryView = sorry.view;
  manners.sorryAudioSource = sorry.voice;
  manners.sorryClip = engine::TheContent().Find<engine::AudioClip>("beasts/verity sorry");
}

}  // namespace adventures
