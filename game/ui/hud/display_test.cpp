// The display and its effects in the running game.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/testing/game_run.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/top_message.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/numbers.h"
#include "game/core/text/palette.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/property_present_rig.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/services/adverts/break_pause_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/driver.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"
#include "game/testing/street_watch.h"
#include "game/testing/walker.h"
#include "game/ui/effects/effects_screen.h"
#include "game/ui/effects/popup_text.h"
#include "game/ui/hud/hit_sides.h"
#include "game/ui/hud/low_health.h"
#include "game/ui/hud/status_views.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/stunt_data.h"

namespace ui {
namespace {

// Gives each test its own game, already at the street and one second further on. The helpers find
// elements by name in the running UI, so a test must let time run before it asks for what takes
// time to appear.
class DisplayTest : public testing::Test {
 protected:
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  DisplayTest() {
    game::test::WaitForStreet(run);
    run.Seconds(1);
  }
  static bool Shows(const char* name) { return engine::TheUi().FindElement(name); }
  template <class T>
  T& The(const char* name) {
    return *run.WaitForElement(name, 0).GetFirstBelow<T>(true);
  }
  std::string TextOf(const char* name) { return The<engine::Label>(name).Text(); }
  int LitStars() {
    int lit = 0;
    for (const char* star : {"Star1", "Star2", "Star3", "Star4", "Star5"})
      lit += The<engine::Image>(star).IsEnabled();
    return lit;
  }
  engine::test::GameRun run;
};

// Each key must open its window and Escape close it, first on foot and then in the same car, which
// is parked before the loop. Checking that the window is absent beforehand keeps one left open
// from passing for the next.
TEST(DisplayKeysTest, OneRowOpensTheBigWindowsOnFootAndAtTheWheel) {
  engine::test::GameRun run;
  game::test::SavedGame::Armed("items/smg").Store();
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  run.Seconds(1);
  auto press = [&](engine::Key key) {
    using Kind = engine::InputEvent::Kind;
    // Down and up are fed 0.1 s apart so that frames see the key held; with the pause after them
    // one press takes 0.9 s, time for a window to come or go.
    for (Kind kind : {Kind::KeyDown, Kind::KeyUp}) {
      engine::TheInput().Feed({.kind = kind, .key = key});
      run.Seconds(0.1);
    }
    run.Seconds(0.7);
  };
  engine::Node& car = driver.Park("units/marlin", walker.Feet() + engine::Vec3(4, 0, 0), 0);
  for (bool isDriving : {false, true}) {
    if (isDriving) {
      driver.PutBeside(car);
      ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
      run.Seconds(1);
    }
    using enum engine::Key;
    for (auto [key, window] : {std::pair(F1, "Shop/Head"),
                               {F2, "LevelRewards/Head"},
                               {F3, "Pass/Head"},
                               {F4, "Pass/Quests"},
                               {F5, "Progression/Head"},
                               {F7, "SkinPicker/Window"}}) {
      SCOPED_TRACE(std::string(window) + (isDriving ? " at the wheel" : " on foot"));
      EXPECT_FALSE(engine::TheUi().FindElement(window));
      press(key);
      EXPECT_TRUE(engine::TheUi().FindElement(window));
      press(Escape);
      EXPECT_FALSE(engine::TheUi().FindElement(window));
      EXPECT_EQ(engine::TheClock().TimeScale(), 1);
    }
  }
}

TEST_F(DisplayTest, ShowsMoneyHealthAndThePursuit) {
  state::InventoryMachine& inventory = *Game().InventoryMachine;
  int money = inventory.GetMoneyAmount();
  inventory.ChangeMoneyAmount(-5);
  // 25 off leaves the slider at 0.75, so full health is 100; the null attacker stands for harm
  // that nobody did.
  Game().PlayerHandler->GetHealthManager()->Damage(25, nullptr);
  run.Seconds(0.5);
  EXPECT_EQ(TextOf("Balances/Money"), std::to_string(money - 5));
  EXPECT_EQ(TextOf("Cash"), "-5");
  EXPECT_EQ(The<engine::Label>("Cash").color, core::Palette::ResourceNegativeColor);
  EXPECT_FLOAT_EQ(The<engine::Slider>("Status/Health").Value(), 0.75f);
  run.Seconds(0.6);
  EXPECT_FALSE(Shows("Cash"));

  auto sightFrom = [&](float east) {  // of the park's middle; it ends at 88
    Game().PlayerHandler->Teleport({east, 1, -40}, {});
    run.Seconds(0.1);
    return Shows("Sight") ? TextOf("Sight") : "";
  };
  auto goalHeight = [&] { return The<engine::Box>("Status/Mission").ScreenRect().Top(); };
  EXPECT_EQ(sightFrom(135), "");
  run.Seconds(0.1);
  // The goal's top is measured with no sight shown and again with one; equal values prove that the
  // sight's line does not push the goal about.
  const float goalBefore = goalHeight();
  EXPECT_EQ(sightFrom(41), "Park");
  run.Seconds(0.1);
  EXPECT_EQ(goalHeight(), goalBefore) << "the goal stands still";
  EXPECT_EQ(sightFrom(110), "Park · 29 m");
  EXPECT_EQ(sightFrom(135), "");
  scene::GameObjects::GetSceneObject<PlayerPointOfInterestView>()->SetSuppressed(true);
  EXPECT_EQ(sightFrom(41), "");

  state::GameMachine& machine = *Game().Machine;
  EXPECT_FALSE(Shows("Stars"));
  machine.Wanted();
  machine.IncrementWantedLevel(2);
  machine.EnterArrestZone();
  machine.UpdateArrestPercent(0.5f);
  EXPECT_EQ(LitStars(), 3);
  EXPECT_EQ(The<engine::Slider>("Arrest").Value(), 0.5f);
  machine.LeaveArrestZone();
  EXPECT_FALSE(Shows("Arrest"));
  run.Seconds(0.6);
  EXPECT_EQ(run.WaitForElement("Star3").LocalScale().x, 1) << "it has settled";
  machine.Vanish(false);
  run.Seconds(1);
  EXPECT_FALSE(Shows("Stars"));
  EXPECT_TRUE(Shows("Escaped"));
  run.Seconds(3);
  EXPECT_FALSE(Shows("Effects"));

  machine.Wanted();
  // Prepared twice but left once: the screen undoes its first hiding before it hides again, so the
  // single exit below is enough to make Pause answer.
  Game().EventMachine->FireRacePrepared();
  Game().EventMachine->FireRacePrepared();
  EXPECT_FALSE(machine.WantedState.IsActive() || Shows("Escaped")) << "a race is no escape";
  EXPECT_THROW(engine::TheUi().TapPoint("Pause"), engine::InvalidOperation);
  Game().EventMachine->FireRacesExited();
  run.Tap("Pause");
  run.WaitForElement("Settings/Close", 1);
}

TEST_F(DisplayTest, TheEdgeGlowsOnTheSideOfWhoeverHitsHim) {
  player::PlayerHandler& player = *Game().PlayerHandler;
  auto& sides = *scene::GameObjects::GetSceneObject<HitSides>();
  engine::Node& thug = engine::Node::Create("Thug");
  thug.AddComponent<scene::UnitDamageReceiver>();
  // Up cross the flat forward gives his right, so a sine of 1 means right and -1 means left.
  const engine::Vec3 right =
      engine::Vec3::Cross(engine::Vec3::Up(), player.GetDirection().Flat().Normalized());
  thug.SetPosition(player.GetPosition() + right * 2);
  player.GetHealthManager()->Damage(5, nullptr);
  EXPECT_TRUE(sides.Glows().empty()) << "a fall";
  player.GetHealthManager()->Damage(5, &thug);
  ASSERT_EQ(sides.Glows().size(), 1);
  EXPECT_NEAR(std::sin(sides.Glows()[0].angle), 1, 0.1f);
  // The attacker is moved without a second hit or a wait: the angle must come from where he stands
  // now, not from where he struck.
  thug.SetPosition(player.GetPosition() - right * 2);
  EXPECT_NEAR(std::sin(sides.Glows()[0].angle), -1, 0.1f);
  // Two seconds clear the first glow, as the end of the test shows; were it still there, the count
  // of 1 below would prove nothing.
  run.Seconds(2);
  engine::Node& bumper = engine::Node::Create("Bumper");
  bumper.AddComponent<scene::VirtualParent>().SetParent(&thug);
  player.GetHealthManager()->Damage(5, &bumper);
  EXPECT_EQ(sides.Glows().size(), 1) << "a car, by the copy that touches people";
  run.Seconds(2);
  EXPECT_TRUE(sides.Glows().empty());
}

TEST_F(DisplayTest, WhoeverIsNearlyDeadSeesItAndReadsWhereHeIsHealed) {
  player::HealthManager& health = *Game().PlayerHandler->GetHealthManager();
  auto& low = *scene::GameObjects::GetSceneObject<LowHealth>();
  std::string told;
  int tips = 0;
  Game().EventMachine->OnQuickMessageWithIcon.Add(
      [&](const std::string& text, auto&) { told = text, ++tips; });
  low.tipAgain = 2;
  // From 100 this leaves 40, which is not yet low; the next 20 leave 20, which is.
  health.Damage(60, nullptr);
  EXPECT_TRUE(!low.IsLow() && told.empty());
  health.Damage(20, nullptr);
  EXPECT_TRUE(low.IsLow());
  run.Seconds(1);
  EXPECT_NE(told.find("Hospital"), told.npos);
  // 8 s is four times the 2 set above, yet only one more tip may come: after the second they stop.
  run.Seconds(8);
  EXPECT_EQ(tips, 2) << "he knows by now";
  // Healing to 70 ends the low state, and the fall back to 20 begins a new one, in which tips are
  // given afresh: 2 becomes 3.
  health.Heal(50);
  EXPECT_FALSE(low.IsLow());
  run.Seconds(0.1);
  health.Damage(50, nullptr);
  run.Seconds(1);
  EXPECT_EQ(tips, 3);
}

TEST_F(DisplayTest, TheEdgesOfThePictureCalmDownAfterAHitThatLeavesHimNearlyDead) {
  auto& low = *scene::GameObjects::GetSceneObject<LowHealth>();
  auto strongest = [&] {
    float most = 0;
    // Takes the largest of 20 looks over 2 s, the first right after the hit. For the calm it must
    // be 0 in all of them, so a glow that only sinks to 0 for a moment fails.
    for (int i = 0; i < 20; ++i, run.Seconds(0.1)) most = std::max(most, low.EdgeStrength());
    return most;
  };
  Game().PlayerHandler->GetHealthManager()->Damage(80, nullptr);
  EXPECT_GT(strongest(), 0.5f);
  run.Seconds(6);
  EXPECT_EQ(strongest(), 0);
  EXPECT_TRUE(low.IsLow());
}

// Shows overlap on one canvas: a later title replaces an earlier one, while a message lives on
// beside it. The canvas may go off only when the last has ended, so the waits are chosen to look
// between the ends.
TEST_F(DisplayTest, ShowsOverlapAndTheLastOneSwitchesTheCanvasOff) {
  auto& effects = *Game().UIGameHandler->Get<EffectsScreen>();
  int money = Game().InventoryMachine->GetMoneyAmount();
  Game().Machine->Wanted();
  Game().Machine->Vanish(false);
  run.Seconds(0.2);
  Game().MissionsHandler->OnClosingEvent(0, {100, 3});
  run.Seconds(1);
  EXPECT_FALSE(Shows("Escaped")) << "it lies over the reward";
  // The messages come 1 s and 3 s after the title was asked for, so at 5 s the title is gone, the
  // second message still stands, and 1.5 s later nothing holds the canvas.
  Game().EventMachine->FireQuickMessage("first");
  run.Seconds(2);
  Game().EventMachine->FireQuickMessage("second");
  run.Seconds(2);
  EXPECT_FALSE(Shows("MissionWon"));
  EXPECT_EQ(run.WaitForElement("QuickMessages", 0).GetFirstBelow<engine::Label>()->Text(), "second");
  run.Seconds(1.5);
  EXPECT_FALSE(Shows("Effects"));
  EXPECT_EQ(Game().InventoryMachine->GetMoneyAmount(), money + 100) << "a mission pays once";

  // One callback adds 1 and the other 10, so the sum tells which ran: 10 at the end means that the
  // stopped arrest's callback did not.
  int calls = 0;
  Game().MissionsHandler->OnClosingEvent(2, {});
  run.Seconds(0.5);
  effects.BustedEffect([&] { ++calls; });
  run.Seconds(1);
  EXPECT_FALSE(Shows("MissionWon")) << "it lies under the arrest";
  run.Seconds(1);
  effects.StopFailedEffect();
  effects.DisableCanvas();
  effects.DisableCanvas();
  EXPECT_FALSE(Shows("Effects"));
  effects.KilledEffect([&] { calls += 10; });
  run.Seconds(3);
  EXPECT_EQ(calls, 0);
  run.Seconds(0.2);
  EXPECT_EQ(calls, 10);
  EXPECT_TRUE(Shows("Banner"));
  run.Seconds(2);
  EXPECT_TRUE(!Shows("Banner") && Shows("MissionWon")) << "its title had been cut short";
  run.Seconds(4);
  EXPECT_FALSE(Shows("Effects"));
}

TEST_F(DisplayTest, HintsComeOneAfterAnotherAndNoneTwice) {
  for (const char* hint : {"Your phone (P) brings your car", "Your phone (P) brings your car", "+20"})
    Game().EventMachine->FireQuickMessage(hint);
  // Shown twice, the sentence would still stand after 6 s; +20 there proves that its repeat was
  // dropped.
  run.Seconds(4);
  EXPECT_EQ(TextOf("QuickMessages"), "Your phone (P) brings your car") << "a sentence stays until it is read";
  run.Seconds(2);
  EXPECT_EQ(TextOf("QuickMessages"), "+20");
  run.Seconds(4);
  EXPECT_FALSE(Shows("Effects"));
}

TEST_F(DisplayTest, AWonRaceTellsTheTimeThatWasLeft) {
  Game().MissionsHandler->OnRaceWonEvent(17);
  run.Seconds(1);
  EXPECT_TRUE(Shows("MissionWon"));
  EXPECT_EQ(The<engine::Label>("MissionWon/RaceTime").Text(), "00:17 left");
}

TEST_F(DisplayTest, WhatComesBehindTheFullMapIsShownWhenItCloses) {
  run.Tap("MiniMap");
  run.Seconds(0.5);
  Game().Machine->Wanted();
  Game().Machine->Vanish(false);
  Game().EventMachine->FireQuickMessage("Escaped: +20");
  Game().InventoryMachine->ChangeMoneyAmount(20);
  // Both gains come while the map covers the display, so they are summed in one line: 20 + 5 = 25.
  Game().InventoryMachine->ChangeMoneyAmount(5);
  // Longer than these shows last in the open, where 5.5 s are enough for them to end; behind the
  // map their time must not run out.
  run.Seconds(6);
  run.Tap("CloseMap");
  run.Seconds(0.5);
  EXPECT_TRUE(Shows("Escaped"));
  EXPECT_EQ(TextOf("QuickMessages"), "Escaped: +20");
  EXPECT_EQ(TextOf("Cash"), "+25");
  run.Seconds(5);
  EXPECT_FALSE(Shows("Effects") || Shows("Cash"));
}

TEST_F(DisplayTest, AtTheTopOneMessageShowsAtATimeAndNoneIsLost) {
  state::EventMachine& events = *Game().EventMachine;
  events.FireRewardUnlockToast({.SubtitleText = "A hat"});
  run.Seconds(1);
  EXPECT_TRUE(Shows("Toast"));
  Game().MissionsHandler->OnClosingEvent(0, {100, 0});
  // Fired in this order, they must come out otherwise: the failure overtakes the waiting Gate
  // open, the repeat is dropped, notices go before the mission's title, and the toast, which had
  // already begun, returns last.
  for (const char* notice : {"Well parked!", "Well parked!", "Gate open"}) events.FireSuccessNotify(notice);
  events.FireFailNotify("Too late!");
  run.Seconds(0.5);
  std::string told;
  for (int i = 0; i < 150; ++i) {
    run.Seconds(0.1);
    std::vector<std::string> shown;
    const engine::Node* notices = engine::TheUi().FindElement("Notices");
    if (auto* notice = notices ? notices->GetFirstBelow<PopupText>() : nullptr)
      shown.push_back(notice->GetLabel().Text());
    for (const char* message : {"MissionWon/Title", "Toast"})
      if (Shows(message)) shown.push_back(message);
    EXPECT_LE(shown.size(), 1u) << i;
    // Writes a message down only when it differs from the last one written, so many looks at one
    // message give one entry, while a return after another would give a second.
    if (!shown.empty() && !told.ends_with(shown[0] + "; ")) told += shown[0] + "; ";
  }
  EXPECT_EQ(told, "Well parked!; Too late!; Gate open; MissionWon/Title; Toast; ");
}

TEST_F(DisplayTest, TheSignOfAnAdvertNeitherLiesOnAnOrderNorCountsBehindIt) {
  engine::Node& order = engine::make::Screen("Order")
                            .With(engine::make::Panel("Card", "panel")
                                      .Size(400, 200)
                                      .Component<core::TopMessage>(core::TopRank::Order))
                            .Build();
  run.Seconds(0.1);
  bool hasCome = false;
  // Finding the sign is not enough, since it may exist while it is kept out of sight; IsSeen
  // decides.
  auto isSeen = [] {
    const engine::Node* sign = engine::TheUi().FindElement("BreakSign");
    return sign && core::IsSeen(sign);
  };
  core::ProviderContainer::Instance->BreakPauseProvider->Run([&] { hasCome = true; });
  // The 5 s behind the order equal the 1 + 4 s that suffice after it has gone. That the advert has
  // not come by then shows that its countdown waited.
  run.Seconds(5);
  EXPECT_FALSE(hasCome || isSeen());
  order.Destroy();
  run.Seconds(1);
  EXPECT_TRUE(isSeen());
  run.Seconds(4);
  EXPECT_TRUE(hasCome);
}

TEST_F(DisplayTest, TheTitleOfANewHomeTakesTurnsWithTheOthers) {
  Game().MissionsHandler->OnClosingEvent(0, {100, 0});
  run.Seconds(0.5);
  scene::GameObjects::GetSceneObject<player::PropertyPresentRig>()->Present();
  run.Seconds(0.5);
  EXPECT_TRUE(Shows("Property/Title") && !Shows("MissionWon"));
  run.Seconds(4);
  EXPECT_TRUE(!Shows("Property/Title") && Shows("MissionWon"));
}

TEST_F(DisplayTest, ArrestRewardsAndTitleComeOneAfterTheOther) {
  Game().MissionsHandler->OnClosingEvent(0, {100, 0});
  Game().EventMachine->FireOrderComplete({.MiniGameType = core::MiniGameType::Taxi, .Price = 77, .Stars = 2});
  Game().Machine->Wanted();
  Game().Machine->Arrest();
  // Three things are due at once. The arrest goes first, the order's rewards wait until he has
  // paid and the picture has cleared, and the mission's title waits for Continue to be tapped.
  run.Seconds(1.5);
  EXPECT_TRUE(Shows("Banner") && !Shows("Continue") && !Shows("MissionWon"));
  run.Tap("ToPrison");
  run.Tap("Pay");
  run.WaitForElement("Continue", 15);
  EXPECT_FALSE(Game().UIGameHandler->IsFaded() || Shows("MissionWon"));
  run.Tap("Continue");
  run.WaitForElement("MissionWon", 3);
}

TEST_F(DisplayTest, AJourneyThatBeginsAsRewardsComeIsNoTrap) {
  Game().EventMachine->FireOrderComplete({.MiniGameType = core::MiniGameType::Taxi, .Price = 77, .Stars = 2});
  run.Seconds(0.6);
  // The journey starts 0.6 s into the rewards. Continue must still answer, and the clock must run
  // at full speed after it, or the player would be stuck.
  Game().EventMachine->FirePlayerFastTravel(Game().PlayerHandler->GetPosition(), {}, "test");
  run.Tap("Continue");
  run.Seconds(0.5);
  EXPECT_EQ(engine::TheClock().TimeScale(), 1);
}

TEST_F(DisplayTest, HePaysHisBailAndTheNextTimeMustEscape) {
  std::string reports;
  Game().EventMachine->OnImprisonment.Add([&](const std::string& place, int fee, int money) {
    reports += place + " " + std::to_string(fee) + "/" + std::to_string(money) + " ";
  });
  auto arrest = [&] {
    Game().Machine->Wanted();
    Game().Machine->Arrest();
    run.Seconds(0.5);
    EXPECT_FALSE(Shows("Respawn")) << "no advert is ready";
    run.Tap("ToPrison");
    run.WaitForElement("WayOut");
    run.Seconds(0.3);
  };
  // He starts with 250: 150 go here, which leaves the 100 that the first report names, and the
  // bail of 100 takes him to 0.
  Game().InventoryMachine->ChangeMoneyAmount(-150);
  arrest();
  EXPECT_EQ(TextOf("Price"), "100");
  EXPECT_FALSE(Shows("Escape") || Shows("Superpower"));
  run.Tap("Pay");
  run.WaitForElement("Cash", 10);
  EXPECT_EQ(TextOf("Cash"), "-100");
  run.Seconds(1);
  EXPECT_EQ(TextOf("Balances/Money"), "0");

  arrest();
  // With nothing left against a fee of 50 he cannot pay: the price changes its color, Pay gives a
  // notice and brings up the shop, and Escape leaves him with 0.3 of his health.
  EXPECT_NE(The<engine::Label>("Price").color, engine::Color()) << "it flashes";
  run.Tap("Pay");
  EXPECT_EQ(TextOf("Notices"), "Not enough money");
  run.Seconds(1);
  run.Tap("Close");  // the shop, which sells some
  run.Tap("Escape");
  run.Seconds(3);
  EXPECT_FLOAT_EQ(The<engine::Slider>("Status/Health").Value(), 0.3f);
  EXPECT_EQ(reports, "prison 100/100 prison 50/0 prison 50/0 ") << "once more behind the shop";
}

TEST_F(DisplayTest, InACarItShowsTheCarsBarsAndPaysEachComboOnce) {
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  engine::Node& car = driver.Park("units/marlin", {15, walker.Feet().y, -2}, 90);
  run.Seconds(0.5);
  driver.PutBeside(car);
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  auto& health = car.Require<scene::IDamage>();
  health.DoDamage(30, nullptr, false);
  run.Seconds(0.3);
  EXPECT_EQ(TextOf("VehicleHealth"), core::Number(health.GetHealth()));
  EXPECT_LT(The<engine::Slider>("VehicleHealth").Value(), 1);
  EXPECT_EQ(The<engine::Slider>("NitroBar").Value(),
            driver.Vehicle()->GetTachometer()->GetPowerShift() / 100);

  auto& stunts = *Game().Find<vehicles::PlayerVehicleStuntsObserver>();
  int money = Game().InventoryMachine->GetMoneyAmount();
  // 400.2 is shown rounded up as 401, and the total is taken from the rounded number: 401 x 3 =
  // 1,203, where 400.2 x 3 would give 1,200.6.
  vehicles::StuntData jump{"Jump", 400.2f, 3};
  stunts.OnStartedEvent();
  // A second start within a combo opens no second one, so the 9000 that arrive after the first
  // completion are ignored.
  stunts.OnStartedEvent();
  stunts.OnUpdatedEvent(jump);
  EXPECT_EQ(TextOf("Stunts/Score"), "401 x 3");
  stunts.OnCompleteEvent(jump);
  stunts.OnCompleteEvent({"Dropped", 9000, 1});
  EXPECT_EQ(TextOf("Stunts/Score"), "1,203");
  run.Seconds(2);
  stunts.OnStartedEvent();
  stunts.OnCanceledEvent();
  run.Seconds(2);
  stunts.OnStartedEvent();
  stunts.OnCompleteEvent({"Drift", 240, 1});
  run.Seconds(2);
  // 1,203 points pay 50 and 240 pay 10; the canceled combo and the 9000 pay nothing.
  EXPECT_EQ(Game().InventoryMachine->GetMoneyAmount(), money + 50 + 10);

  ASSERT_TRUE(driver.GetOut()) << driver.Where();
  EXPECT_FALSE(Shows("VehicleHealth") || Shows("NitroBar"));
}

TEST_F(DisplayTest, ATitleWaitsWhileTheMapIsOpenAndAnEscapeThatWinsTheMissionHasNone) {
  Game().MissionsHandler->OnClosingEvent(0, {100, 0});
  run.Seconds(0.4);
  run.Tap("MiniMap");
  // 8 s is longer than a title lasts, so MissionWon after the map closes proves that it waited or
  // began anew.
  run.Seconds(8);
  run.Tap("CloseMap");
  run.Seconds(0.7);
  EXPECT_TRUE(Shows("MissionWon"));
  run.Seconds(6);

  run.Tap("MiniMap");
  Game().Machine->Wanted();
  Game().Machine->Vanish(false);
  // Escape and victory both happen behind the map; alone the escape would be told afterwards, but
  // the mission won right after it takes its place.
  Game().MissionsHandler->OnClosingEvent(0, {100, 0});
  run.Seconds(1);
  run.Tap("CloseMap");
  run.Seconds(0.7);
  EXPECT_TRUE(Shows("MissionWon") && !Shows("Escaped"));
}

}  // namespace
}  // namespace ui
