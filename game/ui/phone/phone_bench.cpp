#include <algorithm>
#include <chrono>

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

// The slowest frame while the list opens for somebody who owns every vehicle.
ENGINE_BENCH(phone_open) {
  engine::test::GameRun run;
  game::test::Walker walker(run);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  size_t owned = 0;
  for (state::ItemObject* item : game.InventoryMachine->Settings().allItems) {
    if (dynamic_cast<state::VehicleObject*>(item)) game.InventoryMachine->AddItem(item, 1), ++owned;
  }
  game.PlayerHandler->GetPlayerInputManager()->TriggerPhoneDown();
  run.Seconds(2);

  PhoneScreen& phone = *scene::GameObjects::GetSceneObject<PhoneScreen>();
  double slowest = 0;
  for (int frame = 0; frame < 30; ++frame) {
    auto start = std::chrono::steady_clock::now();
    if (frame == 0) phone.featureMyVehicles->OnClick();
    run.engine.Frames(1, 1 / 60.0);
    slowest = std::max(
        slowest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  if (phone.myVehiclesList->GetList<MyVehicleItemView>().size() != owned)
    throw engine::InvalidOperation("Vehicles are missing from the list.");
  engine::test::Figure("phone_open", slowest, "ms");
  engine::test::Figure("phone_open_vehicles", double(owned), "");
}

}  // namespace

}  // namespace ui
