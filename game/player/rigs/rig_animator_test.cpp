/*
 * Plays whole hops against a simulated clock and compares what the callbacks told, where the actor
 * is and how his bones lie. The fixture provides person, actor, seat and animator; the tests vary
 * door, roof and hat, or take something away in mid-hop.
 */
#include "game/player/rigs/rig_animator.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "game/npc/model/person.h"
#include "game/npc/people/people_fixture.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/movement/player_settings.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/testing/routine_host.h"

namespace player {
namespace {

using engine::Node;
using engine::Vec3;

// Somebody stands at the origin, three metres from a seat with a grip for the left hand.
struct RigAnimatorTest : testing::Test, npc::test::Yard {
  // The seat is its own pivot and the grip hangs below it, so moving the seat moves both. Door and
  // headroom stay zero: he comes from above and doesn't duck unless a test sets them.
  RigAnimatorTest() {
    actor.Init(*person.node);
    seat.pivot = seat.GetNode();
    seat.pivot->SetPose({3, 0.6f, 0}, engine::Quat::Yaw(90));
    grip.SetLocalPosition({-0.2f, 0.4f, 0.35f});
    seat.rigSettings.items = {{RigEffector::LeftHand, grip}};
  }
  // Each callback adds its word to one string, so a comparison covers order, repetition and
  // absence at once.
  void Board() {
    hops.VehicleBoarding(
        bot, actor, &seat, [this] { told += "seated "; }, [this] { told += "done "; },
        [this] { told += "cancelled "; });
  }

  npc::HumanBotUnit& bot = Spawn("worker");
  npc::Person person = npc::MakePerson(nullptr, npc::Outfit());
  RiggedActor& rigged = person.node->AddComponent<RiggedActor>();
  npc::HumanActorUnit actor;
  RigUniversal& seat = Node::Create("Seat").AddComponent<RigUniversal>();
  Node& grip = Node::Create("Grip", &seat.GetNode());
  // Declared before the animator, which keeps a reference to it.
  game::test::RoutineHost host;
  RigAnimator hops{host, *engine::TheContent().Find<RigAnimatorSettings>("settings/boarding")};
  std::string told;
};

TEST_F(RigAnimatorTest, HeHopsOntoHisSeatRidesAlongAndHopsOffAgain) {
  Board();
  // The seat is at 0.6 m, so a height above 1 m shows that he really rises over it.
  EXPECT_TRUE(engine.RunUntil([&] { return actor.Position().y > 1; }, 1));
  engine.Seconds(1);
  EXPECT_EQ(told, "seated done ");
  // Once he is seated, the rig has to take him along: the hand must be on the grip after one
  // frame, 6 m further on.
  seat.pivot->SetPosition({9, 0.6f, 0});
  engine.Frames(1);
  EXPECT_LT(Vec3::Distance(person.skeleton->Get(npc::Bone::LeftHand).Position(), grip.Position()), 0.01f);

  hops.VehicleUnBoarding(bot, actor, bot.Position(), bot.Rotation(), [&] { told += "out"; });
  EXPECT_TRUE(engine.RunUntil([&] { return actor.Position().y > 1.6f; }, 1));
  engine.Seconds(1);
  EXPECT_EQ(told, "seated done out");
  // Leaving has to free the seat for the next one.
  EXPECT_FALSE(seat.Actor);
  EXPECT_LT(Vec3::Distance(person.skeleton->Get(npc::Bone::LeftHand).Position(),
                           bot.Brain()->GetNode().FindBelow("LeftHand")->Position()),
            0.1f);
}

TEST_F(RigAnimatorTest, UnderARoofHeComesAndGoesByTheDoor) {
  // Beside the seat, outside the 0.5 m circle that counts as inside below.
  seat.door = {0.9f, 0, 0};
  float highestInside = 0;
  auto watch = [&](const char* end) {
    EXPECT_TRUE(engine.RunUntil(
        [&] {
          const Vec3 head = person.skeleton->Get(npc::Bone::Head).Position(),
                     from = head - seat.pivot->Position();
          if (actor.IsVisible() && from.Flat().Length() < 0.5f)
            highestInside = std::max(highestInside, from.y);
          return told.ends_with(end);
        },
        2));
  };
  Board();
  watch("done ");
  hops.VehicleUnBoarding(bot, actor, bot.Position(), bot.Rotation(), [&] { told += "out"; });
  watch("out");
  // The lower bound shows that he was seen inside at all, since the height starts at 0; the upper
  // one is the roof he must not pass through.
  EXPECT_GT(highestInside, 0.6f);
  EXPECT_LT(highestInside, 1);
}

// Measures the same knee before and after a hop out. Release and Respawn must leave nothing of the
// person's pose, or the second measurement would differ.
TEST_F(RigAnimatorTest, WhoHasHoppedOutSitsInHisNextLifeLikeAnybody) {
  auto kneeOnTheSeat = [&] {
    actor.Respawn({}, {});
    actor.SetRig(seat);
    engine.Frames(2);
    return person.skeleton->Get(npc::Bone::LeftLowerLeg).Position();
  };
  const Vec3 usual = kneeOnTheSeat();
  hops.VehicleUnBoarding(bot, actor, bot.Position(), bot.Rotation(), nullptr);
  engine.Seconds(2);
  actor.Release();
  EXPECT_LT(Vec3::Distance(kneeOnTheSeat(), usual), 0.05f);
}

TEST_F(RigAnimatorTest, TallHatsDuckUnderTheRoof) {
  auto headAbove = [&](npc::Hat hat, float headRoom) {
    npc::Outfit outfit;
    outfit.hat = hat;
    person.renderer->SetModel(npc::MakeFigureModel(outfit));
    seat.headRoom = headRoom;
    actor.SetRig(seat);
    engine.Frames(20);
    return person.skeleton->Get(npc::Bone::Head).Position().y - seat.pivot->Position().y;
  };
  const float usual = headAbove(npc::Hat::CookHat, 0);
  // Neither of these two ducks: one has no hat under the roof, the other has a hat but no roof.
  EXPECT_NEAR(headAbove(npc::Hat::None, 1.05f), usual, 0.01f);
  const float ducked = headAbove(npc::Hat::CookHat, 1.05f);
  EXPECT_LT(ducked, usual - 0.1f);
  // With time standing still, the ducking must come out the same over 20 frames and not add up.
  engine::TheClock().SetTimeScale(0);
  EXPECT_NEAR(headAbove(npc::Hat::CookHat, 1.05f), ducked, 0.01f) << "he sinks through the floor in a pause";
}

TEST_F(RigAnimatorTest, AHopEndsWithWhatItNeeds) {
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { Board(); }, "seated done "},  // only the second one
      {[&] { seat.GetNode().SetActive(false); }, "cancelled "},
      {[&] { actor.Release(); }, ""},
      {[&] { hops.Dispose(); }, ""}};
  for (const auto& [happens, expected] : cases) {
    told.clear();
    // Undoes the second case, which has switched the seat off.
    seat.GetNode().SetActive(true);
    actor.Respawn({}, {});
    Board();
    engine.Seconds(0.1);
    happens();
    engine.Seconds(1.5);
    EXPECT_EQ(told, expected);
    // However the hop ended, nothing of the person's pose may stay on the actor.
    EXPECT_EQ(rigged.PoseWeight(), 0);
  }
}

}  // namespace
}  // namespace player
