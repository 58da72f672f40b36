#pragma once
// The lines of a dialogue, in a panel at the bottom. Requests wait in a queue, so that none cuts the panel's
// coming or going short. In a dialogue's cut scene it also has a button for the next line, and a bar.

#include <deque>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Button;
class Canvas;
class Label;
class Slider;
}  // namespace engine
namespace state {
class PlayerMachine;
}
namespace story {
class DialogueController;
}

namespace ui {

class AbstractRunnable;

class DialogueScreen : public engine::Component {
 public:
  static DialogueScreen& Build(engine::Node& node);
  void Init(state::PlayerMachine& playerMachine, story::DialogueController& dialogueController);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  enum class DialogueAction { Hide, Show };
  enum class DialogueQueueState { Ready, Progress };
  enum class DialogueState { Hidden, Visible };
  struct DialogueCommand {
    DialogueAction Action;
    core::WordIDs Title{}, Text{};
  };
  void Request(DialogueCommand command);
  void TryProcessQueue();
  void ShowDialogue(core::WordIDs title, core::WordIDs text);
  void HideDialogue();
  void OnShowDialogueFinished();
  void OnHideDialogueFinished();
  void SetInteractions(bool shown);

  engine::Ref<engine::Canvas> _canvas;
  engine::Ref<AbstractRunnable> _showDialogue, _hideDialogue, _showDialogueInteractions,
      _hideDialogueInteractions;
  engine::Ref<engine::Slider> _dialogueProgress;
  engine::Ref<engine::Label> _titleLabel, _textLabel;
  engine::Ref<engine::Button> _nextButton;
  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<story::DialogueController> _dialogueController;
  core::Subscriptions _listening;
  std::deque<DialogueCommand> _commands;
  DialogueQueueState _queueState = DialogueQueueState::Ready;
  DialogueState _dialogueState = DialogueState::Hidden;
};

}  // namespace ui
