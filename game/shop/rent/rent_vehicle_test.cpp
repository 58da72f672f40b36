// A lent vehicle, from the advert until it has gone back.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/rent_provider.h"
#include "game/shop/rent/rent_service_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/driver.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/vehicles/pilot.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace shop {
namespace {

using engine::Vec3;

struct RentVehicleTest : testing::Test {
  RentVehicleTest() {
    engine::TheContent().Find<RentServiceData>("settings/rent")->vehicleDuration = kRent;
    walker.PutAt(kLawn, 0);
    run.Seconds(1);
  }
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  static RentProvider& Rents() { return *Game().RentProvider; }
  static bool IsLent(const npc::CarUnit& car) { return Rents().IsVehicleRented(car.EnterableVehicle()); }
  static bool IsAsked() { return engine::TheUi().FindElement("RentOffer/Close") != nullptr; }
  npc::CarUnit& Call(const char* unit, Vec3 place) {
    engine::Task<npc::CarUnit*> coming = Game().ManualSpawnerController->SpawnVehicle(
        engine::TheContent().Find<core::UnitSettings>(unit), place, {});
    run.WaitFor("the vehicle", [&] { return coming.IsDone(); });
    return *coming.Result();
  }
  npc::CarUnit& Lend(const char* unit, Vec3 place) {
    npc::CarUnit& car = Call(unit, place);
    Rents().RentVehicleWithoutEnter(car.EnterableVehicle());
    return car;
  }

