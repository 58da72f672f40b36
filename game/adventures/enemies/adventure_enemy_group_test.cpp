/*
 * Runs an enemy group on an island in a whole game, with unit templates that fail their first few
 * builds. It checks that a list is called again when nobody came, and left as it is when somebody
 * did.
 */
#include "game/adventures/enemies/adventure_enemy_group.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/game_run.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/islander.h"

namespace adventures {
namespace {

// A fight to which nobody came is not won. Whoever is missing from one that has begun is not waited for.
TEST(AdventureEnemyGroup, CallsAgainOnlyThoseOfWhomNobodyCame) {
  engine::test::GameRun game;
  game::test::Islander islander(game, "mushroom");
  scene::GamePlayHandler& scene = *scene::GamePlayHandler::Instance;
  AdventureEnemyGroup group({.Biome = &islander.Island(),
                             .Provider = core::ProviderContainer::Instance->AdventureProvider,
                             .PlayerHandler = scene.PlayerHandler,
                             .NpcManager = &scene.Find<npc::SpawnManager>()->Npc,
                             .Effects = scene.EffectsHandler},
                            false, false);
  int failures = 0;
  auto call = [&](const char* kind, int failing) {
    auto* unit = engine::TheContent().Find<core::UnitSettings>(std::string("units/") + kind);
    auto& body = *engine::TheContent().Find<engine::Template>(std::string("npc/") + kind);
    failures = failing;
    // Wraps the template's own build step. The counter is shared by reference, so the first builds
    // throw and the later ones go through.
    body.build = [&failures, build = body.build](engine::Node& node) {
      if (failures-- > 0) throw engine::InvalidOperation("Nobody is at home.");
      build(node);
    };
    // The third point does not exist, so that entry must drop out of the total without a retry of
    // its own.
    group.Spawn({{unit, "band_1"}, {unit, "band_2"}, {unit, "nowhere"}});
  };
  engine::test::ExpectLogs("Nobody is at home.");
  engine::test::ExpectLogs("has no point 'nowhere'");
  call("puffball", 1);
  // Longer than the retry delay of 5 s, so a wrong second call would show up in the counts.
  game.Seconds(8);
  EXPECT_EQ(group.Units().size(), 1u);
  // Of three, one failed in the pool and one had no point.
  EXPECT_EQ(group.Total(), 1);
  group.Release();
  call("mitten", 2);
  game.Seconds(3);
  EXPECT_EQ(group.Units().size(), 0u);
  // Nobody is there, but the waiting retry keeps the group pending, so the fight is not won.
  EXPECT_FALSE(group.AllDead());
  // Now 6 s have passed; the retry came at about 5 s, and both builds succeed.
  game.Seconds(3);
  EXPECT_EQ(group.Units().size(), 2u);
  EXPECT_EQ(group.Total(), 2);
}

}  // namespace
}  // namespace adventures
