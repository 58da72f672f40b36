// Vehicles that the player calls, keeps, or is tempted with, in the real city.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/scene/scene.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/worker_settings.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target_registry.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/driver.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/garage/garage_handler.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/world/city/city.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;
using game::test::Driver;
using game::test::Walker;

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
core::UnitSettings* Unit(const std::string& key) {
  return engine::TheContent().Find<core::UnitSettings>(key);
}

// Follows several calls through one run: two that are refused, then a car, a plane, a second car
// and a robot, and at last their release. The later checks build on the earlier calls, so the
// order matters.
TEST(GarageTest, ACalledCarDropsAtTheKerbBeforeHimAndGoesOnceHeHasLeftItBehind) {
  engine::test::GameRun run;
  Walker walker(run);
  auto& spawner = *Game().Find<ManualSpawnerController>();
  int refusals = 0;
  int listener = Game().EventMachine->OnFailNotify.Add([&](const std::string&) { ++refusals; });
  // The call is a coroutine, so the engine has to run until it is done. Null stands for a refusal.
  auto call = [&](const char* unit) {
    engine::Task<npc::CarUnit*> coming = spawner.TrySpawnVehicle(Unit(unit));
    run.WaitFor("an answer", [&] { return coming.IsDone(); });
    return coming.Result();
  };

  EXPECT_FALSE(call("units/gull"));  // in town
  // With nothing blocked, this must leave the count at 0, so that the block after it makes 1 and
  // holds. If it fell to -1, the block would only bring it back to 0 and the call would be
  // answered.
  spawner.UnblockSpawn();
  spawner.BlockSpawn();
  EXPECT_FALSE(call("units/bison"));
  // A missing place and a blocked spawner are told in the same way, once for each call.
  EXPECT_EQ(refusals, 2);
  Game().EventMachine->OnFailNotify.Remove(listener);
  spawner.UnblockSpawn();

  run.Seconds(4);  // the cars that are parked here have come
  npc::CarUnit* car = call("units/bison");
  ASSERT_TRUE(car);
  // The mark of a vehicle on its way must be gone as soon as the answer is there.
  EXPECT_FALSE(spawner.IsSpawning(Unit("units/bison")));
  run.Seconds(3);
  const Node& eye = *walker.Player().GetCameraTransform();
  EXPECT_LT(Vec3::Distance(car->Position(), walker.Feet()), 40);
  // Tighter than the 40 degrees that FindKerb itself allows to each side.
  EXPECT_LT(Vec3::Angle(eye.Forward().Flat(), (car->Position() - eye.Position()).Flat()), 30);
  // The street runs along x, and the car may face either way. 0.99 leaves it about 8 degrees of
  // error.
  EXPECT_GT(std::fabs(car->Transform()->Forward().x), 0.99f) << "along the street";
  EXPECT_GT(car->Transform()->Up().y, 0.99f);
  EXPECT_NEAR(car->Position().y, walker.Feet().y + 0.35f, 0.1f);  // its origin, over a road below his kerb

  npc::CarUnit* plane = call("units/pelican");
  ASSERT_TRUE(plane);
  // For a plane the kerbs are asked for with no offset from the middle of the road, which is at z
  // = 0 here.
  EXPECT_NEAR(plane->Position().z, 0, 1) << "at the kerb a tree would catch its wing";

  npc::CarUnit* second = call("units/pico");
  ASSERT_TRUE(second);
  run.Seconds(3);
  // Had it landed on the first car, it would be higher by about the height of that car.
  EXPECT_NEAR(second->Position().y, car->Position().y, 0.3f) << "it stands on the roof of the first";
  EXPECT_LT(Vec3::Distance(second->Position(), walker.Feet()), 45);

  // His own looks as in its picture, and can be found until he drives it.
  EXPECT_EQ(second->Transform()->GetFirstBelow<VehicleModel>()->GetColor(), engine::Color::Hex(0xF3A712));
  auto hasSign = [] { return engine::TheScenes().Active().Find("Called vehicle") != nullptr; };
  EXPECT_TRUE(hasSign());
  auto icons = [] {
    return std::ranges::count(map::RadarTargetRegistry::Items(), "called_vehicle",
                              [](const map::IRadarTarget* target) { return target->Icon()->Id; });
  };
  // The car, the plane and the second car have one icon each. The two refused calls have left
  // none.
  EXPECT_EQ(icons(), 3);
  EXPECT_TRUE(std::ranges::any_of(map::RadarTargetRegistry::Items(), [](const map::IRadarTarget* target) {
    return target->Icon()->Key() == "map/icons/called_plane";
  })) << "a plane is looked for by the picture of a car";
  // Far more damage than a car can take, so it is a wreck whatever its health.
  second->Damage()->DoDamage(100000, nullptr, false);
  run.Seconds(0.1);
  EXPECT_EQ(icons(), 2) << "nobody looks for a wreck";
  // Releasing it by hand also takes it off the list, so the wait at the end is for the others.
  spawner.ReleaseVehicle(second);
  EXPECT_NE(second->Transform()->GetFirstBelow<VehicleModel>(true)->GetColor(), engine::Color::Hex(0xF3A712))
      << "somebody else drives it next";

  walker.PutAt({150, 0.15f, -10}, 0);
  npc::CarUnit* robot = call("units/ironpal");
  ASSERT_TRUE(robot);
  // A tall unit is not dropped from the common height but from its own rest height and 0.3 m more,
  // if that is higher.
  EXPECT_GT(robot->Position().y, 2.25f) << "its feet are above the road";

  walker.PutAt({-100, 0.15f, -390}, 180);
  // Nobody releases these by hand: the worker has to find them left behind, and Forget empties the
  // list as each one goes back.
  run.WaitFor("the car to go", [&] { return spawner.SpawnedVehicles().empty(); }, 20);
  run.Seconds(0.1);
  EXPECT_FALSE(hasSign());
}

