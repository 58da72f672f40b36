/*
 * Answers what the player is doing by asking the states of the mini-game machine at that moment;
 * nothing is remembered between calls.
 */
#include "game/scene/gameplay/current_job.h"

#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace scene {

static bool HasClient(const minigames::TransportJobState& job) {
  // No vehicle, a vehicle that takes no passengers, and one with empty seats all mean that there
  // is no client.
  vehicles::IEnterableVehicle* vehicle = job.GetVehicle();
  const auto* seats =
      vehicle ? vehicle->GetVehicleGo()->GetComponent<vehicles::IVehiclePassengers>() : nullptr;
  return seats && seats->GetCount() > 0;
}

Job CurrentJob(const GamePlayHandler& game) {
  const auto* jobs = game.MiniGameMachine;
  if (!jobs) return Job::None;
  const std::pair<const state::BaseState*, Job> all[] = {
      {&jobs->TaxiState, Job::Taxi},           {&jobs->AmbulanceState, Job::Ambulance},
      {&jobs->HunterState, Job::Hunter},       {&jobs->KitchenState, Job::Kitchen},
      {&jobs->CollectorState, Job::Collector}, {&jobs->RampageState, Job::Rampage},
      {&jobs->RacesState, Job::Races}};
  // The first active state wins, so the order of the table decides if two are active.
  for (auto [state, job] : all) {
    if (state->IsActive()) return job;
  }
  return Job::None;
}

// Not any more while his client gets out at the goal.
bool IsOnTheWay(const GamePlayHandler& game) {
  // The machine has to exist here, whereas CurrentJob answers None without it. The ambulance
  // counts from picking up onwards, the taxi only while it delivers with somebody on board.
  const auto& jobs = *game.MiniGameMachine;
  return jobs.AmbulanceState.IsPicking() ||
         (jobs.AmbulanceState.IsDelivering() && HasClient(jobs.AmbulanceState)) ||
         (jobs.TaxiState.IsDelivering() && HasClient(jobs.TaxiState));
}

}  // namespace scene
