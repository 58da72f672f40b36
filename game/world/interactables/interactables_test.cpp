// The rules of things to use, each by itself.

#include <gtest/gtest.h>

#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/inventory_fixture.h"
#include "game/world/interactables/entries/fast_travel_interaction.h"
#include "game/world/interactables/mechanisms/interactive_button.h"
#include "game/world/interactables/mechanisms/interactive_door.h"
#include "game/world/interactables/mechanisms/shuttles.h"
#include "game/world/interactables/pickups/interactive_product_item_pickup.h"
#include "game/world/interactables/pickups/mission_pickup.h"
#include "game/world/interactables/scene_events.h"

namespace world {
namespace {

using engine::Node;
using engine::Vec3;

class InteractablesTest : public state::InventoryFixture {
 protected:
  // Steps of 10 ms. The bound of 0.001 instead of 0 absorbs rounding in the repeated subtraction,
  // so that Run(0.3) makes 30 frames and not one more.
  void Run(double seconds) {
    for (; seconds > 0.001; seconds -= 0.01) _engine.Frame(0.01);
  }
  template <class T, class... Args>
  T& Make(Args&&... args) {
    // Each thing gets a node of its own, so moving or switching off one does not touch another.
    return Node::Create("Thing").AddComponent<T>(std::forward<Args>(args)...);
  }
};

TEST_F(InteractablesTest, AnItemEventHearsOnlyWhatIsOwned) {
  int raised = 0;
  auto& none = Make<ItemCollectionEvent>(inventory, &pistol, ItemAmountComparator::Equals, 0);
  none.collected.Add([&] { ++raised; });
  // The pistol is only lent here, so its going back to none must not count as reaching 0.
  inventory.AddItemTemporary(&pistol, 1);
  inventory.RemoveItemTemporary(&pistol);
  EXPECT_EQ(raised, 0);
  inventory.AddItem(&pistol, 1);
  inventory.RemoveAnyItem(&pistol);
  EXPECT_EQ(raised, 1);

  raised = 0;
  auto& rich = Make<ItemCollectionEvent>(inventory, &money, ItemAmountComparator::Great, 10);
  rich.collected.Add([&] { ++raised; });
  // From an empty purse the sums are 10, 11 and 12: 10 is not greater than 10, 11 raises the
  // event, and 12 stays silent because it has been raised already.
  for (int amount : {10, 1, 1}) inventory.AddItem(&money, amount);
  EXPECT_EQ(raised, 1);
  // Setting the item, even the same one, arms the event again and checks at once; 12 is still
  // enough.
  rich.SetItem(&money);
  EXPECT_EQ(raised, 2);
  rich.eventTriggerType = EventTriggerType::Repeat;
  // The money added while the event is off and the switching on raise it once between them.
  rich.SetEnabled(false);
  inventory.AddItem(&money, 1);
  rich.SetEnabled(true);
  EXPECT_EQ(raised, 3);
}

TEST_F(InteractablesTest, AButtonIsDeafWhileItMovesAndAGateTurnsBackOnItsWay) {
  auto& gate = Make<InteractiveGate>(Vec3(3, 0, 0));
  auto& button = Make<InteractiveButton>();
  int pushes = 0;
  button.onTriggerPush.Add([&] { ++pushes, gate.Interact(); });
  // This push is the only one that counts. Those after 0.2 s and 0.5 s fall while the button still
  // moves, and by 0.8 s it is back at rest.
  button.Interact();
  Run(0.2);
  button.Interact();
  Run(0.3);
  button.Interact();  // on its way out
  Run(0.3);
  EXPECT_EQ(pushes, 1);
  EXPECT_EQ(button.GetNode().Position(), Vec3());

  // After the same 0.8 s the gate is a little over half of its 3 m along.
  float halfway = gate.GetNode().Position().x;
  EXPECT_NEAR(halfway, 1.6f, 0.4f);
  button.Interact();
  Run(0.2);
  // Still near the same place, so the gate has turned round where it was instead of jumping to
  // either end.
  EXPECT_NEAR(gate.GetNode().Position().x, halfway, 0.2f);
  Run(1.5);
  EXPECT_EQ(gate.GetNode().Position(), Vec3());
}

TEST_F(InteractablesTest, ASwingingDoorStopsNobodyAndYieldsOnlyToForce) {
  Node& node = Node::Create("Door");
  node.SetRotation(engine::Quat::Yaw(130));
  auto& leaf = node.AddComponent<engine::BoxCollider>();
  auto& obstacle = node.AddComponent<engine::NavObstacle>();
  // The node is off while the door is added, so doorOpen is set before the door is first enabled.
  // The yaw of 130 is thus the open one, and closed is 30.
  node.SetActive(false);
  auto& door = node.AddComponent<InteractiveDoor>();
  door.doorOpen = true;
  node.SetActive(true);
  auto isAt = [&](float yaw) { return Vec3::Angle(node.Forward(), engine::Quat::Yaw(yaw).Forward()) < 0.1f; };

  door.CloseDoorForceless();
  Run(0.1);
  EXPECT_FALSE(leaf.IsEnabled());
  // The door is still swinging shut, so this request without force is ignored and it ends closed
  // at 30.
  door.SetStateForceless(true);
  Run(0.3);
  EXPECT_TRUE(isAt(30) && leaf.IsEnabled() && !door.IsOpened() && !obstacle.carves);

  door.Interact();
  Run(0.1);
  // With force the opening swing is cut short after 0.1 s and the door goes back to 30.
  door.SetState(false, true);
  Run(0.4);
  EXPECT_TRUE(isAt(30) && leaf.IsEnabled() && !obstacle.carves)
      << "the swing that was cut short must not go on";
  door.SetStateForceless(true);
  // Two frames are enough here: a door at rest obeys the forceless call and is at 130 almost at
  // once. Only now does the obstacle carve.
  Run(0.02);
  EXPECT_TRUE(isAt(130) && obstacle.carves);
}

TEST_F(InteractablesTest, AMissionPickupComesBackWhenItsItemIsTaken) {
  auto& pickup = Make<MissionPickup>(inventory, noAds);
  pickup.inventoryItem = &grenades;
  pickup.inventoryItemAmount = 3;
  pickup.Interact();
  // The second use must add nothing, so the grenades stay at 3 and not 6.
  pickup.Interact();
  EXPECT_EQ(Amount(grenades), 3);
  EXPECT_FALSE(pickup.IsActive());
  // The pickup follows the marker item: it returns when the marker is taken away, and goes again
  // when the marker is loaded.
  inventory.RemoveAnyItem(&noAds);
  EXPECT_TRUE(pickup.IsActive());
  inventory.LoadItem(&noAds, 1);
  EXPECT_FALSE(pickup.IsActive());
}

TEST_F(InteractablesTest, ALentMarkerTakesAPresentAwayButNoChest) {
  shop::GiftPickupItem pickup;
  pickup.item = &noAds;
  inventory.AddItemTemporary(&noAds, 1);
  auto& chest = Make<InteractiveGiftPickup>(inventory, pickup);
  // For the chest a lent marker is not enough, while the trigger in the next line takes it as
  // received.
  EXPECT_FALSE(chest.IsReceived());
  EXPECT_TRUE(Make<InteractiveGiftPickupTrigger>(inventory, pickup).IsReceived());
  inventory.Clear(false);
  inventory.LoadItem(&noAds, 1);
  // The same chest now answers differently, so it goes by the inventory and not by an answer kept
  // from before.
  EXPECT_TRUE(chest.IsReceived());
}

TEST_F(InteractablesTest, AWeaponsCardCountsItsAmmunitionAndTheMarkerHasNone) {
  state::AmmunitionObject rounds;
  rounds.type = state::ItemType::Ammunition;
  state::WeaponObject mine, bat;
  mine.ammunitionType = &rounds;
  shop::GiftDayItem gift;
  gift.items = {{&rounds, 5}, {&mine, 1}, {&noAds, 1}, {&bat, 1}, {&money, 2000}};
  shop::GiftPickupItem pickup;
  pickup.item = &noAds, pickup.gift = &gift;
  using Cards = std::vector<InteractiveProductItemPickup::Card>;
  // The mine's card shows 1 + 5 = 6, and its rounds get no card although they come first in the
  // gift. The marker is left out, and the rest keep their order.
  EXPECT_EQ(InteractiveProductItemPickup::CardsOf(pickup), (Cards{{&mine, 6}, {&bat, 1}, {&money, 2000}}));
}

TEST_F(InteractablesTest, FastTravelIsOfferedOnceForEachDestination) {
  auto& travel = Make<FastTravelInteraction>();
  travel.SetFastTravelDestination({5, 0, 5}, {}, "m1");
  travel.Interact();
  // Giving the destination already used does not renew the offer, even when the menu is told to be
  // visible; a new one does.
  travel.SetFastTravelDestination({5, 0, 5}, {}, "m1");
  travel.SetVisible(true);
  EXPECT_FALSE(travel.IsVisible());
  travel.SetFastTravelDestination({9, 0, 5}, {}, "m2");
  travel.SetVisible(true);
  EXPECT_TRUE(travel.IsVisible());
}

}  // namespace
}  // namespace world
