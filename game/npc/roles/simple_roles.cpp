/*
 * Tells whether a pedestrian can walk or a called vehicle is being driven; without a unit or seat
 * the answer is no.
 */
#include "game/npc/roles/simple_roles.h"

#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {

bool Pedestrian::CanMove() const { return GetConcreteUnit() && GetConcreteUnit()->CanMove(); }

bool PlayerVehicle::CanMove() const {
  const vehicles::IEnterableVehicle* seat =
      GetConcreteUnit() ? GetConcreteUnit()->EnterableVehicle() : nullptr;
  return seat && seat->HasDriver();
}

}  // namespace npc
