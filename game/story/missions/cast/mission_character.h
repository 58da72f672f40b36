#pragma once
// One of the story's cast. He is two units, of which one shows at a time: a person who walks and talks, and a figure
// for a passenger's seat.

#include <memory>
#include <optional>
#include <string>

#include "game/core/screens/subscriptions.h"
#include "game/story/missions/cast/mission_stage.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {
class HumanActorUnit;
class HumanBotUnit;
}  // namespace npc

namespace story {

class DialogueTree;

enum class MissionCharacterState { Npc, Passenger };

class MissionCharacter : public engine::Tracked, public vehicles::IVehiclePassenger {
 public:
  MissionCharacter(const MissionCharacterData& data, npc::HumanBotUnit& bot, npc::HumanActorUnit& actor);

  engine::Event<> OnActivated, OnDeactivated, OnExitCarEvent;
  engine::Event<player::RigUniversal& /*seat*/> OnEnterCarEvent;

  MissionCharacterId GetID() const { return _data.id; }
  const engine::AudioClip* GetVoice() const { return _data.voice; }
  npc::HumanBotUnit& GetBot() const;
  npc::HumanActorUnit& GetActor() const;
  engine::Node* GetBotHead() const { return _botHead.Get(); }
  engine::Vec3 GetPosition() const override;

  // --- his part in a mission ---
  void Activate(std::string missionId);
  void Deactivate();
  bool IsActive() const { return _isActive; }
  const std::string& GetMissionId() const { return _missionId; }
  // While he plays one he is not put away, however far the player goes.
  void PlayRole() { _playsRole = true; }
  void StopRole();  // who rides along stays seated until the car stands
  bool IsPlayingRole() const { return _playsRole; }
  void LeaveStandingCar();  // unless he still plays his role

  MissionSpawnData Destination;                           // where he should stand
  std::optional<MissionSpawnData> FastTravelDestination;  // where he offers to take the player
  std::shared_ptr<DialogueTree> Dialogue;                 // what he has to say
  std::optional<int> Thanks;                              // his emotion once he has got out, rescued
  bool HasDialogue() const;
  bool HasInteraction() const { return HasDialogue() || FastTravelDestination; }

  // --- as a passenger ---
  MissionCharacterState GetState() const { return _state; }
  vehicles::IEnterableVehicle* GetVehicle() const { return _vehicle.Get(); }
  void EnterVehicleAsPassenger(vehicles::IEnterableVehicle& vehicle);
  void ExitVehicleAsPassenger();
  void OnEnterVehicle(player::RigUniversal& seat) override { OnEnterCarEvent(seat); }
  void OnExitVehicle() override;

 private:
  const MissionCharacterData& _data;
  engine::Ref<npc::HumanBotUnit> _bot;
  engine::Ref<npc::HumanActorUnit> _actor;
  engine::Ref<engine::Node> _botHead;
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  core::Subscriptions _listeningToVehicle;
  MissionCharacterState _state = MissionCharacterState::Npc;
  std::string _missionId;
  bool _isActive = false, _playsRole = false;
};

}  // namespace story
