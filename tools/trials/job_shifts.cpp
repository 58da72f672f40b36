// Works a driving job by touches in the living city, with the shipped times, and prints how each order went:
//   job_shifts taxi|ambulance ORDERS [SEED]

#include <cstdio>

#include "engine/ui/ui.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/jobs/job_shift.h"

namespace {

using game::test::JobShift;
using minigames::OrderPtr;

// Each returns the order that it has tried, or null when none came about.
OrderPtr DriveTaxi(JobShift& shift, float& timeLeft) {
  minigames::TaxiState& taxi = shift.jobs.TaxiState;
  if (!shift.FollowLine([&] { return taxi.IsDelivering(); })) return nullptr;
  OrderPtr order = taxi.Order();
  shift.FollowLine([&] { return !taxi.IsDelivering(); });
  timeLeft = taxi.RemainingTime();
  return order;
}

OrderPtr DriveAmbulance(JobShift& shift, float& timeLeft) {
  minigames::AmbulanceState& ambulance = shift.jobs.AmbulanceState;
  if (!shift.run.engine.RunUntil([&] { return ambulance.IsPicking(); }, 60)) return nullptr;
  OrderPtr order = ambulance.Order()->DeliveringOrder;
  if (shift.FollowLine([&] { return !ambulance.IsPicking(); }))
    shift.FollowLine([&] { return !ambulance.IsDelivering(); });
  timeLeft = ambulance.RemainingTime();
  order->CancelReason = ambulance.Order()->CancelReason;
  return order;
}

}  // namespace

int main(int count, char** arguments) {
  std::string job = count > 2 ? arguments[1] : "";
  if (job != "taxi" && job != "ambulance") return std::puts("job_shifts taxi|ambulance ORDERS [SEED]"), 2;
  engine::test::GameRun run(
      [&](engine::EngineOptions& options) { options.seed = count > 3 ? std::atoi(arguments[3]) : 1; });
  JobShift shift(run);
  shift.game.Machine->SetPoliceEnabled(false);
  if (!shift.Take("units/" + job)) return std::puts(shift.driver.Where().c_str()), 1;
  run.Seconds(3);

  for (int left = std::atoi(arguments[2]); left > 0; --left) {
    float timeLeft = 0;
    OrderPtr order = job == "taxi" ? DriveTaxi(shift, timeLeft) : DriveAmbulance(shift, timeLeft);
    if (!order) return std::printf("No order. %s\n", shift.driver.Where().c_str()), 1;
    bool isDone = order->Status == minigames::OrderStatus::Completed;
    std::string end = isDone ? "done" : engine::NameOf(order->CancelReason) + ". " + shift.driver.Where();
    std::printf("%4.0f m, $%3d + %3d, %3.0f of %3.0f s left: %s\n", order->Distance, order->Price,
                order->Bonus, timeLeft, order->Time, end.c_str());
    if (isDone) run.Tap("Continue");
    if (engine::TheUi().FindElement("RepairJobVehicle")) run.Tap("RepairJobVehicle");
    run.Seconds(2);
  }
}
