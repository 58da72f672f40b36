/*
 * Plays dialogues of zero to three lines through DialogueController on test time, with a
 * PlayerMachine beside it. The fixture listens to the controller, the tree and the caller's
 * callback and writes what they say into one string: a word's number for a line shown, '-' for one
 * taken away. A single comparison thus checks both what happened and in which order.
 */
#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/testing/routine_host.h"

namespace story {
namespace {

using state::PlayerState;

class DialogueTest : public testing::Test {
 protected:
  DialogueTest() {
    player.Start();
    controller.Init(player);
    controller.AddListeners();
    controller.OnShow.Add([this](auto, core::WordIDs text, auto) { heard += std::to_string(int(text)); });
    controller.OnHide.Add([this] { heard += '-'; });
  }

  // Its lines are the words 1, 2 ...
  void Start(int lines) {
    // Only the text is given, so each line keeps the default duration of 10 seconds.
    DialogueTreeData data;
    for (int i = 1; i <= lines; ++i) data.items.push_back({.text = core::WordIDs(i)});
    auto tree = DialogueTree::CreateFromData(data);
    tree->OnCompleteEvent.Add([this] { heard += " tree"; });
    controller.StartDialogue(tree, nullptr, [this] { heard += " caller"; });
  }

  engine::test::TestEngine engine;
  // The controller keeps a reference to the host, so the host is declared first.
  game::test::RoutineHost host;
  state::PlayerMachine player;
  DialogueController controller{host};
  std::string heard;
};

TEST_F(DialogueTest, LinesEndByTimeOrByOneTapAFrame) {
  Start(3);
  EXPECT_EQ(player.GetCurrentState(), PlayerState::CutScene);
  engine.Seconds(9.9);
  EXPECT_EQ(heard, "1");
  engine.Seconds(0.2);
  controller.NextDialogueItem();
  controller.NextDialogueItem();
  engine.Frames(3);
  EXPECT_EQ(heard, "1-2-3");
  controller.NextDialogueItem();
  engine.Frames(1);
  EXPECT_FALSE(controller.IsDialogueInProgress());
  controller.StopDialogue();
  EXPECT_EQ(heard, "1-2-3- caller tree");
  EXPECT_EQ(player.GetCurrentState(), PlayerState::Exploration);
}

TEST_F(DialogueTest, AStoppedOneLeavesNeitherLineNorCutScene) {
  Start(2);
  controller.StopDialogue();
  engine.Seconds(21);
  EXPECT_EQ(heard, "1-");
  EXPECT_EQ(player.GetCurrentState(), PlayerState::Exploration);
}

TEST_F(DialogueTest, ItRunsOutUnseenWhileHeLiesOnTheGround) {
  player.StartRagdoll();
  Start(2);
  engine.Seconds(21);
  EXPECT_EQ(heard, "- caller tree");
  EXPECT_EQ(player.GetCurrentState(), PlayerState::Ragdoll);
}

TEST_F(DialogueTest, OneWithoutLinesStartsNothing) {
  Start(0);
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(controller.IsDialogueInProgress());
}

}  // namespace
}  // namespace story
