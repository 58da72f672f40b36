#include "game/testing/vehicles/touch_trial.h"

#include <algorithm>

#include "engine/app/run.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"
#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/proving_ground/vehicle_menu.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles::test {

TouchTrial::TouchTrial(const std::string& name, float step,
                       const std::function<void(::engine::EngineOptions&)>& change)
    : engine(change) {
  ::engine::OpenFirstScene("ProvingGround");
  VehicleMenu* menu = nullptr;
  engine.RunUntil([&] {
    return (menu = ::engine::TheScenes().Active().FindComponent<VehicleMenu>()) && menu->newVehicle;
  });
  TimeMaster::SetInitialFixedTime(step);
  const auto car =
      std::ranges::find(menu->vehicles, ::engine::TheContent().Find<CarData>("vehicles/" + name));
  if (car == menu->vehicles.end())
    throw ::engine::KeyNotFound("The proving ground has no car \"" + name + "\".");
  menu->spawnPoint = {-397, 0, -1293};
  menu->SpawnVehicle(size_t(car - menu->vehicles.begin()));
  Begin(engine, *menu->newVehicle, 0, step);
  Run(1);
}

void TouchTrial::BeforeStep() {
  for (const auto& [button, isHeld] : _isHeld) {
    auto& finger = _fingers.try_emplace(button, engine, int(_fingers.size()) + 1).first->second;
    if (isHeld == finger.IsDown()) continue;
    isHeld ? finger.Rest(::engine::TheUi().TapPoint(button)) : finger.Lift();
  }
}

}  // namespace vehicles::test
