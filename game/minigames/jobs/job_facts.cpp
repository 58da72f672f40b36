/*
 * Passes each question about a job on to the mini-game handler, its mastering part or the state
 * machine, and stores no results, so the answers follow their current state.
 */
#include "game/minigames/jobs/job_facts.h"

#include "game/minigames/mini_game_machine.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/minigames/rewards/mini_game_handler.h"

namespace minigames {

JobFacts::JobFacts(MiniGameHandler& handler, MiniGameMachine& machine)
    : _handler(handler), _machine(machine) {}

const MiniGameServiceData& JobFacts::GetServiceData() const { return _handler->GetData(); }
const MiniGameData& JobFacts::GetData(Job job) const { return *_handler->GetMiniGameData(job); }
const MiniGameRemoteData& JobFacts::GetConfig(Job job) const { return *_handler->Mastering().GetConfig(job); }
bool JobFacts::IsJobActive(Job job) const { return _machine->GetState(job)->IsActive(); }

// value() throws for a job without a level, whereas JobWorld::RatesOf falls back to a default
// LevelModel.
LevelModel JobFacts::GetLevel(Job job) const { return _handler->Mastering().GetLevel(job).value(); }
int JobFacts::GetLevelSumXp(Job job) const { return _handler->Mastering().GetCurrentLevelSumXp(job); }
float JobFacts::GetLevelProgress(Job job, int sumXp) const {
  return _handler->Mastering().GetCurrentLevelProgress(job, sumXp);
}

core::IconSource JobFacts::GetReward(Job job, int level) const {
  // A level may have no reward; the caller then gets an empty icon source instead of a null
  // pointer being followed.
  const MiniGameLevelReward* reward = _handler->GetReward(job, level);
  return reward ? core::IconSource(reward->icon) : core::IconSource();
}

}  // namespace minigames
