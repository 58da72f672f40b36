// What has no room beside each other on a screen of 4:3, or hardly any on a long phone.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/box.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/ui.h"
#include "game/core/screens/advert_room.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/rampage/gangs/rampage_rewards_screen_handler.h"
#include "game/player/health/player_health.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/gang_fight.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/ui/menus/counter_menus.h"
#include "game/ui/menus/mini_game_interaction_menu.h"
#include "game/ui/menus/small_menus.h"
#include "game/ui/menus/stand_ins.h"
#include "game/ui/menus/vacancies_interaction_menu.h"

namespace ui {
namespace {

class TabletTest : public testing::Test {
 protected:
  explicit TabletTest(int width = 1440)
      : run([width](engine::EngineOptions& options) { options.width = width, options.height = 1080; }) {
    game::test::SavedGame save = game::test::SavedGame::Rich();
    save.items["items/pistol"] = 1, save.items["items/ammo_light"] = 100;
    save.held = "items/pistol";
    save.Store();
    shooter.emplace(run);
    adverts.emplace();
    run.Seconds(1);
  }
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  engine::Rect Place(const char* element) {
    return run.WaitForElement(element, 2).Require<engine::Box>().ScreenRect();
  }
  void ExpectApart(const char* one, const char* other) {
    const engine::Rect a = Place(one), b = Place(other);
    EXPECT_TRUE(a.Right() <= b.x || b.Right() <= a.x || a.Top() <= b.y || b.Top() <= a.y)
        << one << " and " << other << ": " << a.x << " to " << a.Right() << ", " << b.x << " to "
        << b.Right();
  }

  engine::test::GameRun run;
  std::optional<game::test::Shooter> shooter;
  std::optional<game::test::FakeAdverts> adverts;

  void ExpectMenusApart() {
    using namespace stand_ins;
    shooter->Fire();
    Game().UIManager->menus.clear();  // or it shuts them, since he looks at nothing
    auto expectRoom = [&]<class Thing>(AbstractInteractionMenuUi* menu, const std::string& name, Thing*) {
      LookAt<Thing>(*menu);
      run.Seconds(0.5);
      ExpectApart((name + "/Window").c_str(), "Reload");
      ExpectApart((name + "/Window").c_str(), "Status/Mission");
      menu->Hide();
      run.Seconds(0.5);
    };
    using scene::GameObjects;
    expectRoom(GameObjects::GetSceneObject<FoodShopInteractionMenu>(), "FoodMenu", (FoodStall*)nullptr);
    expectRoom(GameObjects::GetSceneObject<MiniGameInteractionMenu>(), "JobMenu", (Job*)nullptr);
    expectRoom(GameObjects::GetSceneObject<VacanciesInteractionMenu>(), "JobBoard", (Board*)nullptr);
  }
};

struct PhoneMenusTest : TabletTest {
  PhoneMenusTest() : TabletTest(2400) {}
};

TEST_F(TabletTest, WhoReloadsAtACounterBuysNothing) {
  shooter->Fire();
  shooter->PutAt({55.5f, 0.1f, 10.9f}, 0);
  run.WaitForElement("Buy", 5);
  run.Seconds(0.5);
  const int money = Game().InventoryMachine->GetMoneyAmount();
  ExpectApart("ShopMenu/Window", "Reload");
  run.Tap("Reload");
  EXPECT_EQ(Game().InventoryMachine->GetMoneyAmount(), money);
}

TEST_F(TabletTest, NoMenuOfJobsOrFoodLiesOnReloadOrTheMission) { ExpectMenusApart(); }
TEST_F(PhoneMenusTest, NoMenuOfJobsOrFoodLiesOnReloadOrTheMission) { ExpectMenusApart(); }

TEST_F(TabletTest, AThumbReachesWhatIsPressedInTheStreet) {
  constexpr float kReach = 45;  // mm from the nearer side
  auto expectNear = [&](const char* button) {
    const engine::Rect at = Place(button);
    const float away = std::min(at.x, engine::TheUi().ScreenSize().x - at.Right()) / engine::Millimetre();
    EXPECT_LE(away, kReach) << button;
  };
  shooter->Fire();
  for (const char* button : {"Fire", "Reload", "Crouch"}) expectNear(button);
  Game().UIManager->menus.clear();
  auto& menu = *scene::GameObjects::GetSceneObject<SimpleInteractionMenu>();
  stand_ins::LookAt<stand_ins::Lever>(menu);
  run.Seconds(0.5);
  expectNear("Use");
  menu.Hide();
  shooter.reset();
  game::test::JobShift shift(run);
  ASSERT_TRUE(shift.Take("units/ambulance")) << shift.driver.Where();
  for (const char* button : {"AcceptCall", "RejectCall", "Reverse", "Siren", "Camera", "Reset"})
    expectNear(button);
}

TEST_F(TabletTest, AnAdvertPushesNothingOntoTheMission) {
  Game().SaveMachine->AdvertsStorage->GetData().bannerCooldown = engine::TheClock().UnixSeconds() - 5000;
  core::ProviderContainer::Instance->AdvertsProvider->UpdateConfigDependencies();
  ASSERT_TRUE(Game().RentProvider->TryRentWeapon(*engine::TheContent().Find<state::ItemObject>("items/smg"),
                                                 60, {}, {}, false));
  adverts->Watch();
  run.Seconds(8);  // a toast tells of it
  ASSERT_GT(core::AdvertRoom::Pixels, 0);
  EXPECT_LE(Place("Rents/Rent").Top(), 1080 - core::AdvertRoom::Pixels);
  for (bool canGo : {false, true}) {
    state::RewardUnlockToastData toast{.HeadlineText = "New in your phone",
                                       .SubtitleText = "Submachine gun",
                                       .GoButtonText = "Show",
                                       .DisplayDuration = 2};
    if (canGo) toast.OnGoClicked = [] {};
    Game().EventMachine->FireRewardUnlockToast(toast);
    run.Seconds(1);
    ExpectApart("Toast", "Status/Mission");
    ExpectApart("Toast", "HeldItem");
    run.Seconds(2);
  }
}

TEST_F(TabletTest, WhoMeetsAGangCanChangeHisWeapon) {
  game::test::GangFight fight(run, *shooter);
  fight.GoNear();
  shooter->PutAt(Game().Find<minigames::RampageRewardsScreenHandler>()->GetNearestRampage()->Position(), 0);
  run.WaitForElement("GangNews", 3);
  run.Seconds(0.5);
  ExpectApart("GangNews", "HeldItem");
  ExpectApart("GangNews", "Radar");
  ExpectApart("Gang", "HeldItem");
  ExpectApart("Gang", "Radar");
}

TEST_F(TabletTest, ARacerIsOfferedNoPatterns) {
  run.WaitForElement("SkinButton", 2);
  run.Tap("SkinButton");
  run.WaitForElement("SkinPicker/Window", 1);
  Game().EventMachine->FireRacePrepared();
  run.Seconds(0.5);
  for (const char* part : {"SkinPicker/Window", "SkinButton"})
    EXPECT_FALSE(engine::TheUi().FindElement(part)) << part;
  Game().EventMachine->FireRacesExited();
  run.WaitForElement("SkinButton", 1);
}

}  // namespace
}  // namespace ui
