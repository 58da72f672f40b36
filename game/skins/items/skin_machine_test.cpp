// Skin coins, the machine and the patterns as a player meets them.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/beasts/beast_look.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/rent/rent_provider.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/pattern_tile.h"
#include "game/skins/items/player_item_skins_handler.h"
#include "game/skins/items/rabbit/rabbit_handler.h"
#include "game/skins/items/rabbit/rabbit_view.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/driver.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/weapons/kit/item_settings.h"

namespace skins {
namespace {

// Starts each test on an empty street with a bat in his hands. The save has to be stored before
// the wait for the street, since it is what gives him the bat.
struct SkinMachineTest : testing::Test {
  SkinMachineTest() {
    game::test::KeepStreetsEmpty();
    auto save = game::test::SavedGame::BeforeMission(1);
    save.items["items/bat"] = 1;
    save.held = "items/bat";
    save.Store();
    game::test::WaitForStreet(run);
    run.Seconds(1);
  }
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  static ItemSkinsProvider& Skins() { return *core::ProviderContainer::Instance->ItemSkinsProvider; }
  static SkinGachaProvider& Gacha() { return *core::ProviderContainer::Instance->SkinGachaProvider; }
  static state::ItemObject* Item(const std::string& name) {
    return engine::TheContent().Find<state::ItemObject>("items/" + name);
  }
  // Counts the meshes below this node whose material has a pattern; one with no material counts as
  // bare. Zero means undressed, and equal counts before and after show that no piece lost its
  // pattern.
  static int Worn(engine::Node& root) {
    int count = 0;
    for (auto* mesh : root.GetBelow<engine::MeshRenderer>(true))
      count += mesh->material && mesh->material->pattern;
    return count;
  }
  // Goes by what is drawn in the scene and not by what the provider has on record, so the tests
  // can check the two apart.
  static bool IsBatDressed() {  // the one in his hands
    auto weapons = scene::GameObjects::GetSceneObjects<weapons::ItemSettings>();
    return std::ranges::any_of(
        weapons, [](auto* weapon) { return weapon->item == Item("bat") && Worn(weapon->GetNode()) > 0; });
  }
  // Down and up go in on separate frames, so the game has one whole frame in which the key is
  // held.
  void Press(engine::Key key) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    run.engine.Frames(1);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
    run.engine.Frames(1);
  }
  engine::test::GameRun run;
};

// He has just struck, and still the machine comes at once.
TEST_F(SkinMachineTest, ARabbitsCoinsBuyAnEpicSkinForHisBat) {
  const int coins = Skins().Config().rabbitCoins;
  // The first round taps, the second uses keys. Before the second, the skins, the coins and the
  // first spin are set back, because both rounds expect the same Epic pattern and the same count
  // of coins.
  for (bool byKeys : {false, true}) {
    if (byKeys) {
      Skins().DebugLockAll();
      Gacha().DebugSetCoins(0);
      Gacha().DebugResetFirstSpin();
      run.Seconds(1);
    }
    ASSERT_EQ(Game().RabbitHandler->TrySpawnNow(), "");
    run.Seconds(0.5);
    // Struck directly, with no swing. The amount does not matter, as the rabbit ignores it; the
    // attacker is his own body.
    scene::GameObjects::GetSceneObject<RabbitView>()->DoDamage(20, Game().PlayerHandler->GetBodyTransform(),
                                                               false);
    // No frame has run since the blow, so the coins must be paid within the call itself.
    EXPECT_EQ(Gacha().Coins(), coins);
    run.engine.Frames(2);
    // Two frames later the machine is open and has taken a coin for its first draw. With 3 coins
    // for a rabbit the count goes 3, 2, and then 1 after the skin is put on.
    EXPECT_EQ(Gacha().Coins(), coins - 1);
    run.WaitForElement("Equip", 5);
    byKeys ? Press(engine::Key::Enter) : run.Tap("Equip");
    const ItemSkinPattern* pattern = Skins().GetEquipped(Item("bat"));
    ASSERT_TRUE(pattern);
    EXPECT_EQ(pattern->rarity, ItemSkinRarity::Epic);
    EXPECT_TRUE(IsBatDressed());
    EXPECT_EQ(Gacha().Coins(), coins - 2);
    run.WaitForElement("CloseStrip", 5);
    byKeys ? Press(engine::Key::N) : run.Tap("CloseStrip");
    run.Seconds(0.2);
    EXPECT_FALSE(engine::TheUi().FindElement("SkinMachine"));
  }
  // Behind his phone its key does nothing.
  for (bool hasPhone : {true, false}) {
    // The same key takes the phone out in the first round and puts it away in the second.
    Press(engine::Key::P);
    run.Seconds(1);
    EXPECT_EQ(engine::TheUi().FindElement("PhoneOff") != nullptr, hasPhone);
    Press(engine::Key::F6);
    run.Seconds(1);
    EXPECT_EQ(engine::TheUi().FindElement("SkinMachine") != nullptr, !hasPhone);
    // The machine takes a coin only when it opens. From 3 coins, 1 is left while the phone is out,
    // and 0 once F6 has worked. The rabbit must therefore pay at least 3 for this test to hold.
    EXPECT_EQ(Gacha().Coins(), coins - 2 - !hasPhone);
  }
}

TEST_F(SkinMachineTest, ABatSwungStraightAheadHitsARabbitAtHisFeet) {
  const engine::Node& body = *Game().PlayerHandler->GetBodyTransform();
  // Made without a run to steer it, so it stays where it is put, 1.2 m ahead of him on the ground,
  // while the bat comes round.
  RabbitView& rabbit =
      RabbitView::Create(*engine::TheContent().Find<npc::BeastLook>("beasts/rabbit"),
                         Game().PlayerHandler->GetGroundPosition() + body.Forward() * 1.2f, engine::Quat());
  bool isHit = false;
  rabbit.OnHitEvent.Add([&] { isHit = true; });
  run.finger.Press("Fire");
  run.Seconds(1);
  EXPECT_TRUE(isHit);
}

// Killed in between he would find its coins once more.
TEST_F(SkinMachineTest, AChestIsEmptyOnceItsCoinsAreHis) {
  auto* chest = engine::TheContent().Find<shop::GiftPickupItem>("pickups/chest_park");
  const state::SaveMachine& save = *Game().SaveMachine;
  // The pickup runs inside this call, which is handed both storages that it changes: the chest
  // goes to the inventory and its coins to the item skins. An empty answer is the good one.
  EXPECT_EQ(state::SplitBy({save.InventoryStorage, save.ItemSkinsStorage},
                           [&] { Game().GiftsController->Pickup(*chest); }),
            "");
  // The chest's own reward, written out here: change it in the content and this number has to
  // follow.
  EXPECT_EQ(Gacha().Coins(), 5);
  EXPECT_TRUE(Game().InventoryMachine->HasPersistentItem(chest->item));
}

TEST_F(SkinMachineTest, WhatHeDoesNotOwnIsLentForAnAdvert) {
  game::test::FakeAdverts adverts;
  ItemSkin won;
  // Listens before the coins are added, so that the very first spin is caught too. Each later spin
  // overwrites what was won.
  Gacha().OnSpunEvent.Add([&](const SkinGachaSpin& spin) { won = spin.Result(); });
  Gacha().AddCoins(30, SkinGachaProvider::DebugSource);
  bool lentWeapon = false, lentVehicle = false;
  // Each round deals with one win: borrow it, or go on to the next. Thirty rounds match the thirty
  // coins.
  for (int i = 0; i < 30 && !(lentWeapon && lentVehicle); ++i) {
    run.WaitForElement("CloseStrip", 10);
    // Whatever is not a weapon is taken for a vehicle.
    const bool isWeapon = dynamic_cast<state::WeaponObject*>(won.Item);
    engine::Node* rent = engine::TheUi().FindElement("Borrow");
    // The button may be missing or greyed out; either way this win is passed over.
    const bool hasRoom = rent && rent->Require<engine::Button>().IsInteractable();
    if (!hasRoom || (isWeapon ? lentWeapon : lentVehicle)) {
      run.Tap("Next");
      run.Seconds(0.2);
      continue;
    }
    (isWeapon ? lentWeapon : lentVehicle) = true;
    // A copy, because the listener above writes to the original whenever the machine spins again.
    const ItemSkin lent = won;
    run.Tap("Borrow");
    run.WaitFor("the advert", [&] { return adverts.showing.has_value(); });
    adverts.Watch();
    run.WaitFor("what he borrows", [&] { return Game().RentProvider->IsRentingProduct(lent.Item); });
    EXPECT_EQ(Game().PlayerItemSkinsHandler->GetShown(lent.Item), lent.Pattern) << lent.Id();
    // A borrowed vehicle ends the test, as he now sits in it. It may come before any weapon does,
    // which is why only the vehicle is demanded at the end.
    if (!isWeapon) {
      run.Seconds(1);
      EXPECT_EQ(Game().PlayerItemSkinsHandler->VehicleItem(), lent.Item) << "he sits in it";
      break;
    }
  }
  EXPECT_TRUE(lentVehicle);
}

TEST_F(SkinMachineTest, ThePickerDressesWhatHeHolds) {
  // Stripes are left out on purpose, so that the picker has one pattern he does not own.
  for (const char* pattern : {"dots", "flames", "lava"})
    Skins().AddOwnedWithoutSave(Item("bat"), Skins().Config().GetPattern(pattern));
  run.Seconds(0.2);
  run.Tap("SkinButton");
  run.WaitForElement("SkinPicker");
  run.Tap("Pattern1");  // stripes: not his
  // Tapping a pattern he lacks must change neither the record nor the bat in his hands.
  EXPECT_FALSE(Skins().GetEquipped(Item("bat")));
  EXPECT_FALSE(IsBatDressed());
  run.Tap("Pattern2");
  EXPECT_TRUE(IsBatDressed());
  EXPECT_EQ(Skins().GetEquipped(Item("bat"))->id, "dots");
  EXPECT_TRUE(Item("bat")->Icon().IsDirect());
  Game().PlayerMachine->StartCinematic(core::Cinematic::Sleep);
  run.engine.Frames(2);
  for (const char* name : {"SkinPicker", "SkinButton"})
    EXPECT_FALSE(engine::TheUi().FindElement(name)) << name << " stands in a cut scene";
  Game().PlayerMachine->FinishCinematic();
  run.Restart();
  run.Tap("Play");
  game::test::WaitForStreet(run);
  // The item is looked up afresh after the restart, and no pointer from before it is used. The
  // record is checked at once, the bat itself only after a second on the street.
  EXPECT_EQ(Skins().GetEquipped(Item("bat"))->id, "dots");
  run.Seconds(1);
  EXPECT_TRUE(IsBatDressed());
}

TEST_F(SkinMachineTest, HisCarKeepsItsPatternAndBurnsWithIt) {
  state::ItemObject* marlin = Item("marlin");
  Skins().AddOwnedWithoutSave(marlin, Skins().Config().GetPattern("flames"));
  // Owned first, then put on, and both before the car is made, so that it has to arrive dressed.
  Skins().Equip(marlin, Skins().Config().GetPattern("flames"));
  npc::CarUnit* car = nullptr;
  // The call below drops its result, so this event is the only way to the car; it has to be hooked
  // up first.
  Game().ManualSpawnerController->OnVehicleSpawnedEvent.Add([&](npc::CarUnit& unit) { car = &unit; });
  Game()
      .ManualSpawnerController->TrySpawnVehicle(engine::TheContent().Find<core::UnitSettings>("units/marlin"))
      .Forget();
  run.WaitFor("his Marlin", [&] { return car; });
  run.Seconds(0.5);
  engine::Node& node = *car->Transform();
  // The yardstick for the rest of the test: the repaired car, and later the one from the street,
  // must show just as many dressed meshes.
  const int dressed = Worn(node);
  EXPECT_GT(dressed, 3) << "its dented pieces wear it too";
  // Looks at the first patterned mesh alone and takes any cover with alpha above zero for soot.
  // With no patterned mesh it says false.
  auto soot = [&] {
    for (auto* mesh : node.GetBelow<engine::MeshRenderer>(true)) {
      if (mesh->material && mesh->material->pattern) return mesh->material->cover.a > 0;
    }
    return false;
  };
  car->Damage()->DoDamage(100000, nullptr, false);
  run.Seconds(1);
  // The soot comes late: not yet after 1 second, but there by 1.5.
  EXPECT_FALSE(soot());
  run.Seconds(0.5);
  EXPECT_TRUE(soot());
  car->Damage()->ResetHealth();
  run.Seconds(0.1);
  EXPECT_FALSE(soot());
  EXPECT_EQ(Worn(node), dressed);

  // One from the street puts it on when he gets in, and keeps it at the kerb.
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  engine::Node& found = driver.Park("units/marlin", walker.Feet() + engine::Vec3(8, 0, 8), 0);
  // Being of the same model is not enough: a parked car stays bare until he gets in.
  EXPECT_EQ(Worn(found), 0);
  Game().PlayerMachine->TryEnterVehicle(found.GetComponent<vehicles::IEnterableVehicle>());
  run.Seconds(0.5);
  EXPECT_EQ(Worn(found), dressed);
  Game().PlayerMachine->TryLeaveVehicle(state::VehicleExitReason::AutoTransfer);
  run.Seconds(1.5);
  EXPECT_EQ(Worn(found), dressed);
}

}  // namespace
}  // namespace skins
