// What an island's band, an egg's guards and the scenery that comes with an island cost in a frame.

#include <algorithm>

#include "engine/engine.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/pet_eggs/guards/pet_egg_guards.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/adventures/world/biome_environment_streamer.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/islander.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_watch.h"
#include "game/world/city/city.h"

namespace adventures {
namespace {

using engine::Vec3;
using engine::test::Figure;

npc::UnitManager<npc::HumanBotUnit>& People() {
  return scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc;
}

// Goes by unit type across everybody spawned, so the count covers roamers, waves and guards alike.
std::vector<npc::HumanBotUnit*> Enemies() {
  std::vector<npc::HumanBotUnit*> enemies;
  for (npc::HumanBotUnit* unit : People().Spawned()) {
    if (unit->IsActive() && unit->Template()->unitType == core::UnitType::Rampage) enemies.push_back(unit);
  }
  return enemies;
}

// The median over six seconds, so that single slow frames hardly matter.
double MedianFrame(engine::test::GameRun& run) {
  engine::test::FrameTimes frames;
  run.Seconds(6);
  return frames.Median();
}

// Stops the bench rather than let it report a time for the wrong number of enemies.
void Expect(size_t count) {
  if (Enemies().size() != count) throw engine::InvalidOperation("They have not come.");
}

// Seven with an arrow over each head go for him, above the same place without them.
ENGINE_BENCH(adventure_wave) {
  engine::test::GameRun run;
  // Passers-by would add a varying cost to both measurements.
  game::test::KeepStreetsEmpty();
  game::test::SavedGame::Armed("items/rifle").Store();
  game::test::Islander islander(run, "ash");
  // He is attacked throughout the measurement and must not die, since the enemies are there to
  // fight him.
  islander.Hands().Player().SetImmortal(true);
  islander.Hands().PutAt(islander.Island().GetPoint("band_1")->Position() + Vec3(0, 0, 12), 180);
  run.Seconds(3);
  // The island's roamers would otherwise be part of the baseline. Enemies returns its own list, so
  // releasing them does not disturb the loop.
  for (npc::HumanBotUnit* roamer : Enemies()) People().Release(roamer);
  // Has to be measured before the adventure starts, at the same place, to be comparable.
  const double without = MedianFrame(run);
  islander.Adventures().Start(islander.Island());
  run.Seconds(2);
  Expect(7);
  const double with = MedianFrame(run);
  // Checked again, so that the figure holds for seven enemies at the end as well as at the start.
  Expect(7);
  Figure("adventure_wave", with, "ms");
  // What the enemies add: 9 ms with them and 6 ms without would give 3 ms.
  Figure("adventure_wave_above_place", with - without, "ms");
}

// Five of them in a ring round him, above the same place without them.
ENGINE_BENCH(egg_guards) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::SavedGame::Armed("items/rifle").Store();
  game::test::Shooter he(run);
  he.Player().SetImmortal(true);
  he.PutAt(he.City().Find("ironworks_nest").position + Vec3(0, 0, 12), 180);
  run.Seconds(2);
  const double without = MedianFrame(run);
  // The baseline counts only if no guard was there yet.
  Expect(0);
  auto& eggs = *scene::GamePlayHandler::Instance->Find<PetEggsHandler>();
  run.WaitFor("the eggs", [&] { return eggs.Guards() != nullptr; });
  // The guards object exists before all five have arrived, so they get time to come.
  run.Seconds(4);
  Expect(5);
  const double with = MedianFrame(run);
  Expect(5);
  Figure("egg_guards", with, "ms");
  Figure("egg_guards_above_place", with - without, "ms");
}

// The dearest frame while an island's scenery comes.
ENGINE_BENCH(island_scenery) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Islander islander(run, "frost");
  // Lets the arrival on the island settle, so that its slow frames stay out of the figure.
  run.Seconds(8);
  int loaded = 0;
  // A streamer of the bench's own, whose callback counts finished loads to prove that the scenery
  // came.
  BiomeEnvironmentStreamer streamer(islander.Island(), [&](BiomeRoot&) { ++loaded; });
  // Created before the load starts, so that its first frames are recorded too.
  engine::test::FrameTimes frames;
  streamer.Load().Forget();
  run.Seconds(3);
  if (loaded != 1) throw engine::InvalidOperation("The scenery has not come.");
  // The worst frame and not the median, because loading shows as a single hitch.
  Figure("island_scenery_worst_frame", frames.Worst(), "ms");
}

}  // namespace
}  // namespace adventures
