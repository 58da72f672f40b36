#include "game/ui/inventory_display.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/state/inventory/inventory_fixture.h"

namespace ui {
namespace {

void BuildEntry(engine::Node& node) {
  node.AddComponent<engine::Button>();
  engine::Node::Create("icon", &node).AddComponent<engine::Image>();
  engine::Node::Create("label", &node).AddComponent<engine::Label>();
}
ENGINE_TEMPLATE("TestInventoryEntry", BuildEntry);

using state::InventoryFixture;

TEST_F(InventoryFixture, TheInventoryPanelListsWhatThePlayerHolds) {
  engine::Node& list = engine::Node::Create("list");
  engine::Node::Build("display", nullptr, [&](engine::Node& node) {
    auto& display = node.AddComponent<InventoryDisplay>();
    display.inventory = &inventory;
    display.entryTemplate = engine::TheContent().Find<engine::Template>("TestInventoryEntry");
    display.displayContentHolder = list;
    display.Init(nullptr, nullptr, &machine);
  });
  auto label = [&](int entry) { return list.Child(entry).Child(1).Require<engine::Label>().Text(); };
  machine.AddItem(&grenades, 12);
  machine.AddItem(&pistol, 1);
  EXPECT_EQ(label(0), "x12");
  EXPECT_EQ(label(1), "");
  machine.AddItem(&grenades, -2);
  EXPECT_EQ(label(0), "x10");

  const state::ItemObject* taken = nullptr;
  inventory.OnShow.Add([&](state::ItemObject* item) { taken = item; });
  list.Child(1).Require<engine::Button>().Click();
  EXPECT_EQ(taken, &pistol);

  machine.AddItem(&grenades, -10);
  Pass(0.1);
  EXPECT_EQ(list.ChildCount(), 1);
}

}  // namespace
}  // namespace ui
