#pragma once

#include "engine/scene/component.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

// The passenger seats of a vehicle and who sits on which. A passenger who is gone leaves his seat free.
class VehiclePassengersRigsView : public engine::Component, public IVehiclePassengers {
 public:
  std::vector<engine::Ref<player::RigUniversal>> rigs;  // one without a pivot is no seat

  bool IsFull() const override;
  int GetCount() const override;
  player::RigUniversal* AddPassenger(IVehiclePassenger& passenger) override;
  void RemovePassenger(IVehiclePassenger& passenger) override;
  std::vector<engine::Ref<IVehiclePassenger>> GetPassengers() const override;

 private:
  struct Seated {
    engine::Ref<IVehiclePassenger> passenger;
    engine::Ref<player::RigUniversal> seat;
  };
  bool IsFree(const engine::Ref<player::RigUniversal>& seat) const;
  const Seated* FindCargo() const;

  std::vector<Seated> _passengers;  // in the order in which they got in
};

}  // namespace vehicles
