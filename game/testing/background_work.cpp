/*
 * Tells navigation which box around the given point is needed, then makes the shape under each
 * listed vehicle name ahead of use.
 */
#include "game/testing/background_work.h"

#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace game::test {

void FinishBackgroundWork(engine::Vec3 around) {
  engine::TheNavigation().onNeed(engine::Bounds::FromCenter(around, {1000, 100, 1000}));
  for (const std::string& name : vehicles::VehicleShapeNames()) vehicles::MakeAhead(name);
}

}  // namespace game::test
