/*
 * Plays a dialogue item by item in a coroutine and shows it through the player's cut scene. Play
 * moves the iterator on by time or trigger; the iterator's events call the handlers here, which
 * change the text and the cut scene. AddListeners must therefore run before a dialogue starts.
 */
#include "game/story/dialogues/dialogue_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/modes/player_machine.h"

namespace story {

void DialogueController::AddListeners() {
  _listening.Add(_dialogueIterator.OnStartedEvent, this, &DialogueController::OnStartedDialogue);
  _listening.Add(_dialogueIterator.OnNextEvent, this, &DialogueController::OnNextDialogueItem);
  _listening.Add(_dialogueIterator.OnCompleteEvent, this, &DialogueController::OnCompleteDialogue);
}

void DialogueController::StartDialogue(std::shared_ptr<DialogueTree> dialogue, std::function<void()> onStart,
                                       std::function<void()> onComplete) {
  _routine =
      _gamePlayHandler.StartCoroutine(Play(std::move(dialogue), std::move(onStart), std::move(onComplete)));
}

void DialogueController::StopDialogue() {
  if (!IsDialogueInProgress()) return;
  _gamePlayHandler.StopCoroutine(std::exchange(_routine, {}));
  // Called by hand, since the stopped routine no longer takes the iterator to its end. For the
  // same reason neither onComplete nor dialogue->Complete() runs.
  OnCompleteDialogue();
}

// Takes its arguments by value: the coroutine outlives the call that made it, and references could
// dangle.
engine::Routine DialogueController::Play(std::shared_ptr<DialogueTree> dialogue,
                                         std::function<void()> onStart, std::function<void()> onComplete) {
  // A trigger left from before would skip the first item.
  _nextDialogueItemTrigger = false;
  _dialogueIterator.Start(dialogue->GetItems());
  // An empty dialogue ends here without any of the callbacks.
  if (!dialogue->HasItems()) co_return;
  if (onStart) onStart();
  dialogue->Start();

  float timer = 0;
  while (!_dialogueIterator.IsComplete()) {
    co_yield engine::Wait::Frame();
    float duration = _dialogueIterator.GetCurrentItem()->GetDuration();
    timer += engine::TheClock().DeltaTime();
    OnProgressDialogue(timer / duration);
    // With a duration of 2 seconds, 1.9 waits and 2.1 moves on. The 0.1 over is dropped, and the
    // progress just reported was 1.05, so it can pass 1.
    if (timer < duration && !_nextDialogueItemTrigger) continue;
    _dialogueIterator.Next();
    _nextDialogueItemTrigger = false;
    timer = 0;
  }
  if (onComplete) onComplete();
  dialogue->Complete();
}

// He may never have got into it, or a death may have taken him out.
bool DialogueController::IsInItsCutScene() const {
  return _playerMachine->CutSceneState.IsDialoguePresented();
}

void DialogueController::OnStartedDialogue(DialogueItem& item) {
  // Outside exploration no cut scene begins. The routine still runs through its items, and the
  // later handlers leave the player alone.
  if (!_playerMachine->ExplorationState.IsActive()) return;
  _playerMachine->StartDialogueCutScene(&item);
  Show(item.GetTitle(), item.GetText(), item.GetDialogueType());
}

void DialogueController::OnNextDialogueItem(DialogueItem& item) {
  if (!IsInItsCutScene()) return;
  _playerMachine->ContinueDialogue(&item);
  Hide();
  Show(item.GetTitle(), item.GetText(), item.GetDialogueType());
}

void DialogueController::OnProgressDialogue(float percent) {
  if (IsInItsCutScene()) _playerMachine->ProgressDialogue(percent);
}

void DialogueController::OnCompleteDialogue() {
  // Hides in any case, since the text may still be up after the player has left the cut scene.
  Hide();
  if (IsInItsCutScene()) _playerMachine->FinishDialogueCutScene();
}

static const scene::SceneObject<DialogueController> row(
    "DialogueController",
    [](scene::GamePlayHandler& game) { return std::make_unique<DialogueController>(game); },
    [](scene::GamePlayHandler& game, DialogueController& self) { self.Init(*game.PlayerMachine); },
    &scene::GamePlayHandler::DialogueController);

}  // namespace story