// Covers the whole way of a garage vehicle: taken from a driver, parked, saved, and found again in
// a new run. A rented car and two useless records are added on the way, and none of them may show
// up afterwards.
TEST(GarageTest, AStolenCarThatHeParksInHisGarageIsThereAfterARestart) {
  engine::test::GameRun run;
  engine::TheContent().Find<core::WorkerSettings>("workers/riders")->enabled = false;  // he heeds no traffic
  {
    // The helpers live in this block so that they are gone before the restart, which needs new
    // ones.
    Walker walker(run);
    run.Seconds(3);
    // The garages start empty, so whatever is found after the restart comes from this test.
    EXPECT_TRUE(Game().Find<GarageHandler>()->GetSpawnedVehicles().empty());

    // He pulls a driver out of his car, and drives it into the garage beside his home.
    Driver driver(run, walker);
    Node& car = driver.Park("units/bison", {-60, 0, -2.5f}, 90);
    auto owner =
        std::make_shared<CarDriverBrain>(engine::TheContent().Find<DriverSettings>("drivers/traffic"));
    // With the owner at the wheel, getting in means throwing him out, and he must then know that
    // he has lost the car.
    ASSERT_TRUE(owner->EnterVehicle(&car.Require<IEnterableVehicle>()));
    ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
    EXPECT_FALSE(owner->HasVehicle());
    std::vector<std::string> notices;
    int listener =
        Game().EventMachine->OnSuccessNotify.Add([&](const std::string& text) { notices.push_back(text); });
    // The last point lies inside the garage, so he gets out while the car stands there.
    ASSERT_TRUE(driver.Follow({{-28, -2}, {-25, 5}, {-25, 15}}, 20, 30, 2.5f)) << driver.Where();
    Game().EventMachine->OnSuccessNotify.Remove(listener);
    // The hint must come once for the visit, not again while he moves about inside.
    EXPECT_EQ(std::ranges::count(notices, core::Ln::Get(core::WordIDs::map_garage_about)), 1);
    ASSERT_TRUE(driver.GetOut()) << driver.Where();
    // A record with an id that stands for no vehicle. It must neither stop the loading nor bring a
    // vehicle.
    Game().SaveVehicle(102, -1);

    // One that he has rented would be his for nothing.
    auto coming = Game().ManualSpawnerController->SpawnVehicle(Unit("units/marlin"), {-60, 0.8f, -2.5f},
                                                               engine::Quat::Yaw(90));
    run.WaitFor("the car that he rents", [&] { return coming.IsDone(); });
    Node& lent = *coming.Result()->Transform();
    // He rents it before he gets in, so it already counts as lent when it reaches the garage.
    Game().RentProvider->RentVehicleWithoutEnter(coming.Result()->EnterableVehicle());
    run.Seconds(1);
    driver.PutBeside(lent);
    ASSERT_TRUE(driver.GetIn(lent)) << driver.Where();
    ASSERT_TRUE(driver.Follow({{-28, -2}, {-25, 5}, {-25, 12}}, 20, 30, 2.5f)) << driver.Where();
    ASSERT_TRUE(driver.GetOut()) << driver.Where();
    // Here the vehicle is real, but no garage is expected to answer to the number, so the entry
    // must be passed over.
    Game().SaveVehicle(999, Unit("units/pico")->ID());
  }
  run.Restart();
  Walker walker(run);
  Driver driver(run, walker);
  std::vector<npc::CarUnit*> kept;
  // The condition also fills the list, so after the wait it holds what the last look found.
  run.WaitFor(
      "his car", [&] { return !(kept = Game().Find<GarageHandler>()->GetSpawnedVehicles()).empty(); }, 10);
  // Just the stolen car: the rented one, which was parked later in the same place, has not
  // replaced it.
  ASSERT_EQ(kept.size(), 1u);
  EXPECT_EQ(kept[0]->Template(), Unit("units/bison"));
  // It wears the colour of its inventory item, not one picked for traffic.
  EXPECT_EQ(kept[0]->Transform()->GetFirstBelow<VehicleModel>(true)->GetColor(),
            dynamic_cast<state::VehicleObject&>(*Unit("units/bison")->ItemObject).color);
  run.Seconds(1);
  driver.PutBeside(*kept[0]->Transform());
  ASSERT_TRUE(driver.GetIn(*kept[0]->Transform())) << driver.Where();
  // It must also be able to leave: a car stuck in a wall or floor would pass all the checks above.
  EXPECT_TRUE(driver.DriveTo({-5, 0}, 30, 20)) << driver.Where();
}

