/*
 * Plays the weapons much as a player does, on a Range that gives a shooter a weapon or a saved
 * inventory, sets up targets and lets game time pass. Presses go through the buttons on the screen
 * or the input manager; results are read from the magazine, the HUD, the health of the target and
 * the camera. Steps within a test build on one another, so a shorter wait can change what later
 * lines see. The last test needs no game and sorts bare items.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pictures/sprite.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/player_input_manager.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/fake_adverts.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/weapon_category_order.h"
#include "game/weapons/range_fixture.h"
#include "game/weapons/view/held_item_data.h"

namespace weapons::test {
namespace {

bool IsShown(const char* element) { return engine::TheUi().FindElement(element) != nullptr; }
// The text reads magazine/inventory: "12/13" is 25 rounds.
std::string AmmunitionText() { return Range::Scene().UIManager->FPItemInfoUI->totalAmmunition->Text(); }

TEST(Weapons, EachIsPickedByTouchSpendsOneRoundAndDoesItsHarm) {
  Range range;
  const auto& all = engine::TheContent().Find<HandsData>("weapons/hands")->items;
  // A weapon added to the hands or taken from them has to be counted here too.
  ASSERT_EQ(all.size(), 23u);
  for (const HeldItemData& data : all) {
    SCOPED_TRACE(data.model);
    range.shooter->Pick(data.item->Key());
    bool isLobbed = data.model.ends_with("mine") || data.model.ends_with("grenade") ||
                    data.model == "zombie_capsule" || data.model == "balloon_gun";
    // Melee must reach its target, and what is lobbed comes down early, so the distance follows
    // the kind. The target is 8 by 8, which forgives a rough aim.
    float distance = data.kind == HeldKind::Melee ? 1.4f : isLobbed ? 5 : 15;
    auto& target = Range::Target({0, 2, distance}, {8, 8, 0.5f});
    int rounds = range.shooter->Rounds();
    range.shooter->Fire();
    range.game.Seconds(data.model == "grenade" ? 3.4 : 1.3);
    // The second press sets off the mine that the first one threw. It must cost no round: the
    // difference below stays 1.
    if (data.model == "remote_mine") range.shooter->Fire(0.5);

    EXPECT_EQ(rounds - range.shooter->Rounds(), data.kind == HeldKind::Melee ? 0 : 1);
    // Those that are only for people have tests of their own.
    bool harms =
        (!isLobbed && data.model != "pumpkin") || data.model == "grenade" || data.model == "remote_mine";
    EXPECT_EQ(target.GetHealthPercent() < 1, harms);
    // A target left standing at 1.4 would cover the next one at 15.
    target.GetNode().Destroy();
  }
}

TEST(Weapons, TheFireButtonShowsWhatItDoes) {
  Range range;
  // The first pair fixes the type, which the bare braces after it take on.
  for (auto [weapon, icon] : {std::pair("bat", "punch"), {"pistol", "weapons/shoot"}, {"grenade", "throw"}}) {
    range.Take(weapon);
    const auto& button = engine::TheUi().FindElement("Fire")->Require<engine::HoldButton>();
    EXPECT_EQ(button.icon->GetSprite(), engine::FindSprite(icon)) << weapon;
  }
}

TEST(Weapons, APistolKeepsItsPaceAndItsReloadTimeAtAnyFrameRate) {
  Range range("pistol");
  auto& target = Range::Target({0, 2, 10});
  int hits = 0;
  target.OnHit.Add([&](Node*) { ++hits; });
  for (int rate : {30, 60}) {
    SCOPED_TRACE(rate);
    // Time passes in whole frames, rounded down: 2.95 seconds are 88 frames at a rate of 30 and
    // 177 at 60.
    auto pass = [&](double seconds) { range.game.engine.Frames(int(seconds * rate), 1.0 / rate); };
    hits = 0;
    range.game.finger.Rest(engine::TheUi().TapPoint("Fire"));
    pass(2.95);
    range.game.finger.Lift();
    pass(0.1);
    EXPECT_GE(hits, 11);
    EXPECT_LE(hits, 12);
    pass(1.5);
    range.shooter->Fire();  // with the last one, or it starts the reload
    pass(1.5);
    // A full magazine cannot be reloaded, so one round has to go first.
    if (range.Status().GetAmmoCount() == 12) range.shooter->Fire();

    int magazine = range.Status().GetAmmoCount();
    range.game.Tap("Reload");
    pass(1.1);
    // The reload must still be under way after 1.1 seconds and be over 0.2 seconds later, at both
    // rates.
    EXPECT_EQ(range.Status().GetAmmoCount(), magazine);
    pass(0.2);
    EXPECT_EQ(range.Status().GetAmmoCount(), 12);
  }

  range.shooter->Fire();
  // Taken while the pistol is in the hand, because Status() speaks for the weapon held at the time
  // of the call.
  IWeaponStatus& pistol = range.Status();
  range.game.Tap("Reload");
  range.game.Seconds(0.5);
  range.Take("bat");
  range.game.Seconds(2);
  // Putting the pistol away breaks off its reload: the round that was fired is still lacking after
  // 2.5 seconds, more than a reload takes.
  EXPECT_EQ(pistol.GetAmmoCount(), 11);
}

TEST(Weapons, AutomaticFireIsAsFastAtAnyFrameRate) {
  for (const char* weapon : {"smg", "rifle"}) {
    Range range(weapon);
    // Shots expected within two seconds; an interval of 0.1 would make 20, with one more or less
    // allowed.
    const float expected = 2 / static_cast<const state::WeaponObject&>(Range::Item(weapon)).timeBetweenShots;
    auto& target = Range::Target({0, 2, 10});
    int hits = 0;
    target.OnHit.Add([&](Node*) { ++hits; });
    // At 12 frames a second a frame lasts 83 ms. An interval rounded up to whole frames can cost
    // far more than the 5 percent allowed, so the slow rates are the hard ones.
    for (int rate : {12, 30, 60, 144}) {
      hits = 0;
      range.game.finger.Rest(engine::TheUi().TapPoint("Fire"));
      range.game.engine.Frames(2 * rate, 1.0 / rate);
      range.game.finger.Lift();
      EXPECT_NEAR(hits, expected, expected * 0.05f) << weapon << " at " << rate;
      range.game.Seconds(0.3);
      // The next rate has to begin with a full magazine, or the count would show its size and not
      // the pace.
      range.game.Tap("Reload");
      range.game.Seconds(3);
    }
  }
}

TEST(Weapons, TheThumbThatFiresAlsoLooksRound) {
  Range range("smg");
  const float yaw = range.shooter->Yaw();
  range.game.finger.Press("Fire");
  range.game.finger.Slide({200, 0}, 0.5);
  range.game.finger.Release();
  // DeltaAngle takes the shorter way round, so a turn from 359 to 5 degrees counts as 6.
  EXPECT_GT(std::fabs(engine::DeltaAngle(yaw, range.shooter->Yaw())), 5);
  // The magazine holds 30, so at least three shots went off during the slide.
  EXPECT_LT(range.Status().GetAmmoCount(), 28);
}

TEST(Weapons, AClickThatBeginsAndEndsWithinAFrameFiresToo) {
  Range range("pistol");
  player::InputManager& input = *range.shooter->Items().InputManager;
  // Both calls come before a frame has run. The press must be kept until the weapon's next update,
  // though the button is up again by then.
  input.FireInputDown();
  input.FireInputUp();
  range.game.Seconds(0.5);
  EXPECT_EQ(range.Status().GetAmmoCount(), 11);
}

TEST(Weapons, EveryRoundAndTheWeaponInHandSurviveRestarts) {
  // Revolver and submachine gun, which he does not own, fire the same rounds.
  Range range([] {
    return SavedGame{{{"items/pistol", 1},
                      {"items/ammo_light", 40},
                      {"items/remote_mine", 1},
                      {"items/ammo_remote_mines", 3}},
                     "items/pistol"};
  });
  for (int round = 1; round <= 3; ++round) {
    SCOPED_TRACE(round);
    range.Take("pistol");
    for (int shot = 0; shot < 5; ++shot) range.shooter->Fire(), range.game.Seconds(0.3);
    // Magazine and inventory together: 35, 30, then 25. A round lost or doubled by a restart would
    // show in the next pass.
    EXPECT_EQ(range.shooter->Rounds(), 40 - 5 * round);
    range.Take("remote_mine");
    range.shooter->Fire();
    range.game.Seconds(round == 1 ? 6 : 1);  // later he leaves before it has been written
    EXPECT_EQ(range.Status().GetDeployedAmmoCount(), 1);
    range.Restart();
    EXPECT_EQ(range.shooter->Items().GetWeapon(), &Range::Item("remote_mine"));
    // The mine that lay in the world when he left is back among his rounds, so each pass begins
    // with 3 again.
    EXPECT_EQ(range.shooter->Rounds(), 3);
  }

  // The inventory is also written where there are no hands.
  range.shooter->Items().Unsubscribe();
  Range::Scene().SaveMachine->InventoryStorage->Flush();
  range.Restart();
  range.Take("pistol");
  // Three passes of 5 shots leave 25 of the 40 rounds, and the magazine takes 12 of them.
  EXPECT_EQ(AmmunitionText(), "12/13");
}

TEST(Weapons, AnEmptyGunOffersAmmunitionForMoney) {
  Range range([] { return SavedGame{{{"items/pistol", 1}, {"items/ammo_light", 1}}, "items/pistol"}; });
  EXPECT_TRUE(IsShown("Reload"));
  EXPECT_FALSE(IsShown("BuyAmmunition"));
  // Held for a second, so that the gun also tries to go on after its last round.
  range.shooter->Fire(1);
  EXPECT_EQ(AmmunitionText(), "0/0");
  EXPECT_FALSE(IsShown("Reload"));
  const engine::AudioSource& voice = *range.shooter->Items().audioSource;
  range.game.Seconds(1);
  // The shot must have died away, or the click below could not be told from it.
  EXPECT_FALSE(voice.IsPlaying());
  range.shooter->Fire();
  EXPECT_TRUE(voice.IsPlaying()) << "it clicks";
  range.game.Tap("BuyAmmunition");
  range.game.Tap("Pay");
  range.game.Seconds(0.1);
  // The 60 rounds he paid for are split into 12 and 48. Only 0.1 seconds have passed, so the
  // purchase fills the magazine without the time of a reload.
  EXPECT_EQ(AmmunitionText(), "12/48");
  EXPECT_EQ(Range::Scene().InventoryMachine->GetMoneyAmount(), 190);
  EXPECT_FALSE(IsShown("BuyAmmunition"));
}

TEST(Weapons, AGunThatIsNotFullReloadsAsSoonAsHeGetsRounds) {
  Range range([] { return SavedGame{{{"items/pistol", 1}, {"items/ammo_light", 5}}, "items/pistol"}; });
  EXPECT_EQ(AmmunitionText(), "5/0");
  Range::Scene().InventoryMachine->AddItem(&Range::Item("ammo_light"), 20);
  range.game.Seconds(1.4);
  // No button was pressed: 5 and 20 make 25, of which 12 are in the magazine once the reload is
  // over.
  EXPECT_EQ(AmmunitionText(), "12/13");
}

TEST(Weapons, AnAdvertThatIsWatchedToItsEndFillsAnEmptyGun) {
  Range range([] { return SavedGame{{{"items/pistol", 1}, {"items/ammo_light", 1}}, "items/pistol"}; });
  game::test::FakeAdverts adverts;
  const int money = Range::Scene().InventoryMachine->GetMoneyAmount();
  range.shooter->Fire(1);
  range.game.finger.Tap("BuyAmmunition");
  EXPECT_FALSE(IsShown("Watch")) << "he may have meant to reload";
  range.game.Tap("BuyAmmunition");
  // Broken off comes first: it must give nothing and leave the offer open, for the second pass
  // taps the same button again.
  for (bool isWatched : {false, true}) {
    range.game.Tap("Watch");
    EXPECT_EQ(adverts.showing, "reload_ammo_light_60");
    isWatched ? adverts.Watch() : adverts.BreakOff();
    range.game.Seconds(1);
    EXPECT_EQ(AmmunitionText(), isWatched ? "12/48" : "0/0");
  }
  // The rounds were paid for by watching, not with money.
  EXPECT_EQ(Range::Scene().InventoryMachine->GetMoneyAmount(), money);
}

TEST(Weapons, AimingSwitchingAndHiding) {
  Range range("sniper");
  ItemManager& items = range.shooter->Items();
  auto view = [] { return Range::Scene().PlayerWalkingCamera->HeadCamera()->fieldOfView; };
  const float wide = view();
  range.game.Tap("Aim");
  range.game.Seconds(0.3);
  // The narrow view of the scope, in degrees; the wait covers the way there.
  EXPECT_NEAR(view(), 18, 0.01f);
  EXPECT_FALSE(IsShown("Crosshair"));
  // Panes 400 m away need depths as fine as that; a wall before his eyes is seen all the same.
  const engine::Camera& lens = *engine::Camera::Main();
  EXPECT_GT(lens.near, 0.8f);
  engine::Node& wall = Range::Block({0, 1, 0.7f}, {2, 4, 0.2f}, core::TagsLayers::LayerDynamics);
  range.game.Seconds(0.1);
  // The wall is 0.2 thick round 0.7, so its near face is at 0.6. A near plane beyond that would
  // cut a hole into it.
  EXPECT_LT(lens.near, 0.6f);
  wall.Destroy();

  range.game.Tap("NextWeapon");
  range.game.Seconds(0.5);
  // Heavy follows Sniper in the order of categories. The lines after this check that the zoom, the
  // near plane and the crosshair went back with the switch.
  EXPECT_EQ(WeaponCategoryOrder::Get(items.GetWeapon()), WeaponCategory::Heavy);
  EXPECT_NEAR(view(), wide, 0.01f);
  EXPECT_LT(lens.near, 0.1f);
  EXPECT_TRUE(IsShown("Crosshair"));

  // Round the end of the list; and what is taken from him leaves his hand.
  range.Take("fists");
  range.game.Tap("NextWeapon");
  range.game.Seconds(0.5);
  // Fists are in the last category, so the next weapon is the first of the list.
  EXPECT_EQ(items.GetWeapon(), &Range::Item("pistol"));
  Range::Scene().InventoryMachine->RemoveItemAny(&Range::Item("pistol"));
  range.game.Seconds(0.5);
  EXPECT_EQ(items.GetWeapon(), &Range::Item("revolver"));

  // A throw that is broken off costs nothing, and hidden hands do nothing.
  range.Take("grenade");
  // Counted before the press, so that a round taken at the press and not given back would show.
  int grenades = range.shooter->Rounds();
  range.shooter->Fire();
  items.SetHidden(true);
  EXPECT_FALSE(range.shooter->Player().GetRightArm()->IsActive());
  range.game.Seconds(1.2);
  // A click while hidden must not be saved up: after the hands return, a second passes and still
  // nothing has been thrown.
  items.InputManager->FireInputDown();
  items.InputManager->FireInputUp();
  items.SetHidden(false);
  range.game.Seconds(1);
  EXPECT_TRUE(range.shooter->Player().GetRightArm()->IsActive());
  EXPECT_EQ(range.shooter->Rounds(), grenades);
  EXPECT_EQ(Range::Fired(), nullptr);
}

TEST(Weapons, OneThatIsTakenAwayOnItsWayIntoHisHandNeverGetsThere) {
  Range range([] { return SavedGame{{{"items/fists", 1}, {"items/bat", 1}}, "items/fists"}; });
  Range::Scene().InventoryMachine->ShowItem(&Range::Item("bat"));
  // Long enough for the change to begin, too short for the bat to arrive.
  range.game.Seconds(0.1);
  Range::Scene().InventoryMachine->RemoveItemAny(&Range::Item("bat"));
  range.game.Seconds(0.5);
  EXPECT_EQ(range.shooter->Items().GetWeapon(), &Range::Item("fists"));
  // The arm must come back too, and not stay put away from the change that was broken off.
  EXPECT_TRUE(range.shooter->Player().GetRightArm()->IsActive());
}

TEST(Weapons, TheSubmachineGunFiresByItselfAtAFoeUnderTheCrosshair) {
  struct Somebody : engine::Component, player::IDamageable {
    bool IsFoe() const override { return true; }
  };
  Range range("smg");
  auto& target = Range::Target({6, 1, 10}, {1, 2, 1});
  target.GetNode().AddComponent<Somebody>();
  range.game.Seconds(0.5);
  // The foe stands off to the side, so having one in sight is not enough: the magazine is still
  // full.
  EXPECT_EQ(range.Status().GetAmmoCount(), 30);
  ASSERT_TRUE(range.shooter->AimAt(target.GetNode().Position()));
  EXPECT_LT(target.GetHealthPercent(), 1);
  ASSERT_TRUE(range.shooter->AimAt(Range::kSpot + Vec3(-5, 4, 10)));
  auto fires = [&] {
    // The capture counts the rounds as the call begins, before a frame runs. The result is true as
    // soon as one is gone and false after half a second without a shot.
    return range.game.engine.RunUntil(
        [&, rounds = range.shooter->Rounds()] { return range.shooter->Rounds() < rounds; }, 0.5);
  };
  EXPECT_FALSE(fires());

  // Not while he chooses another weapon, and not for a mouse, which is exact.
  ASSERT_TRUE(range.shooter->AimAt(target.GetNode().Position()));
  EXPECT_TRUE(fires());
  range.game.Tap("HeldIcon");
  EXPECT_FALSE(fires());
  // A tap beside the picker closes it, and the gun fires by itself again.
  range.game.finger.Tap(engine::Vec2(200, 400));
  EXPECT_TRUE(fires());
  engine::TheInput().SetMouseCaptured(true);
  engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::F12});
  range.game.Seconds(0.1);
  EXPECT_FALSE(fires());
}

TEST(WeaponCategoryOrder, WhatHasNoCategoryIsSpecialAndEqualsKeepTheirOrder) {
  state::WeaponObject hand, pistol, none, rifle;
  state::ItemObject egg;
  hand.weaponCategory = WeaponCategory::Hand;
  pistol.weaponCategory = WeaponCategory::Pistol;
  rifle.weaponCategory = WeaponCategory::Rifle;
  std::vector<state::ItemObject*> items = {&hand, &pistol, &none, &rifle, &egg};
  WeaponCategoryOrder::InsertionSortByCategory(items);
  // The weapon without a category and the egg both count as special, so they stay in the order
  // they came in, behind the rifle and before the hand.
  EXPECT_EQ(items, (std::vector<state::ItemObject*>{&pistol, &rifle, &none, &egg, &hand}));
}

}  // namespace
}  // namespace weapons::test
