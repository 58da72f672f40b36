#include <gtest/gtest.h>

#include "game/player/hud/ui_manager.h"
#include "game/ui/menus/small_menus.h"
#include "game/weapons/range_fixture.h"
#include "game/world/interactables/menu_entries.h"

namespace player {
namespace {

using engine::Node;
using engine::Vec3;
using weapons::test::Range;

struct Bell : engine::Component, world::ISimpleInteraction {
  int rung = 0;
  std::string GetButtonText() const override { return "Ring"; }
  void Interact() override { ++rung; }
};

TEST(InteractionMenusTest, OpenWhileHeLooksAtAThingWithinReach) {
  Range range;
  auto& menu = *scene::GameObjects::GetSceneObjects<ui::SimpleInteractionMenu>().at(0);
  int shown = 0;
  Range::Scene().UIManager->OnShowInteractableMenu.Add([&](world::IMenuInteractable&) { ++shown; });
  Node& thing = Range::Block({0, 1.5f, 8}, {1, 3, 1});
  thing.AddComponent<world::InteractiveMenu>(core::MenuType::SimpleInteraction);
  Bell& bell = thing.AddComponent<Bell>();
  range.game.Seconds(0.2);
  EXPECT_FALSE(menu.IsVisible());

  thing.SetPosition(thing.Position() - Vec3(0, 0, 6));
  range.game.Seconds(1);
  ASSERT_TRUE(menu.GetNode().IsActive());
  EXPECT_EQ(shown, 1);
  range.game.Tap("Use");
  range.game.Seconds(0.1);
  EXPECT_EQ(bell.rung, 1);

  thing.Destroy();
  range.game.Seconds(menu.HideDelay() + 0.1);
  EXPECT_FALSE(menu.IsVisible());
}

}  // namespace
}  // namespace player
