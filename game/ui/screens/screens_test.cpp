#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/modes/player_machine.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/testing/routine_host.h"
#include "game/ui/screens/dialogue_screen.h"
#include "game/ui/screens/fade_screen.h"

namespace ui {
namespace {

class FadeScreenTest : public testing::Test {
 protected:
  FadeScreenTest() { fade.Init(); }
  FadeScreen::Callback Note(std::string what) {
    return [this, what] { heard += what + (fade.IsFaded() ? " " : "(clear) "); };
  }
  static bool CoversTheScreen() { return engine::TheUi().BoxAt({5, 5}); }

  engine::test::TestEngine engine;
  FadeScreen& fade = FadeScreen::Build(engine::Node::Create("Fade"));
  std::string heard;
};

TEST_F(FadeScreenTest, CoversAndUncoversOnGameTime) {
  EXPECT_FALSE(CoversTheScreen());
  fade.FadeIn(Note("in"));
  engine::TheClock().SetTimeScale(0);
  engine.Seconds(2);
  EXPECT_EQ(heard, "");
  engine::TheClock().SetTimeScale(1);
  engine.Seconds(0.6);
  EXPECT_TRUE(CoversTheScreen());
  fade.FadeOut(Note("out"));
  engine.Seconds(0.7);
  EXPECT_EQ(heard, "in ");
  engine.Seconds(0.2);
  EXPECT_EQ(heard, "in out ");
  EXPECT_FALSE(fade.IsFaded() || CoversTheScreen());
}

TEST_F(FadeScreenTest, WhoeverComesLateIsCalledBackToo) {
  fade.FadeIn(Note("first"));
  fade.FadeIn(Note("covering"));
  engine.Seconds(0.6);
  fade.FadeIn(Note("covered"));
  fade.FadeOut(Note("out"));
  fade.FadeIn(Note("uncovering"));
  EXPECT_EQ(heard, "first covering covered ");
  engine.Seconds(1.5);
  EXPECT_EQ(heard, "first covering covered out uncovering ");
  EXPECT_TRUE(CoversTheScreen());
}

TEST(DialogueScreenTest, RequestsOfOneFrameAreShownOneAfterAnother) {
  using core::WordIDs;
  engine::test::TestEngine engine;
  state::PlayerMachine player;
  game::test::RoutineHost host;
  story::DialogueController dialogue(host);
  auto& screen = DialogueScreen::Build(engine::Node::Create("Dialogue"));
  screen.Init(player, dialogue);
  screen.AddListeners();
  auto line = [] {
    engine::Node* label = engine::TheUi().FindElement("Line");
    return label ? label->Require<engine::Label>().Text() : "none";
  };

  dialogue.Show(WordIDs::job_taxi, WordIDs::buy, {});
  dialogue.Hide();
  dialogue.Show(WordIDs::job_taxi, WordIDs::free, {});
  engine.Seconds(0.36);
  EXPECT_EQ(line(), core::Ln::Get(WordIDs::buy));
  engine.Seconds(0.5);
  EXPECT_EQ(line(), core::Ln::Get(WordIDs::free));
  dialogue.Show(WordIDs::job_taxi, WordIDs::retry, {});
  EXPECT_EQ(line(), core::Ln::Get(WordIDs::retry)) << "in place";
  EXPECT_THROW(engine::TheUi().TapPoint("NextLine"), engine::InvalidOperation) << "only in a cut scene";
  EXPECT_THROW(engine::TheUi().TapPoint("Interactions"), engine::InvalidOperation);
  dialogue.Hide();
  engine.Seconds(0.3);
  EXPECT_EQ(line(), "none");
}

}  // namespace
}  // namespace ui
