/*
 * Tries the tabs, the buttons worked by keys, offers that come up unasked, the yes-no dialog and
 * the key caps in a test engine. The tests build a screen or a dialog, feed it taps or input
 * events, and compare what the handlers noted or the caps show with what is expected. The waiting
 * between the steps matters: a button takes no key in the frame in which it came up, and an
 * unasked one takes nothing for a while longer.
 */
#include "game/core/screens/pieces.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

class PiecesTest : public testing::Test {
 protected:
  // The finger is made from the engine, so the engine has to be declared first.
  engine::test::TestEngine engine;
  engine::test::Finger finger{engine};
};

TEST_F(PiecesTest, TabsShowOnePageAndTellOnlyOfChanges) {
  engine::Ref<TabBar> tabs;
  engine::make::Screen("Test")
      .With(pieces::Tabs("Tabs", {{"First", WordIDs::buy}, {"Second", WordIDs::free}}).Center().Keep(tabs))
      .Build();
  auto &first = engine::Node::Create("Page"), &second = engine::Node::Create("Page");
  tabs->SetPage(0, first);
  tabs->SetPage(1, second);
  std::vector<int> heard;
  tabs->OnSelected.Add([&](int index) { heard.push_back(index); });
  // First is chosen from the start, so only the first tap on Second is a change.
  for (const char* tab : {"First", "Second", "Second"}) finger.Tap(tab);
  EXPECT_EQ(heard, std::vector{1});
  EXPECT_FALSE(first.IsActive());
  EXPECT_TRUE(second.IsActive());
}

TEST_F(PiecesTest, OfTwoOffersThatWaitForOneKeyItAnswersTheNewer) {
  engine::Node& screen = engine::make::Screen("Test").Build();
  std::string answers;
  auto offer = [&](const char* name, float x) {
    // The handler hides its own button, so the next Enter has to go to the other one. The two
    // stand 600 units apart, as a covered button would get no key.
    WithKey(engine::make::Button(name, name), "AcceptCall")
        .Center(x, 0)
        .OnClick(nullptr, [&, name] { answers += name, screen.Find(name)->SetActive(false); })
        .Build(screen);
    engine.Frames(2);
  };
  offer("newer", 300);
  // This one is built first, but hiding it and showing it again puts it at the end of the list of
  // shown buttons, and that order decides.
  screen.Find("newer")->SetActive(false);
  offer("older", -300);
  screen.Find("newer")->SetActive(true);
  engine::TheInput().Feed({.kind = engine::InputEvent::Kind::MouseMove, .delta = {3, 0}});
  engine.Frames(2);
  auto cap = [&](const char* name) {
    return screen.Find(name)->FindBelow("Key")->Require<engine::CanvasGroup>().alpha;
  };
  EXPECT_EQ(cap("newer"), 1);
  EXPECT_EQ(cap("older"), 0) << "one of them is named Enter";
  for (const char* answered : {"newer", "newerolder"}) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Enter});
    engine.Frames(1);
    EXPECT_EQ(answers, answered);
    // The key has to come up before it can go down a second time.
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = engine::Key::Enter});
    engine.Frames(1);
  }
}

TEST_F(PiecesTest, AKeyIsForWhatHeMeansMostAndForNothingElse) {
  using engine::Key;
  engine::Node& screen = engine::make::Screen("Test").Build();
  std::string answers;
  // All five wait for the same action, so only their use, their place and their age decide between
  // them.
  auto add = [&](const char* name, float x, KeyFor use) {
    engine::Node& button = engine::make::Button(name, name)
                               .Center(x, 0)
                               .Component<PressedByKey>(std::string("AcceptCall"), use)
                               .OnClick(nullptr, [&, name] { answers += name; })
                               .Build(screen);
    if (use == KeyFor::Offer) button.AddComponent<Unasked>();
  };
  add("question ", -450, KeyFor::Answer);
  add("under the cross ", -200, KeyFor::Sight);
  add("beside ", 50, KeyFor::Near);
  add("farther off ", 300, KeyFor::Near);
  add("toast ", 550, KeyFor::Offer);  // the newest
  engine::Node& weapons = engine::make::Button("Weapons", "")
                              .Center(0, 200)
                              .Component<UsesKeys>(std::vector<std::string>{"NextWeapon"})
                              .Build(screen);
  engine.Frames(2);
  auto press = [&](Key key) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    engine.Frames(1);
    // Read while the press is still fresh: true means that no button has taken the key, so the
    // game hears it too.
    const bool isLeft = engine::TheInput().WentDown("AcceptCall");
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
    engine.Frames(1);
    return isLeft;
  };
  // PadRight also belongs to NextWeapon. A question and what is under the cross take it all the
  // same, while things near him would leave it to the game, so those are tried with Enter. Each
  // button is hidden after its answer, and the next in rank comes forward.
  for (auto [meant, key] :
       {std::pair("question ", Key::PadRight), std::pair("under the cross ", Key::PadRight),
        std::pair("beside ", Key::Enter), std::pair("farther off ", Key::Enter)}) {
    answers.clear();
    EXPECT_FALSE(press(key)) << "somebody else would hear it too";
    EXPECT_EQ(answers, meant);
    screen.Find(meant)->SetActive(false);
  }
  answers.clear();
  // Only the toast is left, and an offer leaves PadRight to Weapons.
  EXPECT_TRUE(press(Key::PadRight)) << "it takes the next weapon";
  EXPECT_EQ(answers, "");
  press(Key::Enter);
  EXPECT_EQ(answers, "") << "he pressed before he could read it";
  // After this wait the toast is no longer new, and the same Enter presses it.
  engine.Seconds(0.9);
  press(Key::Enter);
  EXPECT_EQ(answers, "toast ");
  // With Weapons hidden no control claims PadRight, so the toast gets it; the answer from before
  // is still in the string.
  weapons.SetActive(false);
  press(Key::PadRight);
  EXPECT_EQ(answers, "toast toast ");
}

