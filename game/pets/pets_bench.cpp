// What a pet adds to the frames of a fight, without drawing.

#include <array>

#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/pets/pets_fixture.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/testing/street_watch.h"

namespace pets {
namespace {

ENGINE_BENCH(pet_frame) {
  constexpr int kToughness = 1000000, kRounds = 6;
  test::PetOwner owner;
  game::test::KeepStreetsEmpty();
  owner.Start();
  scene::GamePlayHandler& game = owner.Game();
  game.PlayerHandler->GetHealthManager()->SetImmortal(true);
  auto* kind = engine::TheContent().Find<core::UnitSettings>("units/gangster");
  std::array<npc::HumanBotUnit*, 4> gang{};
  for (npc::HumanBotUnit*& gangster : gang) {
    const engine::Vec3 place =
        owner.walker->Feet() + engine::Vec3(float(&gangster - gang.data()) * 1.5f, 0, 9);
    auto spawning = game.Find<npc::SpawnManager>()->Npc.PoolAsync(kind, place, {});
    owner.run.WaitFor("a gangster", [&] { return spawning.IsDone(); });
    gangster = spawning.Result();
    gangster->Brain()->UpdateHealth(kToughness, kToughness);
    gangster->OverrideCombatTarget(game.PlayerHandler->GetAttacker());
  }
  owner.run.Seconds(20);  // the city has started

  // In turns, as the street is never quite the same.
  auto* dog = engine::TheContent().Find<state::ItemObject>("items/pet_dog");
  auto* none = engine::TheContent().Find<state::ItemObject>("items/pet_none");
  owner.Get("items/pet_dog");
  std::vector<double> with, without;
  int bitten = 0;
  for (int i = 0; i < 2 * kRounds; ++i) {
    const bool hasPet = i % 2 == 0;
    game.EventMachine->FireMyItemInInventorySelected(hasPet ? dog : none);
    if (hasPet) owner.Wait();
    owner.run.Seconds(4);
    engine::test::FrameTimes times;
    owner.run.engine.Frames(200, 1 / 60.0);
    std::vector<double>& all = hasPet ? with : without;
    all.insert(all.end(), times.All().begin(), times.All().end());
    for (const npc::HumanBotUnit* gangster : gang)
      bitten += hasPet && game.PlayerHandler->IsPlayerPet(gangster->Brain()->LastAttacker());
  }
  if (bitten < kRounds / 2) throw engine::InvalidOperation("The pet did not fight.");
  engine::test::Figure("pet_frame", engine::test::Median(with) - engine::test::Median(without), "ms");
}

}  // namespace
}  // namespace pets
