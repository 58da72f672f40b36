/*
 * Plays the kitchen job in a running game and compares what the cook sees, holds and earns with
 * the rules. The fixture starts the game, and the Cook helper walks, carries and bakes for the
 * player, so most steps pass through the same input and physics as in play. Several tests change
 * the shared settings, and have to do so before the order that should feel it is drawn. The last
 * test needs no cook's work and checks the gauge's bands by number.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/ui.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/kitchen/kitchen_handler.h"
#include "game/minigames/jobs/kitchen/kitchen_widgets.h"
#include "game/pets/mind/pet_controller.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/driver.h"
#include "game/testing/jobs/cook.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/weapons/kit/item_manager.h"

namespace minigames {
namespace {

using core::WordIDs;
using engine::Vec3;
using game::test::Cook;
using scene::GamePlayHandler;
using Mark = KitchenIngredientItem::State;

struct KitchenTest : testing::Test {
  // The member run is constructed before this body, so the game has already started here.
  KitchenTest() { game::test::KeepStreetsEmpty(); }

  // This is the content's own object and not a copy, so what a test writes to it changes the rules
  // of the running kitchen.
  static KitchenSettings& Settings() {
    return *engine::TheContent().Find<KitchenSettings>("settings/kitchen_rules");
  }
  static const KitchenIngredientData& Ingredient(const std::string& name) {
    return *engine::TheContent().Find<KitchenIngredientData>("ingredients/" + name);
  }
  // Leaves one pizza on the menu. A difficulty that does not offer it ends up with 0 recipes and
  // so with weight 0, which keeps the game from drawing out of an empty list. Call it before the
  // cook begins work.
  static void OfferOnly(WordIDs pizza) {
    for (KitchenOrderDifficulty& difficulty : Settings().orderDifficulties) {
      std::erase_if(difficulty.recipes, [pizza](auto& recipe) { return recipe.title != pizza; });
      difficulty.weight = float(difficulty.recipes.size());
    }
  }
  // Counts active views, so those that lie unused in a pool are left out.
  template <class View>
  static long Seen() {
    return std::ranges::count_if(scene::GameObjects::GetSceneObjects<View>(), &View::IsActive);
  }
  // Waits for the recipe to appear and returns the marks of its ingredients in the order of the
  // display. A test can thus see progress as the player does.
  std::vector<Mark> RecipeShown() {
    std::vector<Mark> marks;
    for (auto* item : run.WaitForElement("Recipe").GetBelow<KitchenIngredientItem>(false))
      marks.push_back(item->GetState());
    return marks;
  }
  // The place is relative to the construction place, so a negative y is below its origin,
  // whichever way the table stands in the world.
  static void PutOnTable(engine::Node& item, Vec3 place = {0.6f, 0.2f, 0}) {
    const auto& kitchen = GamePlayHandler::Instance->Bindings<KitchenBindings>();
    item.SetPosition(kitchen.constructionPlace->GetNode().ToWorld(place));
  }

  engine::test::GameRun run;
};

// Goes through one whole order, from the counter to the pay, and then through leaving: once with a
// return in time, once for good.
TEST_F(KitchenTest, APerfectPizzaEarnsItsBonusAndWhoWalksOutLosesTheJob) {
  Cook cook(run);
  OfferOnly(WordIDs::pizza_salami);
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
  KitchenOrderPtr order = cook.Job().Order();
  const weapons::ItemManager& weapon = *GamePlayHandler::Instance->PlayerWalkingCamera->ItemManager();
  EXPECT_TRUE(weapon.IsHidden());

  engine::Node& lying = cook.Item(Ingredient("pepper"));
  const Vec3 place = lying.Position();
  // The pineapple is put 10 cm beside the pepper, close enough to push it if the two could move
  // each other.
  cook.Item(Ingredient("pineapple")).SetPosition(place + Vec3(0.1f, 0, 0));
  run.Seconds(0.5);
  EXPECT_LT(Vec3::Distance(lying.Position(), place), 0.02f) << "another ingredient has pushed it away";

  // Olives are not first in this recipe, so after a second nothing may have gone on: the first
  // mark is still Current, there are no pieces, and he still holds them.
  ASSERT_TRUE(cook.Bring(Ingredient("olive")));
  run.Seconds(1);
  EXPECT_EQ(RecipeShown(), (std::vector{Mark::Current, Mark::Normal, Mark::Normal, Mark::Normal}));
  EXPECT_EQ(Seen<KitchenExtraView>(), 0);
  ASSERT_TRUE(cook.Player().IsGrab);
  // Frees his hands, which Assemble needs for the first ingredient.
  run.Tap("Throw");

  ASSERT_TRUE(cook.Assemble());
  EXPECT_GE(Seen<KitchenExtraView>(), 18);
  // 1.02 lies within 0.05 of 1, so the pizza counts as perfect and gets the multiplier 1.4 that is
  // expected below.
  ASSERT_TRUE(cook.PutIntoOven() && cook.TakeOutAt(1.02f)) << "just in time";
  ASSERT_TRUE(cook.Job().IsPacking());
  ASSERT_TRUE(cook.Pack());
  ASSERT_TRUE(cook.Serve());

  // The time bonus is worked out from the same remaining time that the order had when it was
  // served; the readiness and the time bonus are multiplied, not added.
  auto step = ChooseBonus(Settings().orderBonuses, cook.Job().RemainingTime(), order->Time);
  ASSERT_TRUE(step && order->OrderBonus);
  EXPECT_FLOAT_EQ(order->OrderBonus->multiplier, 1.4f * step->multiplier);
  state::InventoryMachine& purse = *GamePlayHandler::Instance->InventoryMachine;
  // The purse is read before Continue, because it is that tap which pays price and bonus.
  int money = purse.GetMoneyAmount();
  run.Tap("Continue");
  EXPECT_EQ(purse.GetMoneyAmount(), money + order->Price + order->Bonus);

  // Back in time, and then out for good with an ingredient in his hands.
  ASSERT_TRUE(cook.WalkOut());
  run.WaitForElement("LeaveKitchen", 1);
  EXPECT_FALSE(weapon.IsHidden());
  // Five seconds are well within the time that he may stay away, so the job goes on and the next
  // order comes.
  run.Seconds(5);
  ASSERT_TRUE(cook.WalkTo({117, -50}) && cook.AwaitOrder() && cook.Bring(Ingredient("cheese")));
  EXPECT_FALSE(engine::TheUi().FindElement("LeaveKitchen"));
  ASSERT_TRUE(cook.WalkTo({123, -47.5f}) && cook.WalkTo({119, -47.5f}) && cook.WalkOut());
  // The wait is measured from the moment he left and not from now: if 2 seconds have passed
  // already, 7.8 remain. The job must stand at 9.8 seconds and be gone one second later, which
  // fits a limit of 10.
  run.Seconds(cook.Job().LeaveStartTime() + 9.8f - JobWorld::Now());
  EXPECT_TRUE(cook.Job().IsOrder());
  run.Seconds(1);
  EXPECT_FALSE(cook.Job().IsActive());
  // The end of the job takes the cheese out of his hands, clears the counter, and leaves him free
  // to begin again.
  EXPECT_FALSE(cook.Player().IsGrab);
  EXPECT_EQ(Seen<KitchenItemView>() + Seen<KitchenExtraView>(), 0);
  EXPECT_TRUE(cook.BeginWork());
}

// The dog stands near enough to be a target for the same key, yet the key must go to the
// ingredient in his view.
TEST_F(KitchenTest, BesideHisDogAKeyTakesTheIngredientThatHeLooksAt) {
  game::test::Cook cook(run);
  GamePlayHandler::Instance->InventoryMachine->AddItem(
      engine::TheContent().Find<state::ItemObject>("items/pet_dog"), 1);
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
  const engine::Node& item = cook.Item(Ingredient("olive"));
  const auto& pets = *GamePlayHandler::Instance->Find<pets::PetController>();
  // One pass for the keyboard and one for the gamepad, each with the key that takes and the key
  // that puts down.
  for (auto [take, put] :
       {std::pair(engine::Key::E, engine::Key::G), std::pair(engine::Key::PadWest, engine::Key::PadDown)}) {
    SCOPED_TRACE(engine::NameOf(take));
    // The position is read anew in each pass, since the olive lies elsewhere after he has dropped
    // it.
    ASSERT_TRUE(cook.WalkTo({item.Position().x, item.Position().z}, 10, 2.2f));
    run.WaitFor("the dog", [&] {
      return pets.Unit() && Vec3::Distance(pets.GetAttacker()->Position(), cook.Feet()) < 2.5f;
    });
    ASSERT_TRUE(cook.AimAt(item.Position() + Vec3::Up() * 0.05f));
    // After the first key he must hold the olive and after the second he must not, which is what
    // key == take says. Neither press may open the wheel.
    for (engine::Key key : {take, put}) {
      for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
        engine::TheInput().Feed({.kind = kind, .key = key});
        run.Seconds(0.1);
      }
      EXPECT_EQ(cook.Player().IsGrab, key == take);
      EXPECT_FALSE(engine::TheUi().FindElement("CloseWheel"));
    }
    // Gives the dropped olive time to come to rest before he walks up to it again.
    run.Seconds(1);
  }
}

TEST_F(KitchenTest, WhatFallsThroughTheFloorIsBackInItsPlace) {
  Cook cook(run);
  OfferOnly(WordIDs::pizza_margherita);
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
  engine::Node& dough = cook.Item(Ingredient("dough"));
  const Vec3 place = dough.Position();
  // One metre under his feet is below the room's floor, where the kitchen treats a thing as
  // fallen.
  dough.SetPosition(cook.Feet() - Vec3::Up());
  run.Seconds(1);
  EXPECT_LT(Vec3::Distance(dough.Position(), place), 0.1f);
  // Being back in place is not enough: the dough must still be usable for the order.
  EXPECT_TRUE(cook.Assemble());
}

// Whoever looks down at the pizza holds the next piece lower than the worktop.
TEST_F(KitchenTest, WhatIsHeldAgainstTheTablesSideGoesOnThePizza) {
  Cook cook(run);
  OfferOnly(WordIDs::pizza_margherita);
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
  // Both ingredients are put 0.3 below the origin of the construction place and off to a side, the
  // dough along one axis and the tomato along the other.
  PutOnTable(cook.Item(Ingredient("dough")), {1.5f, -0.3f, 0});
  // Leaves time for the dough to shrink and its pieces to land, so that the tomato's turn has
  // come.
  run.Seconds(2);
  PutOnTable(cook.Item(Ingredient("tomato")), {0, -0.3f, 0.85f});
  run.Seconds(2);
  EXPECT_EQ(RecipeShown(), (std::vector{Mark::Complete, Mark::Complete, Mark::Current}));
}

// He leaves by getting into a car, not on foot, and the kitchen must notice it all the same.
TEST_F(KitchenTest, WhoGetsIntoACarFromTheDoorwayHasLeftTheRoom) {
  Cook cook(run);
  game::test::Driver driver(run, cook);
  cook.PutAtTheDoor();
  engine::Node& car = driver.Park("units/pico", cook.Feet() + Vec3(-4, 0, 0), 0);
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
  GamePlayHandler::Instance->PlayerMachine->TryEnterVehicle(car.GetComponent<vehicles::IEnterableVehicle>());
  // Right after the call he is still at the door, so the recipe is shown; two seconds later he
  // sits in the car and it must be gone.
  EXPECT_EQ(Seen<KitchenRecipe>(), 1);
  run.Seconds(2);
  ASSERT_TRUE(driver.Vehicle());
  EXPECT_EQ(Seen<KitchenRecipe>(), 0) << "it would lie on the car's buttons";
  // With the 2 seconds before, this makes 11, which is past the limit for staying outside.
  run.Seconds(9);
  EXPECT_FALSE(cook.Job().IsActive());
}

TEST_F(KitchenTest, NothingOfAnOrderThatRunsOutMovesTheNextOn) {
  Cook cook(run);
  OfferOnly(WordIDs::pizza_margherita);
  // Without a delay the next order follows at once, while the effects of the last one are still
  // running.
  Settings().orderWaitingDelay = {};
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());

  // The dough now takes 2 seconds to vanish. The order is ended after 0.2, in the middle of it,
  // and the 4 seconds below outlast the rest.
  Settings().ingredientScaleDownDuration = 2;
  PutOnTable(cook.Item(Ingredient("dough")));
  run.Seconds(0.2);
  KitchenOrderPtr late = cook.Job().Order();
  std::string told;
  state::EventMachine& events = *GamePlayHandler::Instance->EventMachine;
  // The listener holds a reference to told, so it has to be removed before the test ends.
  const int listener = events.OnFailNotify.Add([&](const std::string& text) { told += text; });
  late->Time = 0;
  run.Seconds(4);
  events.OnFailNotify.Remove(listener);
  EXPECT_EQ(late->CancelReason, OrderCancelReason::TimeOver);
  EXPECT_EQ(told, "Too late! The order is gone.");
  // The new order must start from its first ingredient, with a full counter of 9 and the dough at
  // full size, although the old dough was half gone.
  EXPECT_EQ(RecipeShown(), (std::vector{Mark::Current, Mark::Normal, Mark::Normal}));
  EXPECT_EQ(Seen<KitchenIngredientView>(), 9);
  EXPECT_EQ(cook.Item(Ingredient("dough")).Scale(), Vec3::One());

  // What lies on the table too early goes on when its turn comes.
  Settings().ingredientScaleDownDuration = 0.3f;
  // The tomato comes second in this recipe, so it lies waiting until the dough is on; then both
  // are complete without his touching it again.
  PutOnTable(cook.Item(Ingredient("tomato")));
  run.Seconds(1);
  ASSERT_TRUE(cook.Bring(Ingredient("dough")));
  run.Seconds(2);
  EXPECT_EQ(RecipeShown(), (std::vector{Mark::Complete, Mark::Complete, Mark::Current}));

  // Who still means to put it in, when it has gone in by itself, does not take it out.
  ASSERT_TRUE(cook.Assemble() && cook.PutIntoOven());
  run.Seconds(0.5);
  const auto& kitchen = GamePlayHandler::Instance->Bindings<KitchenBindings>();
  ASSERT_TRUE(cook.AimAt(kitchen.cookingPlace->GetNode().Position() + Vec3::Up() * 0.05f));
  EXPECT_FALSE(engine::TheUi().FindElement("Interact"));

  // A raw pizza must go back, and its stays add up.
  ASSERT_TRUE(cook.TakeOutAt(0.5f));
  run.Seconds(8);
  ASSERT_TRUE(cook.Job().IsCooking());
  // The pizza starts from 0.5 here, so it needs just another 0.1 of its perfect time.
  ASSERT_TRUE(cook.PutIntoOven() && cook.TakeOutAt(0.6f, false)) << "standing still";
  run.Seconds(3);
  // He has not moved away from the oven, and the pizza must still stay in his hands for 3 seconds.
  ASSERT_TRUE(cook.Player().IsGrab && cook.Job().IsCooking()) << "the oven has snatched it back";
  run.Tap("Throw");
  run.Seconds(0.5);
  float since = JobWorld::Now();
  // From 0.6 to 0.85 is a quarter of the perfect time. Finishing in under 4 seconds shows that the
  // earlier stays still count.
  ASSERT_TRUE(cook.TakeOutAt(0.85f));
  EXPECT_LT(JobWorld::Now() - since, 4);
  EXPECT_TRUE(cook.Job().IsPacking());
}

// The gauge ends at a readiness of 1.2: 0.9 / 1.2 gives 0.75, and 1.5 is held at 1. The pay
// depends on the distance from 1: 1.1 is off by 0.1, within 0.15, and pays 1.1, while 1.17 is off
// by 0.17 and pays 0.5.
TEST_F(KitchenTest, TheGaugeNamesAndPaysEachBand) {
  Cook cook(run);
  struct {
    float readiness;
    WordIDs title;
    float multiplier, progress;
  } cases[] = {{0.8f, WordIDs::kitchen_ready_raw, 0.5f, 0.667f},
               {0.9f, WordIDs::kitchen_ready_well, 1.1f, 0.75f},
               {1, WordIDs::kitchen_ready_perfect, 1.4f, 0.833f},
               {1.1f, WordIDs::kitchen_ready_overcooked, 1.1f, 0.917f},
               {1.17f, WordIDs::kitchen_ready_burnt, 0.5f, 0.975f},
               {1.5f, WordIDs::kitchen_ready_burnt, 0.5f, 1}};
  // Uses the defaults of the class, so changes to the content do not move the bands that are
  // expected here.
  KitchenCookingInfo info{KitchenSettings()};
  for (auto& c : cases) {
    KitchenCookingState state = info.GetState(c.readiness);
    EXPECT_EQ(state.Title, core::Ln::Get(c.title)) << c.readiness;
    EXPECT_EQ(state.Multiplier, c.multiplier) << c.readiness;
    EXPECT_NEAR(state.Progress, c.progress, 0.001f) << c.readiness;
  }

  KitchenOrder order("pizza", 100);
  // The product of the two floats lies a hair above 0.21. Times 100 it is exactly 21 as a float
  // but about 21.0000008 as a double, which rounding up would turn into 22.
  order.SetBonus({.multiplier = 0.15f * info.GetState(1).Multiplier});
  EXPECT_EQ(order.Bonus, 21);  // 22 in double precision
}

}  // namespace
}  // namespace minigames