  static constexpr float kRent = 30;  // seconds
  static constexpr Vec3 kLawn{100, 0.2f, -60}, kBeside{100, 0.9f, -54}, kFarAway{100, 0.2f, 150};
  engine::test::GameRun run;
  game::test::Walker walker{run};
  game::test::Driver driver{run, walker};
  game::test::FakeAdverts adverts;
};

TEST_F(RentVehicleTest, ItStaysWhereHeLeavesItAndIsLockedWhenItsTimeIsUp) {
  npc::CarUnit& car = Lend("units/bison", kBeside);
  walker.PutAt(kFarAway, 0);
  run.Seconds(kRent - 5);
  ASSERT_TRUE(car.IsSpawned());
  EXPECT_TRUE(IsLent(car));

  driver.PutBeside(*car.Transform());
  ASSERT_TRUE(driver.GetIn(*car.Transform())) << driver.Where();
  run.WaitForElement("RentOffer/Close", 8);
  run.Tap("RentOffer/Close");
  run.Seconds(2);
  EXPECT_FALSE(driver.Vehicle());
  EXPECT_TRUE(car.IsSpawned()) << "it vanishes before his eyes";
  EXPECT_FALSE(car.EnterableVehicle()->CanEnter()) << "he could keep it for nothing";
  walker.PutAt(kFarAway, 0);
  run.Seconds(2);
  EXPECT_FALSE(car.IsSpawned());
}

TEST_F(RentVehicleTest, EachHasAClockOfItsOwn) {
  npc::CarUnit& first = Lend("units/bison", kBeside);
  run.Seconds(kRent - 10);
  npc::CarUnit& second = Lend("units/bison", kBeside + Vec3(6, 0, 0));
  EXPECT_NE(&first, &second);
  run.WaitForElement("RentOffer/Close", 12);
  run.Tap("RentOffer/Close");
  run.Seconds(kRent - 13);
  EXPECT_FALSE(IsLent(first));
  EXPECT_TRUE(IsLent(second));

  Rents().RentVehicleWithoutEnter(second.EnterableVehicle());
  EXPECT_EQ(Rents().GetRentedCount(), 1);
  run.Seconds(kRent - 3);
  EXPECT_TRUE(IsLent(second)) << "lent again, it begins anew";
}

TEST_F(RentVehicleTest, AGunThatIsLentAgainStaysForTheWholeTime) {
  engine::TheContent().Find<RentServiceData>("settings/rent")->weaponDuration = kRent;
  auto* smg = engine::TheContent().Find<state::WeaponObject>("items/smg");
  Rents().RentWeapon(*smg, 60, false);
  run.Seconds(kRent - 10);
  Rents().RentWeapon(*smg, 60, false);  // the skin machine lends whatever it has shown
  EXPECT_EQ(Rents().GetRentedCount(), 1);
  run.Seconds(kRent - 3);
  EXPECT_FALSE(IsAsked());
  EXPECT_TRUE(Game().InventoryMachine->HasAnyItem(smg));
}

TEST_F(RentVehicleTest, WhatHeBuysMeanwhileIsHis) {
  auto* smg = engine::TheContent().Find<state::WeaponObject>("items/smg");
  auto* bison = engine::TheContent().Find<state::ItemObject>("items/bison");
  state::InventoryMachine& inventory = *Game().InventoryMachine;
  const int rounds = inventory.GetItemAmount(smg->ammunitionType);
  npc::CarUnit& car = Lend("units/bison", kBeside);
  Rents().RentWeapon(*smg, 60, false);
  for (state::ItemObject* bought : {bison, static_cast<state::ItemObject*>(smg)})
    inventory.AddItem(bought, 1);
  run.Seconds(1);
  EXPECT_TRUE(Rents().IsAllRentFinished());
  run.Seconds(kRent);
  EXPECT_FALSE(IsAsked());
  EXPECT_TRUE(car.EnterableVehicle()->CanEnter());
  EXPECT_TRUE(inventory.HasPersistentItem(smg));
  EXPECT_EQ(inventory.GetItemAmount(smg->ammunitionType), rounds + 60);
}

TEST_F(RentVehicleTest, ALostOneEndsItsRentWithoutAQuestionButNoAdvertIsLost) {
  npc::CarUnit &wreck = Lend("units/bison", kBeside), &sunk = Lend("units/pico", kBeside + Vec3(6, 0, 0));
  Rents().TryProlongation(
      *Rents().IsRentingProduct(engine::TheContent().Find<state::ItemObject>("items/bison")), false);
  wreck.Damage()->DoDamage(100000, nullptr, false);
  sunk.Respawn({-330, -9, -90}, {});
  adverts.Watch();
  run.WaitFor(
      "another bison",
      [] {
        const auto* rent =
            Rents().IsRentingProduct(engine::TheContent().Find<state::ItemObject>("items/bison"));
        return rent && !rent->IsLost();
      },
      10);
  EXPECT_EQ(Rents().GetRentedCount(), 1);
  EXPECT_FALSE(IsAsked());

  // One that is taken back leaves its time to the next that needs it.
  Rents().TakeBack(*Lend("units/mule", kBeside + Vec3(18, 0, 0)).EnterableVehicle());
  Rents().RentVehicle(Call("units/comet", kBeside + Vec3(18, 0, 0)).EnterableVehicle(), nullptr, true);
  npc::CarUnit& next = Lend("units/mule", kBeside + Vec3(12, 0, 0));
  run.Seconds(kRent + 3);
  if (IsAsked()) run.Tap("RentOffer/Close");
  run.Seconds(2);
  EXPECT_TRUE(IsLent(next));
  Rents().TryProlongationVehicle(next.EnterableVehicle());
  run.WaitForElement("RentOffer/Close", kRent + 3);  // no longer: it was given once
}

TEST_F(RentVehicleTest, WhoFliesAHelicopterHasTimeToLand) {
  npc::CarUnit& helicopter = Lend("units/dragonfly", {100, 60, -54});
  run.Seconds(0.2);
  Game().PlayerMachine->TryEnterVehicle(helicopter.EnterableVehicle());
  game::test::Pilot pilot(run, driver);
  const auto hover = [&](float seconds, const auto& isOver) {
    for (const float end = engine::TheClock().Time() + seconds;
         engine::TheClock().Time() < end && !isOver();) {
      pilot.FlyTowards({100, 60, 0}, 30);
      walker.Frame();
    }
  };
  hover(kRent + 3, IsAsked);
  run.Tap("RentOffer/Close");
  hover(15, [this] { return !driver.Vehicle(); });
  EXPECT_TRUE(driver.Vehicle()) << "he is thrown out up there";
  hover(8, [this] { return !driver.Vehicle(); });
  EXPECT_FALSE(driver.Vehicle());
}

}  // namespace
}  // namespace shop