// Or a garage would forget it without a word.
TEST(GarageTest, TheCatalogueListsAllThatCanBeDriven) {
  // Only content is looked at, so the engine is enough and no city is loaded.
  engine::test::TestEngine running;
  auto& catalogue = *engine::TheContent().Find<core::VehiclesCatalog>("catalogues/vehicles");
  for (auto* unit : engine::TheContent().FindAll<core::UnitSettings>()) {
    // A unit counts as drivable if there is vehicle data under the key of its template. Others may
    // be missing from the catalogue.
    if (!engine::TheContent().Find<VehicleData>(unit->Template().key)) continue;
    // Comparing the unit itself also finds two units that share an id, since the lookup can give
    // back only one of them.
    EXPECT_EQ(catalogue.GetById(unit->ID()), unit) << unit->Key();
  }
}

// Takes the tag through its states in order: shown on the empty car, hidden while he drives, still
// hidden once it is lent to him, and ended for good when he owns it.
TEST(GarageTest, TheShowpieceHasAPriceTagWhileItIsEmptyAndNotHis) {
  engine::test::GameRun run;
  Walker walker(run);
  Driver driver(run, walker);
  walker.PutAt(walker.City().Find("parked_showpiece").position + Vec3(-30, 0, -10), 90);
  VehiclePromoView* promo = nullptr;
  // The car comes only some time after he is near its place, so the search is repeated until it
  // succeeds.
  run.WaitFor(
      "the showpiece", [&] { return (promo = scene::GameObjects::GetSceneObject<VehiclePromoView>()); }, 20);
  Node &car = promo->GetNode(), &tag = *car.Find("PromoIconHolder");
  run.Seconds(1);
  EXPECT_TRUE(tag.IsActive());
  driver.PutBeside(car);
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  EXPECT_FALSE(tag.IsActive());
  ASSERT_TRUE(driver.GetOut());
  EXPECT_FALSE(tag.IsActive()) << "it is lent to him";
  // Owning the item is what makes the car his, without any purchase in the shop.
  Game().InventoryMachine->AddItem(car.Require<npc::UnitData>().settings->ItemObject, 1);
  EXPECT_FALSE(tag.IsActive() || promo->IsPromo());

  car.SetActive(false);
  // One frame lets the removal take effect. The component and the tag must be gone, not just
  // hidden.
  run.engine.Frames(1);
  EXPECT_FALSE(car.GetComponent<VehiclePromoView>() || car.Find("PromoIconHolder"));
}

}  // namespace
}  // namespace vehicles
