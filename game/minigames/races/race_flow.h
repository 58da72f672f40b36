#pragma once
// All that belongs to one visit to a meeting. Only the RacesHandler knows it.

#include "game/minigames/races/race_car_hold.h"
#include "game/minigames/races/race_interaction_gate.h"
#include "game/minigames/races/session/i_race_session.h"
#include "game/minigames/races/session/race_preview_input.h"
#include "game/minigames/races/ui/races_ui_controller.h"

namespace vehicles {
class VehicleScreen;
}  // namespace vehicles

namespace minigames {

struct RaceFlow {
  struct MenuState {
    core::UnitSettings* Vehicle = nullptr;
    engine::Ref<npc::CarUnit> VehicleInstance;  // that he came in, or has raced in
    std::optional<RaceRewardReceipt> Result;
    bool ChangingVehicle = false;  // the list was opened from the results
    bool Busy = false;
  };

  explicit RaceFlow(RaceInteractionGate& gate) : Interactions(gate) {}

  bool IsOver() const { return Lifetime.IsCancelled(); }

  engine::CancellationSource Lifetime;
  RaceInteractionGate::Lease Interactions;
  const RaceMeetingData* Meeting = nullptr;
  MenuState Menu;
  std::unique_ptr<RacesUIController> Screens;
  std::shared_ptr<IRaceSession> Session;
  std::optional<RacePreviewInput> Input, PauseInput;
  std::optional<RaceCarHold> Vehicle;
  std::optional<RaceVehicleState> ArrivalVehicle;
  engine::Ref<vehicles::VehicleScreen> ExitScreen;  // whose ways out are hidden
  float Countdown = 0;                              // seconds
};

}  // namespace minigames
