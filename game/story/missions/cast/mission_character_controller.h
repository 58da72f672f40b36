#pragma once
// Makes the story's cast once for the scene, puts them where missions want them, hangs signs over their heads, and
// lets them talk when the player walks up. Unseen, it moves them to their places or puts them away.

#include <map>

#include "game/map/navigation/target_options.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/story/missions/cast/mission_character.h"
#include "game/story/missions/cast/mission_voice.h"

namespace player {
class RigAnimator;
}  // namespace player
namespace state {
class GameMachine;
}

namespace world {
class FastTravelInteraction;
}

namespace story {

class DialogueController;
class MissionsHandler;
class TutorialProvider;

class MissionCharacterController : public engine::Tracked {
 public:
  using Id = MissionCharacterId;
  static constexpr float ExitPositionOffset = 1;  // metres beyond a car's door

  struct Links {
    MissionsHandler& missions;
    engine::AudioSource& voice;
    DialogueController& dialogues;
    npc::UnitManager<npc::HumanBotUnit>& npcs;
    npc::UnitManager<npc::HumanActorUnit>& actors;
    player::RigAnimator& rigAnimator;
    world::FastTravelInteraction& fastTravel;
    state::GameMachine& gameMachine;
    TutorialProvider* tutorial;  // may be null
  };

  MissionCharacterController(const MissionStage& stage, const Links& links);
  engine::Task<> RegisterCharacters() { return Register(this); }  // before AddListeners
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  bool HasCharacter(Id id) const { return _characters.contains(id); }
  MissionCharacter& GetCharacter(Id id) const;  // throws KeyNotFound

  // --- for cut scenes ---
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }
  void HideCharacters();
  void ShowCharacters();

  // --- placing. One who is in the world already walks there. ---
  void ActivateCharacterBot(Id id, const core::WorldId* point, const std::string& missionId);
  void ActivateCharacterBot(Id id, engine::Vec3 position, const engine::Quat& rotation,
                            const std::string& missionId);
  void DeactivateCharacter(Id id);
  void PlayRole(Id id) { GetCharacter(id).PlayRole(); }
  void StopRole(Id id) { GetCharacter(id).StopRole(); }
  void SetCharacterFastTravel(Id id, const core::WorldId* destination, float spawnDistance,
                              float errorDistance, const std::vector<map::ZoneData>& zones);

  // --- a hostage ---
  void MakeHostageCharacterWaiting(Id id, int emotionId);
  void MakeHostageCharacterFollowing(Id id, engine::Node* leader);
  void MakeHostageCharacterRescued(Id id, int emotionId);
  void MakeHostageCharacterAbandoned(Id id);  // the mission is lost

  // --- signs ---
  void SetHeadIcon(MissionCharacter& character, MissionIconType type);
  void UnsetHeadIcon(MissionCharacter& character);
  void SetHeadCurrencyIcon(MissionCharacter& character, MissionIconType type);
  void UnsetHeadCurrencyIcon(MissionCharacter& character);

  // --- talking. A dialogue is played once. ---
  void SetCharacterDialogue(Id id, std::shared_ptr<DialogueTree> dialogue, MissionIconType icon);
  void UnsetCharacterDialogue(Id id);
  void PlayCharacterDialogue(MissionCharacter& character, std::shared_ptr<DialogueTree> dialogue);
  void StopCharacterDialogue(MissionCharacter& character);

 private:
  using Icons = std::map<Id, engine::Ref<MissionItemPools::Icon>>;
  struct CharacterSnapshot {
    Id ID;
    bool IsNpcVisible, IsActorVisible;
  };

  static engine::Task<> Register(engine::Ref<MissionCharacterController> self);
  void SetIcon(Icons& icons, MissionCharacter& character, MissionIconType type, float offset);
  void UnsetIcons(MissionCharacter& character);
  void OnDeactivated(MissionCharacter& character);
  void OnEnterCar(MissionCharacter& character, player::RigUniversal& seat);
  void OnExitCar(MissionCharacter& character);
  void GiveThanks(MissionCharacter& character, int emotionId);

  // --- mission_character_meetings.cpp ---
  void Tick();
  bool CanPlayerTalk() const;
  bool AreFacingEachOther(const MissionCharacter& character) const;
  void Meet(MissionCharacter& character);
  void ReturnToPlace(MissionCharacter& character);
  void MoveUnseen(MissionCharacter& character, float distance);
  void ShowFastTravel(const MissionCharacter* guide);

  const MissionStage& _stage;
  const Links _links;
  MissionVoice _voice;
  std::map<Id, std::unique_ptr<MissionCharacter>> _characters;
  Icons _charactersIcon, _currencyIcon;
  std::vector<CharacterSnapshot> _snapshot;
  core::Subscriptions _listening;
  const MissionCharacter* _guide = nullptr;  // who offers fast travel just now
  bool _isPaused = false;
};

}  // namespace story
