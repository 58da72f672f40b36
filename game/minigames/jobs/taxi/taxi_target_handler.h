#pragma once
// Tells the taxi driver what to do, and leads him to his passenger and to the passenger's goal.

#include "game/minigames/jobs/transport_target_handler.h"

namespace npc {
class TaxiPassenger;
}

namespace minigames {

class TaxiState;

class TaxiTargetHandler final : public TransportTargetHandler {
 public:
  TaxiTargetHandler(const JobWorld& world, float zoneRadius);
  void AddListeners();

 private:
  void LeadTo(const npc::TaxiPassenger& passenger) const;
  void ShowDrive() override;
  void OnOrderEnded(const OrderPtr& order);

  TaxiState& _state;
  OrderPtr _lastOrder;  // its route comes back when he gets in again
};

}  // namespace minigames