TEST_F(PiecesTest, WhatComesUpUnderAThumbThatIsAtWorkIsNotPressed) {
  int bought = 0;
  // Unasked sits on the screen, not on the button, and holds back a finger just as it does a key.
  engine::make::Screen("Test")
      .Component<Unasked>()
      .With(engine::make::Button("Buy", "").Center().OnClick(nullptr, [&bought] { ++bought; }))
      .Build();
  engine.Frames(2);
  finger.Tap("Buy");
  EXPECT_EQ(bought, 0);
  engine.Seconds(0.9);
  finger.Tap("Buy");
  EXPECT_EQ(bought, 1);
}

TEST_F(PiecesTest, ADialogGivesOneAnswerToAFingerOrAKeyAndGivesTheMouseBack) {
  using Kind = engine::InputEvent::Kind;
  // An empty key means that the finger taps the button of that name.
  const std::pair<std::string, engine::Key> answers[] = {{"Yes", {}},
                                                         {"No", {}},
                                                         {"Yes", engine::Key::Enter},
                                                         {"No", engine::Key::N},
                                                         {"No", engine::Key::Escape}};
  for (const auto& [button, key] : answers) {
    // Both handlers add to one string, so a second answer would show, as in YesNo.
    std::string answer;
    YesNoDialog::Ask({.title = "Sure?", .onYes = [&] { answer += "Yes"; }, .onNo = [&] { answer += "No"; }});
    engine.Seconds(0.3);
    EXPECT_TRUE(FreesCursor::IsWanted());
    if (key == engine::Key()) {
      finger.Tap(button);
    } else {
      // The release is fed too, so that the next round starts with the key up.
      for (Kind kind : {Kind::KeyDown, Kind::KeyUp}) {
        engine::TheInput().Feed({.kind = kind, .key = key});
        engine.Frames(1);
      }
    }
    EXPECT_EQ(answer, button);
    EXPECT_FALSE(engine::TheUi().FindElement("Question"));
    EXPECT_FALSE(FreesCursor::IsWanted());
  }
}

TEST_F(PiecesTest, ACapNamesTheKeyOfWhatHePlaysWithNow) {
  auto& cap = engine::make::Screen("Test").With(pieces::KeyHint("E"), pieces::KeyHint("Q")).Build();
  auto seen = [&] {
    std::string all;
    for (auto& hint : cap.Children()) {
      if (hint->Require<engine::CanvasGroup>().alpha > 0) all += hint->GetFirstBelow<engine::Label>()->Text();
    }
    return all;
  };
  using Kind = engine::InputEvent::Kind;
  // The steps build on each other: keyboard, pad, finger, and back to the keyboard's caps by
  // moving the mouse.
  const std::pair<engine::InputEvent, const char*> steps[] = {
      {{.kind = Kind::KeyDown, .key = engine::Key::W}, "EQ"},
      {{.kind = Kind::KeyDown, .key = engine::Key::PadSouth}, "X"},  // a pad has no button for Q
      {{.kind = Kind::TouchDown, .finger = 1}, ""},
      {{.kind = Kind::MouseMove, .delta = {3, 0}}, "EQ"}};
  for (const auto& [event, caps] : steps) {
    engine::TheInput().Feed(event);
    engine.Frames(1);
    EXPECT_EQ(seen(), caps);
  }
  auto& cover = engine::make::Screen("Cover", 1).With(engine::make::Shade()).Build();
  engine.Frames(2);
  EXPECT_EQ(seen(), "") << "the keys don't reach what lies behind";
  // Nothing is pressed or moved after this; the caps have to come back just because the cover is
  // gone.
  cover.Destroy();
  engine.Frames(2);
  EXPECT_EQ(seen(), "EQ");
}

}  // namespace
}  // namespace core
