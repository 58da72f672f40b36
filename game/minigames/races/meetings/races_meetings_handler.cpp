/*
 * Fills every meeting with its people and vehicles, then lays a ring at each and keeps the rings
 * in step with the game. Rings are shown only while exploration is active and no race is prepared;
 * four events lead to the same recalculation. A ring entered slowly asks the machine for the races
 * state, one rushed through brings a notice. TryStartAsync comes first, and Dispose undoes it,
 * even when it stopped halfway.
 */
#include "game/minigames/races/meetings/races_meetings_handler.h"

#include "game/core/assets/instantiate.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"

namespace minigames {

using Self = RacesMeetingsHandler;

engine::Task<bool> Self::TryStartAsync(engine::CancellationToken token) {
  MiniGameMachine& machine = _links.miniGameMachine;
  _listening.Add(machine.ExplorationState.OnEnterStateEvent, this, &Self::UpdateTriggersVisibility);
  _listening.Add(machine.ExplorationState.OnExitStateEvent, this, &Self::UpdateTriggersVisibility);
  _listening.Add(_links.eventMachine.OnRacePrepared, this, &Self::UpdateTriggersVisibility);
  _listening.Add(_links.eventMachine.OnRacesExited, this, &Self::UpdateTriggersVisibility);

  for (const RacingMeetingView& meeting : _meetings) {
    // The population joins the list before it spawns, so Dispose also reaches one that was
    // interrupted. A std::list keeps its elements in place, so this reference outlasts the wait
    // and later additions.
    RaceMeetingPopulation& population = _populations.emplace_back(_links.population, _config, meeting);
    if (!co_await population.SpawnAsync(token) || token.IsCancelled()) co_return false;
  }
  // Only now: a ring that fired while nobody listened would stay shut until he had left it.
  for (const RacingMeetingView& meeting : _meetings) {
    auto& trigger = core::Instantiate<RacingTriggerView>(*_config.TriggerTemplate,
                                                         {nullptr, {meeting.MeetingSpawnPosition, {}}});
    trigger.Init(meeting, _links.playerHandler, _config.MaxTriggerSpeed, _canOpen);
    _listening.Add(trigger.OnEnterEvent, &machine, &MiniGameMachine::TryEnterRacesState);
    _listening.Add(trigger.OnRushThroughEvent,
                   [this] { _links.eventMachine.FireFailNotify(core::WordIDs::map_car_race_about); });
    _triggers.push_back(trigger);
  }
  // The events that came during the spawning found no rings to change, so the present state is
  // applied once here.
  UpdateTriggersVisibility();
  co_return !_triggers.empty();
}

void Self::UpdateTriggersVisibility() {
  const bool visible =
      _links.miniGameMachine.ExplorationState.IsActive() && !_links.eventMachine.HasPreparedRace();
  for (auto& trigger : _triggers) {
    if (trigger) trigger->SetVisible(visible);
  }
}

void Self::UpdateFrame(float deltaTime) {
  const engine::Node* player = _links.playerHandler.GetMovingTransform();
  // Without a player transform there is no position to measure from, and the meetings pause for
  // this frame.
  if (!player) return;
  for (RaceMeetingPopulation& population : _populations)
    population.UpdateFrame(deltaTime, player->Position());
}

void Self::ReleaseIn(std::span<const core::SpawnVolume> volumes, const npc::CarUnit* playerVehicle) {
  for (RaceMeetingPopulation& population : _populations) population.ReleaseIn(volumes, playerVehicle);
}

void Self::Dispose() {
  _listening.Clear();
  // The list is emptied before the nodes go, so nothing called during their destruction finds a
  // ring in it.
  for (auto& trigger : std::exchange(_triggers, {})) {
    if (trigger) trigger->GetNode().Destroy();
  }
  for (RaceMeetingPopulation& population : _populations) population.Dispose();
}

}  // namespace minigames
