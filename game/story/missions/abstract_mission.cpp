/*
 * Runs one mission or step from its start to its single end. Start sets up objects, targets,
 * items, guards, character and fail events, and then hands over to the kind's StartMission; it
 * needs the context and the data to be set before. CompleteMission, FailMission and Cancel act
 * only while the state is Running and share End, which takes the common parts down. The first two
 * then raise their event, while Cancel raises none.
 */
#include "game/story/missions/abstract_mission.h"

#include "game/core/config/config.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/target_list.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/play_time.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_inventory_controller.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"

namespace story {

using core::WordIDs;
using engine::Ref;
using map::MapMarkerType;

// --- the start ---

void MissionBase::Start() {
  // Set first: CompleteMission, FailMission and CreateGuards look at it, and a kind may already
  // finish inside StartMission.
  _state = State::Running;
  SwitchObjects(true);
  CreateTargets();
  for (state::ItemObject* item : _data->inventoryToRemove) {
    _context->MissionInventoryController.RemoveFromInventory(item);
  }
  npc::SpawnTasks::Observe(CreateGuards(this));
  ActivateCharacter();
  SubscribeFailEvents();
  _remainingTime = _data->timerTime;
  // Reset before StartMission, since a kind may start the countdown there; the StartTimer below
  // then returns without restarting it.
  _isTimerStarted = false;
  StartMission();
  if (!HasAsyncStart() && _data->limitedByTimer && _data->timerAutostart) StartTimer();
}

void MissionBase::SwitchObjects(bool on) {
  for (const core::WorldId* id : _data->objects) {
    if (engine::Node* object = id ? Point(id) : nullptr) object->SetActive(on);
  }
}

void MissionBase::CreateTargets() {
  Targets = std::make_shared<map::TargetList>(_data->id);
  Targets->Visible = Targets->Single = false;
  Targets->DisableNavigationOnReach = true;
  // A kind that is not met on arrival gets radius 0, so that coming near does not end the guidance
  // before the step is done.
  Targets->DefaultOptions = {.MarkerType = _data->useMarkers ? MapMarkerType::Target : MapMarkerType::None,
                             .Radius = IsMetOnArrival() ? map::TargetOptions().Radius : 0,
                             .AutoHide = _data->hideCloseupMarkers,
                             .Highlight = false,
                             .Line = _context->Config.showLine};
  for (const core::WorldId* id : _data->targets) Targets->AddTarget(Point(id));
  for (const map::ZoneData& zone : _data->zones) {
    Targets->AddTarget(Point(zone.id), map::TargetOptions{.MarkerType = MapMarkerType::Searching,
                                                          .Radius = zone.radius,
                                                          .AutoHide = _data->hideCloseupMarkers,
                                                          .Line = _context->Config.showLine});
  }
}

// One a frame: making a person takes some milliseconds.
engine::Task<> MissionBase::CreateGuards(Ref<MissionBase> self) {
  for (const BotSpawnSettings& guard : self->_data->guards) {
    npc::SpawnTasks::Observe(self->_context->EnemiesController.SpawnEnemyAsync(self->GuardsId(), guard));
    co_await engine::NextFrame();
    // The mission may have ended or gone during the frame, so this comes before the loop reads its
    // guards again.
    if (!self || !self->IsRunning()) co_return;
  }
}

void MissionBase::ActivateCharacter() {
  if (_data->character == MissionCharacterId::None) return;
  MissionCharacterController& characters = _context->CharacterController;
  // Without its character the mission still runs; the gap is only logged.
  if (!characters.HasCharacter(_data->character)) {
    return core::CrashLogger::Log("[AbstractMission.ActivateCharacter] Can't get character with id " +
                                  std::string(engine::NameOf(_data->character)));
  }
  characters.ActivateCharacterBot(_data->character, _data->meetingPointId, _data->id);
  if (_data->useFastTraveling && _context->Config.fastTravel) {
    characters.SetCharacterFastTravel(_data->character, _data->fastTravelingDestinationPointId,
                                      _data->fastTravelingSpawnDistance, _data->fastTravelingErrorDistance,
                                      _data->zones);
  }
}

void MissionBase::SubscribeFailEvents() {
  state::GameMachine& game = _context->GameCore;
  // HasBegun is asked when the event comes, not when it is subscribed, so an early arrest is
  // ignored and a later one still counts.
  auto failWith = [this](WordIDs reason) {
    return [this, reason] {
      if (HasBegun()) FailMission(reason);
    };
  };
  if (_data->failOnArrest)
    _failEvents.Add(game.ArrestedState.OnEnterStateEvent, failWith(WordIDs::mission_lost_arrest));
  if (_data->failOnDeath)
    _failEvents.Add(game.KilledState.OnEnterStateEvent, failWith(WordIDs::mission_lost_death));
  if (_data->limitedByTimer) {
    _failEvents.Add(_context->MissionsManager.OnUpdateLoopEvent, this, &MissionBase::UpdateLoop);
  }
}

// Does what Start leaves out for an asynchronous start. The countdown is started before listeners
// hear of the start.
void MissionBase::CompleteAsyncStart() {
  if (_data->limitedByTimer && _data->timerAutostart) StartTimer();
  OnStartedEvent(this);
}

void MissionBase::FailIfLost(engine::Task<> spawning) {
  // The spawning can outlast the mission, so this holds a Ref and tests it; an error that comes
  // after the end is dropped without a log entry.
  spawning.Then([self = Ref<MissionBase>(this), spawning] {
    std::exception_ptr error = spawning.Error();
    if (!error || !self || !self->IsRunning()) return;
    core::CrashLogger::LogException(error);
    self->FailMission(core::kEmptyWord);
  });
}

// --- the countdown ---

void MissionBase::StartTimer() {
  if (std::exchange(_isTimerStarted, true)) return;
  _remainingTime = _data->timerTime;
  _timerStartTime = state::PlayTime();
}

void MissionBase::UpdateLoop() {
  if (!_isTimerStarted || !IsRunning()) return;
  // Worked out anew from the start time, so no error adds up over the frames. With timerTime 60
  // and a start at 100, 30 are left at 130 and 0 at 161; listeners hear that 0 before the mission
  // fails.
  _remainingTime = std::max(0.0f, _data->timerTime - (state::PlayTime() - _timerStartTime));
  OnTimerUpdatedEvent(this, _remainingTime);
  if (_remainingTime <= 0) FailMission(WordIDs::mission_lost_time);
}

// --- the end ---

void MissionBase::End(State state) {
  // Changed before anything is taken down, so a call back into CompleteMission or FailMission
  // meanwhile does nothing.
  _state = state;
  _failEvents.Clear();
  Listening.Clear();
  SwitchObjects(false);
  Targets->Release();
  if (!_data->guards.empty()) _context->EnemiesController.CancelEnemies(GuardsId());
  if (_context->CharacterController.HasCharacter(_data->character)) {
    _context->CharacterController.StopRole(_data->character);
  }
}

// Items are handed over before OnCompleteEvent is raised. A closing mission that isn't silent
// raises it only after the delay of its show, though its state is Complete at once.
void MissionBase::CompleteMission() {
  if (!IsRunning()) return;
  End(State::Complete);
  CleanUp();
  if (_context->Config.itemsReward) {
    _context->MissionInventoryController.AddReward(_data->inventoryToAdd, _data->inventoryIfOwned);
    if (!_data->inventoryToAdd.empty()) _context->GameManager.SaveMachine->InventoryStorage->RequestFlush();
  }
  if (_data->closingMission && !_data->isSilent) {
    _context->GameManager.StartCoroutine(CompleteMissionWithReward(this));
  } else {
    OnCompleteEvent(this);
  }
}

engine::Routine MissionBase::CompleteMissionWithReward(Ref<MissionBase> self) {
  try {
    self->OnClosingEvent(self->_data->reward);
  } catch (...) {  // of a listener: the mission is won all the same
    core::CrashLogger::LogException(std::current_exception());
  }
  co_yield engine::Wait::Seconds(self->_context->MissionsManager.GetData().missionWithRewardCompleteDelay);
  if (self) self->OnCompleteEvent(self.Get());
}

void MissionBase::FailMission(WordIDs reason) {
  if (!IsRunning()) return;
  // Stored before OnFailEvent, so that listeners can ask for it.
  _failReason = reason;
  End(State::Failed);
  ResetMissionState();
  OnFailEvent(this);
}

void MissionBase::Cancel() {
  if (!IsRunning()) return;
  End(State::Cancelled);
  CleanUp();
}

// Leaves the state as it is. FailMission calls it after End has cleared Listening, but it is
// public and can also be called on its own, so CleanUp must bear being repeated.
void MissionBase::ResetMissionState() {
  Listening.Clear();
  CleanUp();
}

// --- for the kinds ---

std::string MissionBase::GetTitle() const { return core::Ln::Get(_data->title); }

std::string MissionBase::GetTitleWithCounter(int current, size_t total) const {
  // The qualified call skips a kind's own GetTitle, which may be the caller and would then call
  // itself without end.
  return total > 1 ? core::Strings::GetTitleWithCounter(_data->title, current, int(total))
                   : MissionBase::GetTitle();
}

void MissionBase::HideMapMarker(const core::WorldId* id) {
  bool isListed =
      std::ranges::count(_data->targets, id) || std::ranges::count(_data->zones, id, &map::ZoneData::id);
  if (isListed) Targets->Hide(Point(id));
}

// Repeated calls with the same place change nothing. A new detour replaces the old one; the usual
// target removes the detour and is shown alone again. _isOnDetour is kept apart from _detour
// because the Ref is empty once its node is gone, and the way back must still be noticed then.
void MissionBase::LeadTo(engine::Node& place, const engine::Node& usual) {
  const bool isDetour = &place != &usual;
  if (isDetour == _isOnDetour && (!isDetour || _detour == &place)) return;
  if (_detour) Targets->Remove(_detour.Get());
  _isOnDetour = isDetour;
  _detour = isDetour ? &place : nullptr;
  if (isDetour) {
    map::TargetOptions options = Targets->DefaultOptions;
    options.Radius = 0;  // to reach it is not the end of the way
    Targets->AddTarget(&place, options);
  }
  Targets->ShowOnly(&place, true);
}

map::TargetOptions MissionBase::OptionsFor(const map::MarkerSettings& marker) const {
  return {.MarkerType = marker.markerType,
          .Radius = marker.searchingRadius,
          .ErrorPercent = marker.searchingErrorPercent,
          .AutoHide = marker.hidePositionMarkerCloseup,
          .Line = _context->Config.showLine};
}

engine::Node* MissionBase::Point(const core::WorldId* id) const { return _context->MapPoints.GetPoint(id); }

}  // namespace story
