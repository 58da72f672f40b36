// From the nest to the pet.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/testing/game_run.h"
#include "game/adventures/pet_eggs/guards/pet_egg_guards.h"
#include "game/adventures/pet_eggs/guards/ring_angles.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_slot_view.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/adventures/pet_eggs/pet_eggs_storage.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/fighter.h"
#include "game/testing/saved_game.h"

namespace adventures {
namespace {

using engine::kPi;
using engine::Vec3;
using engine::test::GameRun;

TEST(RingAngles, AreEvenAndNearToWhereEverybodyIs) {
  std::vector<float> even = EvenAngles({0.1f, 2 * kPi / 3, 4 * kPi / 3 - 0.1f});
  for (int i = 0; i < 3; ++i)
    EXPECT_NEAR(AngleBetween(even[size_t(i)], 2 * kPi * float(i) / 3), 0, 0.001f) << i;
  EXPECT_NEAR(AngleBetween(WidestGap({0, 1}, 9), (1 + 2 * kPi) / 2), 0, 0.001f);
  EXPECT_EQ(WidestGap({}, 0.5f), 0.5f);
}

struct Eggs {
  explicit Eggs(GameRun& game) : run(game), he(game) {
    run.WaitFor(
        "the eggs", [&] { return Handler().Carrier() != nullptr; }, 60);
  }
  static PetEggsHandler& Handler() { return *scene::GamePlayHandler::Instance->Find<PetEggsHandler>(); }
  static PetEggsProvider& Provider() { return *core::ProviderContainer::Instance->PetEggsProvider; }
  static const PetEggSettings& Egg(const std::string& id) {
    return *std::ranges::find(Provider().Config().Eggs(), id, &PetEggSettings::id);
  }
  PetEggView& View(const std::string& id) const { return *Handler().FindEgg(Egg(id)); }
  // He stands this far before it and looks at it.
  void PutBefore(const engine::Node& thing, float distance) {
    Vec3 ahead = thing.Forward().Flat().Normalized();
    he.PutAt(thing.Position() + ahead * distance, engine::YawOf(-ahead));
    he.AimAt(thing.Position() + Vec3::Up() * 0.3f);
  }
  GameRun& run;
  game::test::Shooter he;
};

TEST(PetEggs, LieOnTheirNestsAndThoseOfTheIslandsWait) {
  GameRun game;
  Eggs eggs(game);
  for (const PetEggSettings& egg : Eggs::Provider().Config().Eggs()) {
    SCOPED_TRACE(egg.id);
    PetEggView* view = Eggs::Handler().FindEgg(egg);
    ASSERT_TRUE(view);
    EXPECT_TRUE(view->IsAtPoint());
    EXPECT_EQ(view->GetNode().IsActive(), !egg.adventureReward);
  }
  EXPECT_EQ(Eggs::Handler().Guards()->Packs().size(), 6u);
}

// He beats three hens, holds the button for ten seconds, and is home before they are back.
TEST(PetEggs, AreStolenAndCarriedHome) {
  GameRun game;
  game::test::SavedGame::Armed().Store();
  Eggs eggs(game);
  PetEggView& egg = eggs.View("cape");
  auto guards = [] {
    std::vector<npc::HumanBotUnit*> units;
    for (npc::HumanBotUnit* unit :
         scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc.Spawned()) {
      if (unit->Template()->Key() == "units/egg_hen") units.push_back(unit);
    }
    return units;
  };
  eggs.he.PutAt(egg.GetNode().Position() + Vec3(0, 0, 22), 180);
  game.WaitFor("her guards", [&] { return guards().size() == 3; });
  eggs.he.Pick("items/rifle");
  ASSERT_EQ(game::test::Fighter(eggs.he, guards).FightOn(60), game::test::Fighter::Outcome::Won);
  eggs.PutBefore(egg.GetNode(), 3.2f);
  game.WaitFor(
      "the button", [] { return game::test::CanTap("Use"); }, 5);
  game.finger.Press("Use");
  game.Seconds(6);
  EXPECT_FALSE(egg.WasTaken());
  game.WaitFor(
      "the egg in his hands", [&] { return Eggs::Handler().Carrier()->Held() == &egg; }, 8);
  game.finger.Release();

  eggs.PutBefore(scene::GameObjects::GetSceneObject<PetEggSlotView>()->GetNode(), 1.8f);
  game.WaitFor(
      "an empty incubator", [] { return game::test::CanTap("Use"); }, 5);
  game.Tap("Use");
  game.WaitFor(
      "the egg in it", [&] { return Eggs::Provider().IsIncubating(egg.Egg()); }, 3);
  EXPECT_FALSE(Eggs::Handler().Carrier()->Held());
}

TEST(PetEggs, HatchInOneTrade) {
  GameRun game;
  Eggs eggs(game);
  auto& save = *core::ProviderContainer::Instance->SaveMachine;
  const PetEggSettings& egg = Eggs::Egg("cape");
  Eggs::Provider().StartIncubation(0, egg);
  EXPECT_EQ(
      state::SplitBy({save.PetEggsStorage, save.InventoryStorage}, [&] { Eggs::Provider().Hatch(egg); }), "");
  EXPECT_TRUE(core::ProviderContainer::Instance->InventoryMachine->HasPersistentItem(egg.pet));
  EXPECT_TRUE(Eggs::Provider().IsCollected(egg));
  EXPECT_FALSE(eggs.View("cape").GetNode().IsActive());
}

}  // namespace
}  // namespace adventures
