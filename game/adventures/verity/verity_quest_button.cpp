/*
 * Puts a component on a node that the display already has, which shows or hides that node as the
 * quest moves on and passes clicks to the quest handler.
 */
#include "game/adventures/verity/verity_quest_button.h"

#include "engine/ui/controls.h"
#include "game/adventures/verity/verity_quest_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/ui/hud/game_play_screen.h"

namespace adventures {
namespace {

class VerityQuestButton : public engine::Component {
 public:
  explicit VerityQuestButton(VerityQuestHandler& quest) : _quest(quest) {
    // The three events share one answer: the quest is asked anew whether it waits, whichever step
    // was reached.
    for (auto* event :
         {&quest.OnQuestActivatedEvent, &quest.OnFollowerCapturedEvent, &quest.OnBossSpawnedEvent})
      event->Add(this, [this] { GetNode().SetActive(!_quest->IsWaiting()); });
    quest.OnQuestCompletedEvent.Add(this, [this] { GetNode().SetActive(false); });
  }
  void OnCreated() override {
    GetNode().Require<engine::Button>().OnClick.Add(this, [this] {
      // A click after the quest has gone does nothing.
      if (_quest) _quest->InvokeVerityButtonClicked();
    });
  }

 private:
  engine::Ref<VerityQuestHandler> _quest;
};

}  // namespace

void AddVerityQuestButton(scene::GamePlayHandler& game, VerityQuestHandler& quest) {
  auto* display = game.UIGameHandler ? game.UIGameHandler->Get<ui::GamePlayScreen>() : nullptr;
  engine::Node* button = display ? display->GetNode().FindBelow("Verity") : nullptr;
  // Without a game screen or such a node, nothing is added and nothing is reported.
  if (button) button->AddComponent<VerityQuestButton>(quest);
}

}  // namespace adventures
