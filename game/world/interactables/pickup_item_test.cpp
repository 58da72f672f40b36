/*
 * Tests pick-ups against a real inventory and save machine. The fixture puts a small registry and
 * a game handler into the global instances that PickupItem reads, and Lay makes pick-ups that the
 * tests then take by calling Interact. They check what is left lying, what the inventory holds and
 * what is written.
 */
#include "game/world/interactables/pickup_item.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/events_settings.h"
#include "game/state/inventory/inventory_fixture.h"
#include "game/state/saved_game/save_machine.h"

namespace world {
namespace {

// In a registry that has only what a pick-up needs.
struct PickupItemTest : state::InventoryFixture {
  PickupItemTest() {
    // Has to be there before the first Lay, because a pick-up fetches its save machine from the
    // registry in OnCreated.
    core::ProviderContainer::Instance =
        &engine::Node::Create("registry").AddComponent<core::ProviderContainer>();
    core::ProviderContainer::Instance->SaveMachine = &save;
    game.EventMachine = &events;
    scene::GamePlayHandler::Instance = &game;
  }
  ~PickupItemTest() override {
    // Both globals point to things of this one test and must not outlive it.
    core::ProviderContainer::Instance = nullptr;
    scene::GamePlayHandler::Instance = nullptr;
  }
  PickupItem& Lay(state::ItemObject& item, int pickAmount, int totalAmount,
                  state::ItemObject* mark = nullptr) {
    // The fields are filled while the node is being built, since OnEnabled already looks at the
    // mark and the inventory.
    engine::Node& node = engine::Node::Build("pickup", nullptr, [&](engine::Node& made) {
      auto& pickup = made.AddComponent<PickupItem>();
      pickup.playerInventory = &inventory;
      pickup.item = &item;
      pickup.pickupItem = mark;
      pickup.SetPickAmount(pickAmount);
      pickup.SetTotalAmount(totalAmount);
    });
    return node.Require<PickupItem>();
  }
  scene::GamePlayHandler game;  // in no scene, so it builds nothing
  state::EventMachine events{*engine::TheContent().Find<state::EventsSettings>("events/settings")};
  state::SaveMachine save;
  // Declared after `save`, whose storage it takes when it is constructed.
  state::InventoryMachine saved{*save.InventoryStorage, &settings};
};

TEST_F(PickupItemTest, GivesWhatIsLeftAndIsWritten) {
  std::vector<int> picked;
  events.OnItemPicked.Add([&](state::ItemObject*, int amount) { picked.push_back(amount); });
  PickupItem& coins = Lay(money, 5, 8);
  coins.Interact();
  // 3 of the 8 are still there, so it stays visible.
  EXPECT_TRUE(coins.GetNode().IsActive());
  coins.Interact();
  EXPECT_FALSE(coins.GetNode().IsActive());
  EXPECT_EQ(picked, std::vector({5, 3}));
  EXPECT_EQ(Amount(money), 8);
  // The flush was only requested, so time has to pass before the stored text can be looked at.
  Pass(1.5);
  EXPECT_NE(Stored("inventory.storage").find(R"("m_Values":[8])"), std::string::npos);
}

TEST_F(PickupItemTest, MarkedOnesAreGoneForGood) {
  Lay(grenades, 1, 1, &noAds).Interact();
  EXPECT_TRUE(machine.HasPersistentItem(&noAds));
  // Another pick-up with the same mark hides as soon as it is laid, without being touched.
  EXPECT_FALSE(Lay(grenades, 1, 1, &noAds).GetNode().IsActive());
  // Both lie there before either is taken and neither has a mark, so only the check in Interact
  // can hold back the second.
  PickupItem& weapon = Lay(pistol, 1, 1);
  PickupItem& second = Lay(pistol, 1, 1);
  weapon.Interact();
  second.Interact();
  EXPECT_TRUE(second.GetNode().IsActive());  // one is enough
}

}  // namespace
}  // namespace world
