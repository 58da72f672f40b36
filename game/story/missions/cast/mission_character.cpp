/*
 * Keeps a story character's role and his seat in a car. He has two bodies, a bot and an actor, and
 * _state tells whether he is a passenger. However he leaves a car, by the vehicle's exit, its
 * destruction or the end of his role, the way leads through ExitVehicleAsPassenger to
 * OnExitVehicle, which restores the state.
 */
#include "game/story/missions/cast/mission_character.h"

#include "game/npc/ai/npc_ai_bones.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/story/dialogues/dialogue_tree.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace story {

MissionCharacter::MissionCharacter(const MissionCharacterData& data, npc::HumanBotUnit& bot,
                                   npc::HumanActorUnit& actor)
    : _data(data), _bot(bot), _actor(actor) {
  // The head may be handed over after the character is gone, hence the Ref and its test.
  npc::NpcAiBones::GetHead(bot.Brain()->Animator(),
                           [self = engine::Ref<MissionCharacter>(this)](engine::Node& head) {
                             if (self) self->_botHead = head;
                           });
}

npc::HumanBotUnit& MissionCharacter::GetBot() const { return *_bot; }
npc::HumanActorUnit& MissionCharacter::GetActor() const { return *_actor; }

engine::Vec3 MissionCharacter::GetPosition() const {
  return _state == MissionCharacterState::Passenger && _actor->IsVisible() ? _actor->Position()
                                                                           : _bot->Position();
}

void MissionCharacter::Activate(std::string missionId) {
  _missionId = std::move(missionId);
  _isActive = true;
  OnActivated();
}

void MissionCharacter::Deactivate() {
  _isActive = false;
  OnDeactivated();
}

void MissionCharacter::StopRole() {
  FastTravelDestination.reset();
  // Must come before LeaveStandingCar, which leaves a character with a role in his seat.
  _playsRole = false;
  LeaveStandingCar();
}

void MissionCharacter::LeaveStandingCar() {
  constexpr float kStanding = 2;  // km/h
  // The speed is negative in reverse, so its size counts: at 30 km/h either way he stays seated,
  // at 1 he gets out.
  bool isMoving = _vehicle && std::abs(_vehicle->GetVehicle()->GetSpeed()) > kStanding;
  if (!_playsRole && !isMoving) ExitVehicleAsPassenger();
}

bool MissionCharacter::HasDialogue() const { return Dialogue && Dialogue->HasItems(); }

void MissionCharacter::EnterVehicleAsPassenger(vehicles::IEnterableVehicle& vehicle) {
  // Set before the vehicle is asked, so that he already counts as a passenger during
  // EnterPassenger; a refusal takes both back.
  _vehicle = &vehicle;
  _state = MissionCharacterState::Passenger;
  if (!vehicle.EnterPassenger(*this)) {
    _vehicle.Clear();
    _state = MissionCharacterState::Npc;
    return;
  }
  _listeningToVehicle.Add(vehicle.OnExit, this, &MissionCharacter::ExitVehicleAsPassenger);
  if (scene::IDamage* damage = vehicle.GetDamageSystem()) {
    _listeningToVehicle.Add(damage->OnDead, this, &MissionCharacter::ExitVehicleAsPassenger);
  }
}

void MissionCharacter::ExitVehicleAsPassenger() {
  if (_state != MissionCharacterState::Passenger) return;
  if (_vehicle) _vehicle->ExitPassenger(*this);
  // It keeps a passenger whose door is blocked, but the story needs him on his feet.
  if (_state == MissionCharacterState::Passenger && _vehicle) _vehicle->ExitPassengers();
  // Does nothing if the vehicle has already reported the exit; it matters when the vehicle is gone
  // and can't.
  OnExitVehicle();
}

void MissionCharacter::OnExitVehicle() {
  if (_state != MissionCharacterState::Passenger) return;
  _listeningToVehicle.Clear();
  // Raised while _vehicle and _state are still unchanged, so listeners can tell which car he is
  // leaving.
  OnExitCarEvent();
  _vehicle.Clear();
  _state = MissionCharacterState::Npc;
}

}  // namespace story
