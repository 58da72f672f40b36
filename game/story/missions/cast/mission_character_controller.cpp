#include "game/story/missions/cast/mission_character_controller.h"

#include <fmt/format.h>

#include "game/core/catalogues/catalogues.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/rigs/rig_animator.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/story/dialogues/dialogue_tree.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"

namespace story {

using Controller = MissionCharacterController;
using engine::Quat;
using engine::Ref;
using engine::Vec3;

Controller::MissionCharacterController(const MissionStage& stage, const Links& links)
    : _stage(stage), _links(links), _voice(links.voice, stage.data) {}

engine::Task<> Controller::Register(Ref<Controller> self) {
  for (const MissionCharacterData& data : self->_stage.data.characters) {
    auto botComing = self->_links.npcs.PoolAsync(data.npc, {}, {});
    auto actorComing = self->_links.actors.PoolAsync(data.actor, {}, {});
    npc::HumanBotUnit* bot = co_await botComing;
    npc::HumanActorUnit* actor = co_await actorComing;
    if (!self) co_return;
    bot->LockRelease();
    bot->SetInvulnerable(true);  // there is no story without him
    bot->Hide();
    bot->HideOnMap();
    actor->Hide();
    self->_characters[data.id] = std::make_unique<MissionCharacter>(data, *bot, *actor);
  }
}

void Controller::AddListeners() {
  for (auto& entry : _characters) {
    MissionCharacter& character = *entry.second;
    _listening.Add(character.OnActivated, [this, &character] {
      if (character.HasDialogue()) SetHeadIcon(character, MissionIconType::Exclamation);
    });
    _listening.Add(character.OnDeactivated, [this, &character] { OnDeactivated(character); });
    _listening.Add(character.OnEnterCarEvent,
                   [this, &character](player::RigUniversal& seat) { OnEnterCar(character, seat); });
    _listening.Add(character.OnExitCarEvent, [this, &character] { OnExitCar(character); });
  }
  _listening.Add(_stage.updateLoop, this, &Controller::Tick);
}

MissionCharacter& Controller::GetCharacter(Id id) const {
  auto found = _characters.find(id);
  if (found == _characters.end())
    throw engine::KeyNotFound(fmt::format("Character is not found - {}", engine::NameOf(id)));
  return *found->second;
}

// --- cut scenes ---

void Controller::HideCharacters() {
  _snapshot.clear();
  for (auto& [id, character] : _characters) {
    if (!character->IsActive()) continue;
    _snapshot.push_back({id, character->GetBot().IsVisible(), character->GetActor().IsVisible()});
    character->GetBot().Hide();
    character->GetActor().Hide();
  }
}

void Controller::ShowCharacters() {
  for (const CharacterSnapshot& before : _snapshot) {
    if (before.IsNpcVisible) GetCharacter(before.ID).GetBot().Show();
    if (before.IsActorVisible) GetCharacter(before.ID).GetActor().Show();
  }
}

// --- placing ---

void Controller::ActivateCharacterBot(Id id, const core::WorldId* point, const std::string& missionId) {
  if (const engine::Node* place = _stage.points.GetPoint(point)) {
    return ActivateCharacterBot(id, place->Position(), place->Rotation(), missionId);
  }
  core::CrashLogger::Log(fmt::format("Can't get point ({}) for character {} and mission {}", point->id,
                                     engine::NameOf(id), missionId));
}

void Controller::ActivateCharacterBot(Id id, Vec3 position, const Quat& rotation,
                                      const std::string& missionId) {
  MissionCharacter& character = GetCharacter(id);
  npc::HumanBotUnit& bot = character.GetBot();
  character.Thanks.reset();
  character.ExitVehicleAsPassenger();
  character.Destination = {position, rotation};
  if (character.IsActive()) {
    bot.SetWanderStationary();
    return bot.Follow(position);
  }
  character.Activate(missionId);
  bot.Show();
  bot.Teleport(position, rotation);
  bot.SetWanderStationary();
}

void Controller::DeactivateCharacter(Id id) {
  if (GetCharacter(id).IsActive()) GetCharacter(id).Deactivate();
}

void Controller::OnDeactivated(MissionCharacter& character) {
  character.GetBot().Hide();
  character.GetBot().HideOnMap();
  UnsetIcons(character);
}

void Controller::SetCharacterFastTravel(Id id, const core::WorldId* destination, float spawnDistance,
                                        float errorDistance, const std::vector<map::ZoneData>& zones) {
  constexpr float kDrop = 2;  // metres above the ground at which the player arrives
  auto zone = std::ranges::find(zones, destination, &map::ZoneData::id);
  bool isZone = zone != zones.end();
  if (isZone) spawnDistance += zone->radius;
  const engine::Node& place = *_stage.points.GetPoint(destination);
  npc::SpawnPoint spot = npc::SpawnUtils::GetSpawnPosition(
      place, MissionStage::kSpawnAngleRange, MissionStage::kViewAngle, spawnDistance, spawnDistance, false);
  Vec3 arrival;
  if (!_stage.paths.GetNearestPedestrianPosition(spot.Position, arrival, errorDistance)) {
    return core::CrashLogger::LogError("Nearest pedestrian position is not found for " + destination->Key());
  }
  arrival.y += kDrop;
  MissionCharacter& character = GetCharacter(id);
  character.FastTravelDestination = {arrival,
                                     isZone ? FlatLook(arrival, place.Position()) : place.Rotation()};
  SetHeadIcon(character, MissionIconType::Question);
}

// --- a hostage ---

void Controller::MakeHostageCharacterWaiting(Id id, int emotionId) {
  npc::HumanBotUnit& bot = GetCharacter(id).GetBot();
  bot.SetWanderStationary();
  bot.PlayEmoteLoopAnimation(emotionId);
}

void Controller::MakeHostageCharacterFollowing(Id id, engine::Node* leader) {
  npc::HumanBotUnit& bot = GetCharacter(id).GetBot();
  bot.StopEmoteLoopAnimation();
  bot.StartFollowCompanion(leader);
}

void Controller::MakeHostageCharacterRescued(Id id, int emotionId) {
  MissionCharacter& character = GetCharacter(id);
  if (character.GetState() == MissionCharacterState::Passenger) {
    character.Thanks = emotionId;
  } else {
    GiveThanks(character, emotionId);
  }
}

void Controller::GiveThanks(MissionCharacter& character, int emotionId) {
  npc::HumanBotUnit& bot = character.GetBot();
  bot.StopFollowCompanion(npc::Behaviour::Passive);
  bot.PlayPositiveReactionSound();
  bot.PlayEmoteAnimation(emotionId);
  bot.UpdateDynamicWanderPosition();
  bot.SetWanderDynamic();
  bot.Follow(character.Destination.Position);  // the cast does not stroll about by itself
}

void Controller::MakeHostageCharacterAbandoned(Id id) {
  npc::HumanBotUnit& bot = GetCharacter(id).GetBot();
  bot.StopEmoteLoopAnimation();
  bot.StopFollowCompanion(npc::Behaviour::Passive);
}

// --- signs ---

void Controller::SetIcon(Icons& icons, MissionCharacter& character, MissionIconType type, float offset) {
  Ref<MissionItemPools::Icon>& icon = icons[character.GetID()];
  MissionItemPools::GiveBack(icon);
  icon = _stage.items.PoolIcon(type);
  icon->GetItem().SetTarget(character.GetBotHead());
  icon->GetItem().SetOffset(offset);
}

void Controller::SetHeadIcon(MissionCharacter& character, MissionIconType type) {
  SetIcon(_charactersIcon, character, type, _stage.data.headOffset);
}

void Controller::SetHeadCurrencyIcon(MissionCharacter& character, MissionIconType type) {
  SetIcon(_currencyIcon, character, type, _stage.data.headCurrencyOffset);
}

void Controller::UnsetHeadIcon(MissionCharacter& character) {
  MissionItemPools::GiveBack(_charactersIcon[character.GetID()]);
}

void Controller::UnsetHeadCurrencyIcon(MissionCharacter& character) {
  MissionItemPools::GiveBack(_currencyIcon[character.GetID()]);
}

void Controller::UnsetIcons(MissionCharacter& character) {
  UnsetHeadIcon(character);
  UnsetHeadCurrencyIcon(character);
}

// --- talking ---

void Controller::SetCharacterDialogue(Id id, std::shared_ptr<DialogueTree> dialogue, MissionIconType icon) {
  MissionCharacter& character = GetCharacter(id);
  character.Dialogue = std::move(dialogue);
  if (!character.IsActive()) return;
  SetHeadIcon(character, icon);
  IMission* mission = _links.missions.GetCurrentMission();
  if (mission && mission->HasTokenReward()) SetHeadCurrencyIcon(character, MissionIconType::Token);
}

void Controller::UnsetCharacterDialogue(Id id) {
  MissionCharacter& character = GetCharacter(id);
  StopCharacterDialogue(character);
  character.Dialogue.reset();
  character.GetBot().UpdateDynamicWanderPosition();
  character.GetBot().SetWanderDynamic();
  UnsetIcons(character);
}

void Controller::PlayCharacterDialogue(MissionCharacter& character, std::shared_ptr<DialogueTree> dialogue) {
  dialogue->SetTarget(character.GetBotHead());
  auto onStart = [this, &character, emotionId = dialogue->GetEmotionID()] {
    _voice.PlaySpeak(*character.GetBotHead(), character.GetVoice());
    character.Dialogue.reset();
    UnsetIcons(character);
    character.GetBot().SetWanderStationary();  // he may have been on the way to his place
    character.GetBot().PlayEmoteLoopAnimation(emotionId);
  };
  auto onComplete = [this, &character] {
    _voice.StopSpeak();
    character.GetBot().StopEmoteLoopAnimation();
    character.GetBot().UpdateDynamicWanderPosition();
    character.GetBot().SetWanderDynamic();
  };
  _links.dialogues.StartDialogue(std::move(dialogue), onStart, onComplete);
}

void Controller::StopCharacterDialogue(MissionCharacter& character) {
  if (!_links.dialogues.IsDialogueInProgress()) return;
  character.GetBot().StopEmoteLoopAnimation();
  _links.dialogues.StopDialogue();
  _voice.StopSpeak();
}

// --- rides ---

void Controller::OnEnterCar(MissionCharacter& character, player::RigUniversal& seat) {
  character.GetBot().Hide();
  character.GetActor().Show();
  Ref<MissionCharacter> passenger(character);
  _links.rigAnimator.VehicleBoarding(
      character.GetBot(), character.GetActor(), &seat,
      [passenger] {
        if (passenger) passenger->GetActor().SetDrivingLoop();
      },
      nullptr,
      [passenger] {
        if (passenger) passenger->ExitVehicleAsPassenger();
      });
}

void Controller::OnExitCar(MissionCharacter& character) {
  auto standUp = [self = Ref<Controller>(this), passenger = Ref<MissionCharacter>(character)] {
    if (!self || !passenger) return;
    passenger->GetActor().Hide();
    if (!passenger->IsActive()) return;
    passenger->GetBot().Show();
    if (auto emotionId = std::exchange(passenger->Thanks, std::nullopt))
      self->GiveThanks(*passenger, *emotionId);
  };
  vehicles::IEnterableVehicle* vehicle = character.GetVehicle();
  if (!vehicle) {
    character.GetBot().Teleport(character.GetPosition(), {});
    return standUp();
  }
  const engine::Node& car = *vehicle->GetVehicleGo();
  Vec3 exit = vehicle->GetNearExitPosition(character.GetPosition());
  exit += FlatLook(car.Position(), exit).Forward() * ExitPositionOffset;
  constexpr float kGroundReach = 4;  // metres; an exit lies at the height of somebody's middle
  if (Vec3 ground; _stage.paths.GetNearestPedestrianPosition(exit, ground, kGroundReach)) exit = ground;
  Quat heading = FlatLook({}, car.Forward());
  character.GetBot().Teleport(exit, heading);
  character.GetActor().SetFallingLoop();
  _links.rigAnimator.VehicleUnBoarding(character.GetBot(), character.GetActor(), exit, heading, standUp);
}

}  // namespace story
