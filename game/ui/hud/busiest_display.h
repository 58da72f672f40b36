#pragma once
// For pictures and benchmarks: the player drives, wanted with five stars, while a stunt counts up and a notice,
// messages and money arrive. Toasts wait until the notice has gone.

#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "game/core/text/strings.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/walker.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"
#include "game/vehicles/physics/stunt_data.h"

namespace ui {

inline void ShowBusiestDisplay(engine::test::GameRun& run) {
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  engine::Node& car = driver.Park("units/marlin", {15, walker.Feet().y, -2}, 90);
  run.Seconds(0.5);
  driver.PutBeside(car);
  if (!driver.GetIn(car)) throw engine::InvalidOperation(driver.Where());
  car.Require<scene::IDamage>().DoDamage(30, nullptr, false);

  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  game.Machine->Wanted();
  game.Machine->IncrementWantedLevel(4);
  game.Machine->EnterArrestZone();
  game.Machine->UpdateArrestPercent(0.6f);
  auto* shotgun = engine::TheContent().Find<state::WeaponObject>("items/shotgun");
  game.EventMachine->OnZoneWeaponPicked(shotgun, 1);
  game.EventMachine->OnZoneWeaponPicked(shotgun->ammunitionType, 16);
  auto& stunts = *game.Find<vehicles::PlayerVehicleStuntsObserver>();
  stunts.OnStartedEvent();
  stunts.OnUpdatedEvent({core::Strings::GetDriftStuntTitle(), 480, 3});
  run.Seconds(1.5);
  game.EventMachine->FireQuickMessage(shotgun->GetDescriptionTranslation());
  game.EventMachine->FireQuickMessageWithIcon(shotgun->GetNameTranslation(), shotgun->Icon());
  game.EventMachine->FireNotEnoughMoney();
  game.InventoryMachine->ChangeMoneyAmount(12500);
  game.InventoryMachine->ChangeTokenAmount(20);
}

}  // namespace ui
