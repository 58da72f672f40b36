/*
 * Decides when the player has really arrived at a meeting. Physics contacts from entering and
 * staying both run through Track, which remembers his colliders and fires OnEnterEvent once he may
 * open the menu and is slow enough. After that the ring stays shut until ResetWhenOutsideAura
 * finds neither his colliders nor his position inside. Leaving, reappearing and being carried far
 * off all lead to that same test. Init must come first, as it supplies the collider and the player
 * that the tests use.
 */
#include "game/minigames/races/meetings/racing_meeting_view.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/player/player_handler.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace minigames {

using engine::Collider;

// Whoever comes down softly leaves the lever a little up, and to its controller the helicopter still flies.
static bool HasLanded(vehicles::IVehicle& vehicle) {
  const auto* helicopter = vehicle.GetController<vehicles::HelicopterController>();
  return vehicle.IsGrounded() || (helicopter && helicopter->IsTouchingGround());
}

void RacingTriggerView::Init(const RacingMeetingView& meeting, player::PlayerHandler& playerHandler,
                             float maxSpeedKmh, std::function<bool()> canOpen) {
  _place = meeting.Place, _transport = meeting.Transport;
  _playerHandler = playerHandler;
  // A negative limit would turn away even a vehicle that stands still; 0 still lets that one in.
  _maxTriggerSpeed = std::max(maxSpeedKmh, 0.0f);
  _canOpen = std::move(canOpen);
  _auraCollider = GetNode().Require<Collider>();
  Reset();
}

void RacingTriggerView::Reset() {
  _playerColliders.clear();
  _triggered = _rushedThrough = false;
}

void RacingTriggerView::SetVisible(bool visible) {
  const bool appears = visible && !GetNode().IsActiveSelf();
  GetNode().SetActive(visible);
  // Only the change from hidden to shown runs the test, so calling this again with the same value
  // leaves a visit alone.
  if (appears) ResetWhenOutsideAura();
}

void RacingTriggerView::OnTriggerExit(Collider& other) {
  if (!IsActive() || std::ranges::count(_playerColliders, engine::Ref(other)) == 0) return;
  // Noted beforehand because the reset clears both flags. The event then waits for a reset that
  // really took place: while a second collider of the car is still inside, _rushedThrough stays
  // set and nothing fires.
  const bool hasRushed = _rushedThrough && !_triggered;
  ResetWhenOutsideAura();
  if (hasRushed && !_rushedThrough) OnRushThroughEvent();
}

// No exit is reported of who is carried off before the ring, shown again, has noticed him.
void RacingTriggerView::OnFixedUpdate() {
  constexpr float kClearlyOutside = 3;  // metres; on the very edge he would come in again at once
  const engine::Node* player = _triggered && _playerHandler ? _playerHandler->GetMovingTransform() : nullptr;
  if (player && engine::Vec3::Distance(_auraCollider->ClosestPoint(player->Position()), player->Position()) >
                    kClearlyOutside)
    ResetWhenOutsideAura();
}

void RacingTriggerView::Track(Collider& other) {
  if (!IsActive() || !_playerHandler || !BelongsToPlayer(other)) return;
  // Recorded even when the ring is shut or he is too fast, since the reset depends on knowing
  // which colliders have yet to leave.
  if (std::ranges::count(_playerColliders, engine::Ref(other)) == 0) _playerColliders.push_back(other);
  if (_triggered || !_canOpen()) return;
  if (!IsSlowEnough()) {
    // Only a ring for cars remembers this. If he brakes inside, a later stay contact sets
    // _triggered, and his leaving no longer counts as rushing through.
    _rushedThrough = _transport == RacingMeetingTransport::Cars;
    return;
  }
  // Set before the event, so a contact that arrives while the listeners run cannot fire it twice.
  _triggered = true;
  OnEnterEvent(_place, _transport);
}

bool RacingTriggerView::BelongsToPlayer(const Collider& collider) const {
  for (const engine::Node* node = &collider.GetNode(); node; node = node->Parent()) {
    if (_playerHandler->IsRelatesToMovingPlayer(node)) return true;
  }
  return false;
}

bool RacingTriggerView::IsSlowEnough() const {
  vehicles::IEnterableVehicle* seat = _playerHandler->GetCurrentVehicle();
  vehicles::IVehicle* vehicle = seat ? seat->GetVehicle() : nullptr;
  // On foot there is no speed to check.
  if (!vehicle) return true;
  if (_transport == RacingMeetingTransport::Air && !HasLanded(*vehicle)) return false;
  const auto* simulation = vehicle->GetController<vehicles::VehicleSimulationController>();
  const engine::RigidBody* body = vehicle->GetRigidBody();
  const float speed = simulation ? simulation->CaptureMotion().Speed() : body ? body->Velocity().Length() : 0;
  // From m/s to km/h: with a limit of 10, 2.7 m/s gives 9.72 and passes, 2.8 m/s gives 10.08 and
  // does not.
  return speed * 3.6f <= _maxTriggerSpeed;
}

void RacingTriggerView::ResetWhenOutsideAura() {
  if (!_playerHandler) return;
  auto poseOf = [](const Collider& collider) {
    return engine::Pose{collider.GetNode().Position(), collider.GetNode().Rotation()};
  };
  std::erase_if(_playerColliders, [&](const engine::Ref<Collider>& collider) {
    return !collider || !collider->IsActive() || !BelongsToPlayer(*collider) ||
           !engine::ThePhysics().Penetrates(*collider, poseOf(*collider), *_auraCollider,
                                            poseOf(*_auraCollider));
  });
  const engine::Node* player = _playerHandler->GetMovingTransform();
  // The closest point of a collider to a position inside it is that position itself. This catches
  // a player who is inside while the list is empty.
  const bool isInside = player && _auraCollider->ClosestPoint(player->Position()) == player->Position();
  if (_playerColliders.empty() && !isInside) Reset();
}

}  // namespace minigames
