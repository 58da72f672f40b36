#include "game/scene/gameplay/current_job.h"

#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace scene {

Job CurrentJob(const GamePlayHandler& game) {
  const auto* jobs = game.MiniGameMachine;
  if (!jobs) return Job::None;
  const std::pair<const state::BaseState*, Job> all[] = {
      {&jobs->TaxiState, Job::Taxi},           {&jobs->AmbulanceState, Job::Ambulance},
      {&jobs->HunterState, Job::Hunter},       {&jobs->KitchenState, Job::Kitchen},
      {&jobs->CollectorState, Job::Collector}, {&jobs->RampageState, Job::Rampage},
      {&jobs->RacesState, Job::Races}};
  for (auto [state, job] : all) {
    if (state->IsActive()) return job;
  }
  return Job::None;
}

bool IsOnTheWay(const GamePlayHandler& game) {
  return game.MiniGameMachine->AmbulanceState.IsOrder() || game.MiniGameMachine->TaxiState.IsOrder();
}

}  // namespace scene
