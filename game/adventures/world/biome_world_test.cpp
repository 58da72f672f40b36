/*
 * Tests the parts of an island in a running test engine: its named points, the distances to border
 * and arena, the gate's movement, and the loading and unloading of scenery. Nodes are built by
 * hand in each test, and time moves on only through Frames, Seconds or the time given to Update.
 * Expected logs are announced before the call that causes them.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/adventures/world/biome_environment_streamer.h"
#include "game/adventures/world/biome_gate.h"
#include "game/adventures/world/biome_root.h"

namespace adventures {
namespace {

using engine::Node;
using engine::Vec3;

// Builds nothing, as the streamer test looks only for the Environment node itself.
void BuildScenery(Node&) {}
ENGINE_TEMPLATE("test/island_scenery", BuildScenery);

Node& AddPoint(Node& island, const char* id, Vec3 position) {
  Node& point = Node::Create(id, &island);
  point.SetPosition(position);
  point.AddComponent<BiomePoint>(id);
  return point;
}

TEST(Biome, FindsItsPointsAndSaysWhatIsWrong) {
  engine::test::TestEngine engine;
  Node& island = Node::Create("Frost");
  auto& biome = island.AddComponent<BiomeRoot>();
  Node& egg = AddPoint(island, "egg", {1, 2, 3});
  AddPoint(island, "egg", {9, 9, 9});
  // Inactive points must be found too, and of two with the same id the first one wins.
  egg.SetActive(false);
  engine::test::ExpectLog("Biome 'Frost' has two points with id 'egg'.");
  EXPECT_EQ(biome.GetPoint("egg"), &egg);
  engine::test::ExpectLog("Biome 'Frost' has no point 'ufo'.");
  EXPECT_EQ(biome.GetPoint("ufo"), nullptr);
}

TEST(Biome, KnowsItsBorderAndItsArena) {
  engine::test::TestEngine engine;
  Node& island = Node::Create("Ash");
  auto& biome = island.AddComponent<BiomeRoot>();
  EXPECT_GT(biome.DistanceToArena({}), 1e30f);
  Node& border = Node::Create("Border", &island);
  biome.Border = border.AddComponent<engine::BoxCollider>(Vec3(100, 50, 100));
  // The box is 100 wide around the origin, so the border lies at x = 50: 49 is inside, 51 outside,
  // and 80 is 30 metres away.
  EXPECT_TRUE(biome.Contains({49, 0, 0}));
  EXPECT_FALSE(biome.Contains({51, 0, 0}));
  EXPECT_NEAR(biome.DistanceToBorder({80, 0, 0}), 30, 0.1f);
  Node& other = Node::Create("Other", &island);
  auto& ring = other.AddComponent<BiomeRoot>();
  Node& arena = Node::Create("Arena", &other);
  arena.AddComponent<engine::BoxCollider>(Vec3(10, 10, 10));
  // The porch is shifted by 10 and reaches from x = 5 to 15. So 13 is in the arena only through
  // this child, and 20 is 5 metres from its edge.
  Node::Create("Porch", &arena).AddComponent<engine::BoxCollider>(Vec3(10, 10, 10), Vec3(10, 0, 0));
  ring.Arena = arena;
  EXPECT_TRUE(ring.IsInArena({13, 0, 0}));
  EXPECT_NEAR(ring.DistanceToArena({20, 0, 0}), 5, 0.1f);
}

TEST(BiomeGate, SinksToOpenAndTurnsBackOnItsWay) {
  engine::test::TestEngine engine;
  Node& node = Node::Create("Gate");
  Node& door = Node::Create("Door", &node);
  door.SetLocalPosition({0, 1, 0});
  auto& gate = node.AddComponent<BiomeGate>();
  gate.door = door;
  gate.SetOpen(true, true);
  engine.Seconds(gate.openDuration / 2);
  float halfWay = door.LocalPosition().y;
  EXPECT_NEAR(halfWay, 1 - gate.openDepth / 2, 0.5f);
  // Turns the gate round in the middle of its way; it has to rise from where it is and not jump to
  // an end first.
  gate.SetOpen(false, true);
  engine.Seconds(gate.openDuration / 2);
  EXPECT_GT(door.LocalPosition().y, halfWay);
  engine.Seconds(gate.openDuration);
  EXPECT_EQ(door.LocalPosition().y, 1);
  // Without animation the door must be at its end at once, with no frame in between.
  gate.SetOpen(true, false);
  EXPECT_EQ(door.LocalPosition().y, 1 - gate.openDepth);
}

TEST(BiomeEnvironment, ComesNearTheIslandAndGoesLongAfterHim) {
  engine::test::TestEngine engine;
  auto& biome = Node::Create("Frost").AddComponent<BiomeRoot>();
  biome.Environment = {.key = "test/island_scenery"};
  biome.EnvironmentBounds = engine::Bounds::FromCenter({}, {100, 10, 100});
  int loaded = 0;
  BiomeEnvironmentStreamer streamer(biome, [&](BiomeRoot&) { ++loaded; });
  // The bounds end at z = 50, so distance is measured from their edge. Loading starts below 300
  // and unloading needs 10 s beyond 450. The wait that begins at 3 s is broken by 449 at 12 s; the
  // next begins at 13 s, so 22 s is too early. At 30 s keep holds the scenery although 17 s have
  // passed, and the wait starts over, to end by 41 s.
  struct Step {
    float distance, time;
    bool keep, expected;
  } steps[] = {{310, 0, false, false}, {299, 1, false, true},  {400, 2, false, true},  {451, 3, false, true},
               {449, 12, false, true}, {451, 13, false, true}, {451, 22, false, true}, {451, 30, true, true},
               {451, 31, false, true}, {451, 41, false, false}};
  for (const Step& step : steps) {
    streamer.Update({0, 0, 50 + step.distance}, step.time, step.keep);
    // Gives a load or an unload a few frames to take effect before the node is looked for.
    engine.Frames(3);
    EXPECT_EQ(biome.GetNode().Find("Environment") != nullptr, step.expected)
        << step.distance << " m away after " << step.time << " s";
  }
  EXPECT_EQ(loaded, 1);
}

TEST(BiomeEnvironment, AFailedLoadIsTriedAgainAfterAWhile) {
  engine::test::TestEngine engine;
  auto& biome = Node::Create("Frost").AddComponent<BiomeRoot>();
  biome.Environment = {.key = "test/no_such_scenery"};
  BiomeEnvironmentStreamer streamer(biome, [](BiomeRoot&) {});
  engine::test::ExpectLogs("test/no_such_scenery");
  streamer.Load().Forget();
  engine.Frames(3);
  EXPECT_FALSE(streamer.IsLoaded());
  biome.Environment = {.key = "test/island_scenery"};
  streamer.Load().Forget();
  // The key is good by now, but the failure is too recent: a load within RetryDelay is refused.
  // After the delay the same call succeeds.
  EXPECT_FALSE(streamer.IsLoaded());
  engine.Seconds(BiomeEnvironmentStreamer::RetryDelay);
  streamer.Load().Forget();
  EXPECT_TRUE(streamer.IsLoaded());
}

}  // namespace
}  // namespace adventures
