/*
 * Passes the wishes of a job's handler on to the customer's unit, and what befalls the unit back
 * to the handler. Death and stunning both end in OnDead, which hides the map marker and raises the
 * event of the concrete class. Entering a vehicle hides the marker too and hands the seat to the
 * listeners; the state is left for them to set. Most calls use the unit without a test, so they
 * belong to the time before it is released.
 */
#include "game/npc/roles/scripted/job_customers.h"

#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {

using engine::Vec3;

JobCustomer::JobCustomer(npc::HumanBotUnit& unit) : _unit(unit) {}

HumanBotUnit* JobCustomer::HumanBotUnit() const { return _unit.Get(); }
HumanActorUnit* JobCustomer::HumanActorUnit() const { return _actor.Get(); }
// The npc:: is needed here because in the parameter list the plain name already means the
// accessor.
void JobCustomer::SetHumanActorUnit(npc::HumanActorUnit* actor) { _actor = actor; }

// Not done by the constructor, so the owner calls it once the role is held by shared_ptr; OnDead
// relies on that to keep the object alive. The unit must have its brain by then.
void JobCustomer::AddListeners() {
  _unit->Brain()->OnDeath.Add(this, &JobCustomer::OnDead);
  _unit->OnStunnedEvent.Add(this, &JobCustomer::OnStunned);
}

// Can be called after the unit or just its brain has gone; whatever is left is still unsubscribed.
void JobCustomer::RemoveListeners() {
  if (!_unit) return;
  _unit->OnStunnedEvent.Remove(this, &JobCustomer::OnStunned);
  if (NpcBrain* brain = _unit->Brain()) brain->OnDeath.Remove(this, &JobCustomer::OnDead);
}

void JobCustomer::OnDead() {
  auto keep = weak_from_this().lock();  // a listener may take him off its list
  HideOnMap();
  RaiseDead();
}

// A stunned customer is lost to the job though his unit lives on and wanders off. The flag is set
// first, so listeners of the dead event already get true from IsDead. The subscriptions stay, so a
// later death raises the event again unless RemoveListeners was called in between.
void JobCustomer::OnStunned(npc::HumanBotUnit&) {
  _isLost = true;
  SetSimpleIdle();
  _unit->SetMovementType(MovementState::Walk);
  _unit->SetDefaultMovementType(MovementState::Walk);
  _unit->SetWanderAfterEffect(WanderType::Dynamic);
  OnDead();
}

int JobCustomer::GetUnitID() const { return _unit ? _unit->ID() : kNoUnit; }
IUnit* JobCustomer::GetUnit() const { return _unit.Get(); }
float JobCustomer::GetLifeTime() const { return _unit->Lifetime(); }
Vec3 JobCustomer::GetPosition() const {
  // While he rides, the hidden NPC no longer tells where he is, so the actor in the seat does.
  // During boarding, or without an actor, the unit still answers.
  return IsBoarded() && _actor ? _actor->Position() : _unit->Position();
}
bool JobCustomer::CanMove() const { return _unit->CanMove(); }
bool JobCustomer::IsActive() const { return _unit->IsActive(); }
// Nothing resets the lost flag, so a stunned customer stays dead for the job even after his unit
// recovers.
bool JobCustomer::IsDead() const { return _isLost || _unit->IsDead(); }
void JobCustomer::ShowOnMap() { _unit->ShowOnMap(); }
void JobCustomer::HideOnMap() { _unit->HideOnMap(); }
void JobCustomer::HideNpc() { _unit->Hide(); }
void JobCustomer::ShowNpc() { _unit->Show(); }
void JobCustomer::HideActor() { _actor->Hide(); }
void JobCustomer::SetSimpleIdle() { _unit->OverrideIdleAnimation(SimpleIdleAnimation); }
// Changes the unit's own starting position only. The spot to which a taxi passenger returns stays
// as it was when the role was made.
void JobCustomer::UpdateStartingPosition() { _unit->UpdateStartingPosition(); }

void JobCustomer::PlaySuccessEmotion() {
  _unit->PlayEmoteAnimation(EmoteDanceAnimations);
  _unit->PlayPositiveReactionSound();
}

// --- the taxi ---

TaxiPassenger::TaxiPassenger(npc::HumanBotUnit& unit, scene::PooledObject* zone)
    : JobCustomer(unit), _boardingSpotPosition(unit.Position()), _zone(zone) {}

void TaxiPassenger::OnEnterVehicle(player::RigUniversal& seat) {
  // Comes before the event, so a listener that wants the marker back can show it without having it
  // hidden again.
  HideOnMap();
  OnEnterCarEvent(*this, seat);
}

void TaxiPassenger::PlayFailEmotion() {
  _unit->PlayEmoteAnimation(EmoteAngryAnimations);
  _unit->PlayNegativeReactionSound();
}

// The zone is optional: without one, showing and hiding do nothing.
void TaxiPassenger::ShowZone() {
  if (_zone) _zone->Show();
}

void TaxiPassenger::HideZone() {
  if (_zone) _zone->Hide();
}

bool TaxiPassenger::CanAutoRotate() const {
  // The last test keeps a turn in progress from being started afresh on each call.
  return _state == PassengerState::Waiting && CanMove() && !_unit->IsRotatingTowards();
}

void TaxiPassenger::ShowActor() { _actor->Show(); }
void TaxiPassenger::SetWavingIdle() { _unit->SetIdleStateWithOverride(WavingAnimations); }
void TaxiPassenger::RotateTowards(engine::Node* target) { _unit->RotateTowards(target, RotationDuration); }
void TaxiPassenger::StopRotateTowards() { _unit->StopRotateTowards(); }
// Measured from the unit, not through GetPosition, so it says nothing of the vehicle's place
// during a ride. A unit 3 m along one axis and 4 m along another from its spot is 5 m away.
float TaxiPassenger::GetOriginDistance() const {
  return Vec3::Distance(_unit->Position(), _boardingSpotPosition);
}
void TaxiPassenger::FollowToPosition(Vec3 position) { _unit->Follow(position); }

// --- the ambulance ---

void AmbulancePatient::OnEnterVehicle(player::RigUniversal& seat) {
  HideOnMap();
  OnEnterCarEvent(*this, seat);
}

void AmbulancePatient::SetInjuredIdle() { _unit->SetIdleStateWithOverride(InjuredAnimations); }
void AmbulancePatient::Kill() { _unit->Kill(); }

}  // namespace npc
