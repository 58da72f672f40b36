/*
 * Runs fights, alone or as the first half of a rescue. Load brings the enemies in one after
 * another, subscribes to their deaths, and lets the subclass finish its setup before the start is
 * completed. Deaths raise _deadCount, which is measured against the full list and not against
 * those already there, so early kills can't end the fight while others are still to come. A
 * killing mission ends with the last death; a hostage mission then goes on in Tick, from waiting
 * to following to the handover. Its CleanUp reads the phase to see whether a hostage has to be
 * released.
 */
#include "game/story/missions/kinds/enemy_missions.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/target_list.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"

namespace story {

using engine::Vec3;

MISSION_KIND(MissionKilling, MissionKillingData);
MISSION_KIND(MissionHostage, MissionHostageData);

// One a frame: making a person takes some milliseconds.
engine::Task<> MissionFight::Load(engine::Ref<MissionFight> self) {
  for (const BotSpawnSettings& settings : self->Enemies()) {
    co_await engine::NextFrame();
    // The mission may have ended or gone during the wait, so this is asked after each one, before
    // self is used again.
    if (!self || !self->IsRunning()) co_return;
    auto enemy = co_await self->Context().EnemiesController.SpawnEnemyAsync(self->GetID(), settings);
    if (!self || !self->IsRunning()) co_return;
    // Fewer enemies than listed would keep AreAllDead false for good, so a missing one is an
    // error. It leaves through the task that StartMission gives to FailIfLost.
    if (!enemy)
      throw engine::InvalidOperation("An enemy of the mission " + self->GetID() + " has not appeared.");
    // There is no wait between his arrival and this line in which his death could be missed. The
    // count goes up first, so OnEnemyDead already sees this death included.
    self->Listening.Add(enemy->OnDeadEvent, [self](npc::MissionEnemy&) {
      ++self->_deadCount;
      self->OnEnemyDead();
    });
    enemy->EndsFight = self->IsOverWithThem();
    self->Context().EnemiesController.SetSkullIcon(*enemy);
  }
  // The subclass goes first: a hostage has to be in place before the mission counts as started.
  self->OnAllSpawned();
  self->CompleteAsyncStart();
}

// Uses the ID under which Load spawned them. MissionHostage also calls it early, once the guards
// are down.
void MissionFight::CleanUp() { Context().EnemiesController.CancelEnemies(GetID()); }

// --- defeat them all ---

void MissionKillingData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("killingTargets", killingTargets);
}

void MissionKillingData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (killingTargets.empty()) report("killingTargets is empty");
  CheckBots(killingTargets, "killingTargets", report);
}

void MissionKilling::OnEnemyDead() {
  // With three targets the stages are enemy_dead_1 to enemy_dead_3, the last one sent just before
  // completion. A single target gives no update.
  if (Enemies().size() > 1) OnUpdatedEvent(this, "enemy_dead_" + std::to_string(_deadCount));
  if (AreAllDead()) CompleteMission();
}

// --- a hostage ---

void MissionHostageData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("rescueTitle", rescueTitle)("hostageCharacter", hostageCharacter)("hostageGuards", hostageGuards);
  a("hostageFollowDistance", hostageFollowDistance)("hostageRescueDistance", hostageRescueDistance);
  a("startEmotionId", startEmotionId)("destinationEmotionId", destinationEmotionId);
  a("hostageStartPointId", hostageStartPointId)("hostageDestinationPointId", hostageDestinationPointId);
}

void MissionHostageData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (hostageGuards.empty()) report("hostageGuards is empty");
  if (!hostageStartPointId || !hostageDestinationPointId)
    report("the hostage needs a start and a destination");
  CheckBots(hostageGuards, "hostageGuards", report);
}

std::string MissionHostage::GetTitle() const {
  return _isRescue ? core::Ln::Get(Data().rescueTitle) : GetTitleWithCounter(_deadCount, Enemies().size());
}

MissionCharacter& MissionHostage::Hostage() const {
  return Context().CharacterController.GetCharacter(Data().hostageCharacter);
}

