// The pieces that do something by themselves.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/flights.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pieces/pointing_finger.h"
#include "game/core/screens/pieces/road.h"
#include "game/core/screens/windows/talk_card.h"

namespace core {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Ref;

// The finger is built from the engine and so must be declared after it: members are made in this
// order.
class LivePiecesTest : public testing::Test {
 protected:
  engine::test::TestEngine engine;
  engine::test::Finger finger{engine};
};

// Counts the calls of the fill callback, which shows how many stops were really filled out of the
// hundred.
TEST_F(LivePiecesTest, ALongRoadFillsOnlyTheCellsInView) {
  Ref<RoadView> road;
  int filled = 0;
  auto fill = [&](RoadStop& stop) {
    ++filled;
    stop.SetStone(std::to_string(stop.index + 1), false);
    stop.above->Set({.amount = std::to_string(stop.index)});
  };
  make::Screen("Test").With(pieces::Road("Road", {}, fill).Edge(engine::Place::Top, 600).Keep(road)).Build();
  engine.Frames(2);
  road->Show(100, 60.5f);
  const int atOnce = filled;
  EXPECT_LT(atOnce, 14);
  // Show leaves the view at the start, though the road is walked up to 60.5: stop 0 is there and
  // stop 61 is not.
  ASSERT_TRUE(road->Stop(0));
  EXPECT_FALSE(road->Stop(61));
  road->ScrollTo(60.5f);
  engine.Frames(3);
  // The count goes on from the first fill, so the jump may add one more viewful at most. Filling
  // the sixty stops on the way would break this.
  EXPECT_LE(filled, 2 * atOnce);
  ASSERT_TRUE(road->Stop(61));
  // Stones are numbered from 1 and stops from 0, so stop 61 reads "62".
  EXPECT_EQ(road->Stop(61)->GetNode().Find("Stone")->GetFirstBelow<engine::Label>()->Text(), "62");
  const engine::Rect place = road->Stop(61)->GetNode().Require<engine::Box>().ScreenRect();
  EXPECT_TRUE(place.x > 0 && place.Right() < engine::TheUi().ScreenSize().x);
  road->ScrollTo(99);
  // Of 100 stops the last has index 99; asking for 100 gives nothing.
  EXPECT_TRUE(road->Stop(99));
  EXPECT_FALSE(road->Stop(100));

  road->Show(3, 1);  // shorter than the screen: it lies in the middle
  engine.Frames(2);
  const float middle = road->Stop(1)->GetNode().Require<engine::Box>().ScreenRect().Center().x;
  EXPECT_NEAR(middle, engine::TheUi().ScreenSize().x / 2, 2);
}

// The listeners write into one string, so the checks cover how often each event came and in which
// order.
TEST_F(LivePiecesTest, APriceThatIsTooDearLeadsToThePageThatHelps) {
  Ref<PriceButtonView> buy;
  std::string told;
  Node& screen = make::Screen("Test").With(pieces::ActButton("Buy").Center().Keep(buy)).Build();
  buy->OnBuyEvent.Add([&] { told += "buy "; });
  buy->OnTooDearEvent.Add([&] { told += "balance "; });
  buy->SetPrice(31500, PriceButtonView::Currency::Tokens, 45000);
  EXPECT_EQ(buy->button->label->Text(), "<size=65%><s>45,000</s></size> <sprite=token> 31,500");
  finger.Tap("Buy");
  buy->SetAffordable(false);
  finger.Tap("Buy");
  finger.Tap("Buy");  // it still shakes
  // The shake takes 0.35 s and tells at its end, so half a second sees it through. Of the two taps
  // only the first counts: the second falls into the shake.
  engine.Seconds(0.5);
  EXPECT_EQ(told, "buy balance ");

  struct Page : engine::Tracked {};
  auto page = std::make_unique<Page>();
  // This listener is tied to the page, which goes while the button still shakes. When the event
  // comes, only the first listener is left to add its word.
  buy->OnTooDearEvent.Add(page.get(), [&] { told += "a page that has closed meanwhile "; });
  finger.Tap("Buy");
  page.reset();
  engine.Seconds(0.5);
  EXPECT_EQ(told, "buy balance balance ");

  finger.Tap("Buy");
  screen.Destroy();
  // One long frame takes the tween past its end just after the screen was destroyed, and still
  // nothing may be told.
  engine.Frames(1, 0.5);  // in which the shaking ends as well
  EXPECT_EQ(told, "buy balance balance ");
}

// The first round keeps the target, the second destroys it in mid-flight; both must tell the same.
TEST_F(LivePiecesTest, WhatFliesArrivesOnceThoughItsTargetHasGone) {
  Node& screen =
      make::Screen("Test").With(make::Picture("From", 50, 50).Center(), make::Picture("To", 50, 50)).Build();
  std::string told;
  for (bool isGone : {false, true}) {
    // With the game's time standing still, the icons arrive only if their tweens run on unscaled
    // time.
    engine::TheClock().SetTimeScale(0);
    Flights::Send({.sprite = "money",
                   .count = 3,
                   .from = screen.Find("From"),
                   .to = screen.Find("To"),
                   .onArrived = [&](int number) { told += std::to_string(number); },
                   .onLast = [&] { told += "last "; }});
    // The three leave at 0, 0.06 and 0.12 s and need 0.7 s each. So at 0.2 s all are in the air,
    // and the last lands at 0.82 s, well within the second that follows.
    engine.Seconds(0.2);
    if (isGone) screen.Destroy();
    engine.Seconds(1);
  }
  EXPECT_EQ(told, "012last 012last ");
  // The flight's own screen must be gone too, not just its icons.
  EXPECT_FALSE(engine::TheUi().FindElement("Flight"));
}

TEST_F(LivePiecesTest, ACountdownEndsOnce) {
  Ref<CountdownText> time;
  make::Screen("Test")
      .With(pieces::Countdown("Time").Do([&](Node& node) { time = node.GetFirstBelow<CountdownText>(true); }))
      .Build();
  int ended = 0;
  time->OnEnded.Add([&] { ++ended; });
  // After 1.5 s there are 63.5 s left, which the cast to whole seconds cuts to 63: "01:03".
  const float end = engine::TheClock().UnscaledTime() + 65;
  time->Count([end] { return TimeSpan::FromSeconds(int64_t(end - engine::TheClock().UnscaledTime())); });
  engine.Seconds(1.5);
  EXPECT_EQ(time->GetNode().Require<engine::Label>().Text(), "01:03");
  // Goes well past the end, so that a countdown that told again at a later update would be caught.
  engine.Seconds(70);
  EXPECT_EQ(ended, 1);
}

// Each key must lead to one callback and no other. The string is new in each round, so a "yes"
// followed by a "close" would fail as well.
TEST_F(LivePiecesTest, WhoeverTalksGetsOneAnswer) {
  const std::pair<engine::Key, const char*> answers[] = {
      {engine::Key::Enter, "yes"}, {engine::Key::N, "no"}, {engine::Key::Escape, "close"}};
  for (const auto& [key, expected] : answers) {
    std::string told;
    TalkCard::Open({.portrait = "hud/mascot_hunter",
                    .name = "Rolf",
                    .text = "Help!",
                    .yes = "Yes",
                    .no = "Later",
                    .onYes = [&] { told += "yes"; },
                    .onNo = [&] { told += "no"; },
                    .onClose = [&] { told += "close"; }});
    engine.Seconds(0.3);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    engine.Frames(1);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
    engine.Frames(2);
    EXPECT_EQ(told, expected);
    EXPECT_FALSE(TalkCard::Shown());
  }
}

TEST_F(LivePiecesTest, AFingerLeavesWhatItPointsAtReadableAndStaysOnItsPage) {
  // Five buttons of 100 make 500 units in a view of 300, so the list can scroll the first one out
  // of sight.
  auto list = make::Column(0);
  for (const char* name : {"First", "Second", "Third", "Fourth", "Fifth"})
    list.With(make::Button(name, name).Size(300, 100));
  make::Screen("Page").With(make::Scroll("List", list).Size(400, 300).Center()).Build();
  engine.Frames(2);
  Node& first = *engine::TheUi().FindElement("First");
  PointAt(first);
  engine.Frames(2);
  Node* finger = engine::TheUi().FindElement("PointingFinger");
  ASSERT_TRUE(finger);
  const engine::Rect words = first.GetFirstBelow<engine::Label>()->GetBox().ScreenRect();
  const engine::Rect hand = finger->Require<engine::Box>().ScreenRect(),
                     button = first.Require<engine::Box>().ScreenRect();
  // Heights grow upwards: the hand begins below the middle of the words, which leaves them
  // readable.
  EXPECT_LT(hand.Top(), words.Center().y);
  EXPECT_GT(hand.Top(), button.y - 30) << "it touches the button";
  EXPECT_FALSE(finger->IsBelow(*engine::TheUi().FindElement("List"))) << "the next line would cover it";

  // Zero is the lower end of the list, where the first button is out of view; 1 brings it back to
  // the top.
  engine::TheUi().FindElement("List")->Require<engine::ScrollView>().SetNormalized({0, 0});
  engine.Frames(2);
  EXPECT_FALSE(finger->IsActive()) << "its button is out of view";
  engine::TheUi().FindElement("List")->Require<engine::ScrollView>().SetNormalized({0, 1});
  engine.Frames(2);
  EXPECT_TRUE(finger->IsActive());
  finger = nullptr;
  // The local pointer hides the fixture's finger of the same name, hence "this". The press itself
  // takes the pointing finger away.
  this->finger.Tap("First");
  engine.Frames(2);
  EXPECT_FALSE(engine::TheUi().FindElement("PointingFinger"));
}

}  // namespace
}  // namespace core
