#pragma once
// Plays one dialogue at a time: puts the player into its cut scene, and tells the dialogue screen which line to show.

#include <functional>

#include "engine/async/routine.h"
#include "game/core/screens/subscriptions.h"
#include "game/story/dialogues/dialogue_tree.h"

namespace core {
class ICoroutineHandler;
}
namespace state {
class PlayerMachine;
}

namespace story {

class DialogueController : public engine::Tracked {
 public:
  static constexpr float DefaultItemDuration = DialogueItemData::kDefaultDuration;

  explicit DialogueController(core::ICoroutineHandler& host) : _gamePlayHandler(host) {}
  void Init(state::PlayerMachine& playerMachine) { _playerMachine = &playerMachine; }
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  engine::Event<core::WordIDs /*title*/, core::WordIDs /*text*/, DialogueType> OnShow;
  engine::Event<> OnHide;

  // Stop a running one first. Both callbacks may be empty; a tree without lines calls neither.
  void StartDialogue(std::shared_ptr<DialogueTree> dialogue, std::function<void()> onStart,
                     std::function<void()> onComplete);
  bool IsDialogueInProgress() const { return _routine && !_dialogueIterator.IsComplete(); }
  void StopDialogue();  // takes its line and its cut scene away; it does not count as completed
  void NextDialogueItem() { _nextDialogueItemTrigger = true; }

  // A single line, without a cut scene.
  void Show(core::WordIDs title, core::WordIDs text, DialogueType type) { OnShow(title, text, type); }
  void Hide() { OnHide(); }

 private:
  engine::Routine Play(std::shared_ptr<DialogueTree> dialogue, std::function<void()> onStart,
                       std::function<void()> onComplete);
  void OnStartedDialogue(DialogueItem& item);
  void OnNextDialogueItem(DialogueItem& item);
  void OnProgressDialogue(float percent);
  void OnCompleteDialogue();
  bool IsInItsCutScene() const;

  core::ICoroutineHandler& _gamePlayHandler;
  DialogueIterator _dialogueIterator;
  engine::RoutineHandle _routine;
  state::PlayerMachine* _playerMachine = nullptr;
  core::Subscriptions _listening;
  bool _nextDialogueItemTrigger = false;
};

}  // namespace story
