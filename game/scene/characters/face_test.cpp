#include "game/scene/characters/face.h"

#include <gtest/gtest.h>

#include "game/npc/people/people_fixture.h"

namespace scene {
namespace {

struct FaceTest : testing::Test, npc::test::Yard {};

TEST_F(FaceTest, ItBlinksRagesAtABlowAndStaysShutInDeath) {
  npc::NpcBrain& brain = *Spawn("gang_boss").Brain();
  Face& face = *brain.GetNode().GetFirstBelow<Face>();
  auto shows = [&](FaceState state, double seconds) {
    return engine.RunUntil([&] { return face.State() == state; }, seconds);
  };
  face.StopBlinking();
  EXPECT_FALSE(shows(FaceState::Closed, 10));
  face.StartBlinking();
  EXPECT_TRUE(shows(FaceState::Closed, 10));
  EXPECT_TRUE(shows(FaceState::Opened, 0.5));

  face.Sleep();
  face.StartBlinking();  // somebody has come near
  EXPECT_FALSE(shows(FaceState::Opened, 5));
  face.Wake();
  EXPECT_EQ(face.State(), FaceState::Opened);

  for (int blows = 0; blows < 30 && face.State() != FaceState::Rage; ++blows) brain.OnDamage(1);
  EXPECT_EQ(face.State(), FaceState::Rage);
  brain.Kill();
  face.StartBlinking();
  EXPECT_FALSE(shows(FaceState::Opened, 4)) << "neither the end of the rage nor a blink opens them";
}

}  // namespace
}  // namespace scene