void MissionHostage::OnAllSpawned() {
  MissionCharacterController& characters = Context().CharacterController;
  MissionCharacterId id = Data().hostageCharacter;
  // Asked while the phase is still None, so a CleanUp after this error does not reach for a
  // character that is not there.
  if (!characters.HasCharacter(id)) {
    throw engine::InvalidOperation("Can't get hostage character - " + std::string(engine::NameOf(id)));
  }
  characters.DeactivateCharacter(id);  // or he would walk there from wherever he is
  characters.ActivateCharacterBot(id, Data().hostageStartPointId, GetID());
  characters.MakeHostageCharacterWaiting(id, Data().startEmotionId);
  characters.PlayRole(id);
  // From here on CleanUp has a hostage to release.
  _phase = Phase::Guarded;
  _checkpoint = Context().ItemsPool.PoolParticle(MissionParticleType::Checkpoint);
  _checkpoint->Hide();
  Listening.Add(Context().MissionsManager.OnUpdateLoopEvent, this, &MissionHostage::Tick);

  // Both targets start hidden. ShowOnly brings up the hostage when the guards are down, and the
  // destination when he begins to follow.
  map::TargetOptions later{.Visible = false, .Highlight = false, .Line = Context().Config.showLine};
  Targets->AddTarget(Hostage().GetBot().Model(), later);
  later.MarkerType = map::MapMarkerType::Target;
  Targets->AddTarget(Point(Data().hostageDestinationPointId), later);
}

void MissionHostage::OnEnemyDead() {
  // The last death sends hostage_rescue in place of its number.
  if (!AreAllDead()) return OnUpdatedEvent(this, "enemy_dead_" + std::to_string(_deadCount));
  // Named with its class, because a plain CleanUp() would run the hostage's own, which gives back
  // the checkpoint and abandons him.
  MissionFight::CleanUp();
  _isRescue = true;
  _phase = Phase::Waiting;
  Context().CharacterController.SetHeadIcon(Hostage(), MissionIconType::Exclamation);
  Targets->ShowOnly(Hostage().GetBot().Model(), true);
  MissionItemPools::PlayAt(*_checkpoint, Point(Data().hostageDestinationPointId)->Position());
  for (const map::ZoneData& zone : Data().zones) HideMapMarker(zone.id);
  OnUpdatedEvent(this, "hostage_rescue");
}

void MissionHostage::Tick() {
  MissionCharacterController& characters = Context().CharacterController;
  engine::Node* player = Context().PlayerManager.GetAttacker();
  const engine::Node* destination = Point(Data().hostageDestinationPointId);
  // None and Guarded pass through without effect. A tick makes one change of phase at most, so the
  // checks for following begin on the next one.
  if (_phase == Phase::Waiting) {
    // The limit itself counts: with the default of 10 he starts at exactly 10 metres and stays put
    // at 10.1.
    if (Vec3::Distance(player->Position(), Hostage().GetPosition()) > Data().hostageFollowDistance) return;
    _phase = Phase::Following;
    characters.MakeHostageCharacterFollowing(Data().hostageCharacter, player);
    characters.UnsetHeadIcon(Hostage());
    Targets->ShowOnly(destination, true);
  } else if (_phase == Phase::Following) {
    TryBoard();
    // Measured from the hostage and not from the player, so arriving ahead of him is not enough.
    if (Vec3::Distance(destination->Position(), Hostage().GetPosition()) > Data().hostageRescueDistance)
      return;
    // Set before CompleteMission, so that a CleanUp that follows takes him as handed over and does
    // not abandon him.
    _phase = Phase::None;
    Hostage().Destination = {destination->Position(), destination->Rotation()};
    characters.MakeHostageCharacterRescued(Data().hostageCharacter, Data().destinationEmotionId);
    // Last: out of a car that stands he thanks only on his feet.
    characters.StopRole(Data().hostageCharacter);
    CompleteMission();
  }
}

void MissionHostage::TryBoard() {
  player::PlayerHandler& player = Context().PlayerManager;
  // Null unless the player drives, so riding along in another's car does not count.
  vehicles::IEnterableVehicle* car = player.IsDriver() ? player.GetCurrentVehicle() : nullptr;
  // This runs on each tick while he follows, so one who is seated already must be passed over or
  // he would be put in again.
  if (Hostage().GetState() == MissionCharacterState::Passenger || !car || !car->CanEnterPassenger()) return;
  float distance = Vec3::Distance(player.GetMovingTransform()->Position(), Hostage().GetPosition());
  if (distance <= Context().MissionsManager.GetData().characterBoardingDistance)
    Hostage().EnterVehicleAsPassenger(*car);
}

void MissionHostage::CleanUp() {
  MissionFight::CleanUp();
  MissionItemPools::GiveBack(_checkpoint);
  // None means that he was never set up or has been handed over. In the other phases the exchange
  // lets the release below run once.
  if (std::exchange(_phase, Phase::None) == Phase::None) return;
  MissionCharacterController& characters = Context().CharacterController;
  characters.UnsetHeadIcon(Hostage());
  characters.StopRole(Data().hostageCharacter);
  characters.MakeHostageCharacterAbandoned(Data().hostageCharacter);
}

}  // namespace story
