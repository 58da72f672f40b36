#include <algorithm>
#include <deque>

#include "engine/testing/bench.h"
#include "engine/ui/ui.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/walker.h"
#include "game/ui/phone/my_vehicle_item_view.h"
#include "game/ui/phone/phone_screen.h"

namespace ui {
namespace {

// The slowest frame while the list opens for somebody who owns 30 vehicles. While the game sells fewer, it has
// each of them several times, under further ids.
ENGINE_BENCH(phone_open) {
  constexpr size_t owned = 30;
  std::deque<state::VehicleObject> doubles;
  engine::test::GameRun run;
  game::test::Walker walker(run);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  auto& catalogue = const_cast<std::vector<state::ItemObject*>&>(game.InventoryMachine->Settings().allItems);
  std::vector<state::VehicleObject*> vehicles;
  for (state::ItemObject* item : catalogue) {
    if (auto* vehicle = dynamic_cast<state::VehicleObject*>(item)) vehicles.push_back(vehicle);
  }
  while (vehicles.size() < owned) {
    state::VehicleObject& another = doubles.emplace_back(*vehicles[doubles.size()]);
    another.id = 100000 + int(doubles.size());
    vehicles.push_back(&another);
    catalogue.push_back(&another);
  }
  for (state::VehicleObject* vehicle : vehicles) game.InventoryMachine->AddItem(vehicle, 1);
  game.PlayerHandler->GetPlayerInputManager()->TriggerPhoneDown();
  run.Seconds(2);

  PhoneScreen& phone = *scene::GameObjects::GetSceneObject<PhoneScreen>();
  double slowest = 0;
  for (int frame = 0; frame < 30; ++frame) {
    slowest = std::max(slowest, engine::test::MillisecondsOnce([&] {
                         if (frame == 0) phone.featureMyVehicles->OnClick();
                         run.engine.Frames(1, 1 / 60.0);
                       }));
  }
  if (phone.myVehiclesList->GetList<MyVehicleItemView>().size() != owned)
    throw engine::InvalidOperation("Vehicles are missing from the list.");
  engine::test::Figure("phone_open", slowest, "ms");
  engine::test::Figure("phone_open_vehicles", double(owned), "");
}

}  // namespace

}  // namespace ui
