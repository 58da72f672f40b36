#include "game/ui/screens/dialogue_screen.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

const ScreenRow<DialogueScreen> row("DialogueScreen", [](scene::GamePlayHandler& game, DialogueScreen& self) {
  self.Init(*game.PlayerMachine, *game.Find<story::DialogueController>());
});

}  // namespace

DialogueScreen& DialogueScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<DialogueScreen>();
  engine::Ref<engine::Node> panel, interactions;
  auto speaker = pieces::Plate("Speaker", "name tag")
                     .At(Place::LeftTop, 32, -28)
                     .Pad({24, 8})
                     .With(make::Text("", "card title").Tint("panel").Keep(self._titleLabel));
  auto next = make::IconButton("NextLine", "next", "primary")
                  .At(Place::Right, -112)
                  .Keep(self._nextButton)
                  .Component<core::PressedByKey>(std::string("Interact"))
                  .With(pieces::KeyHint("E").At(Place::RightTop, -16, -16));
  make::Screen("Dialogue", core::CanvasOrder::kDialogue)
      .Keep(self._canvas)
      .With(
          core::ScreenPlan::kDialogue(pieces::Plate("Lines", "window"))
              .Width(800)
              .MinSize(0, 160)
              .Pad({40, 44, 40, 40})
              .Keep(panel)
              .With(
                  make::Text("").Named("Line").FontSize(32).Keep(self._textLabel), speaker,
                  make::Layer("Interactions")
                      .Keep(interactions)
                      .Do([&self](engine::Node& lines) {  // a tap anywhere on the lines goes on too
                        lines.Require<engine::Box>().blocksTouches = true;
                        lines.AddComponent<engine::Button>().OnClick.Add(
                            [&self] { self._nextButton->Click(); });
                      })
                      .With(
                          make::Bar("Progress").Edge(Place::Bottom, 8, {40, 16}).Keep(self._dialogueProgress),
                          next)))
      .Build(node);
  self._showDialogue = shows::SlideIn(*panel, {0, -240});
  self._hideDialogue = shows::SlideOut(*panel, {0, -240});
  self._showDialogueInteractions = shows::FadeIn(*interactions);
  self._hideDialogueInteractions = shows::FadeOut(*interactions);
  self._canvas->SetEnabled(false);
  return self;
}

void DialogueScreen::Init(state::PlayerMachine& playerMachine,
                          story::DialogueController& dialogueController) {
  _playerMachine = playerMachine;
  _dialogueController = dialogueController;
  _showDialogue->SetStartState();
  _hideDialogueInteractions->SetFinishState();
}

void DialogueScreen::AddListeners() {
  _listening.Add(_dialogueController->OnShow, [this](core::WordIDs title, core::WordIDs text, auto) {
    Request({DialogueAction::Show, title, text});
  });
  _listening.Add(_dialogueController->OnHide, [this] { Request({DialogueAction::Hide}); });
  state::CutSceneState& cutScene = _playerMachine->CutSceneState;
  _listening.Add(cutScene.OnDialogueEnterEvent, [this](auto*) {
    _dialogueProgress->SetValue(0);
    SetInteractions(true);
  });
  _listening.Add(cutScene.OnDialogueExitEvent, [this] { SetInteractions(false); });
  _listening.Add(cutScene.OnProgressDialogueEvent,
                 [this](float percent) { _dialogueProgress->SetValue(percent); });
  _listening.Add(_nextButton->OnClick, _dialogueController.Get(),
                 &story::DialogueController::NextDialogueItem);
  _listening.Add(_showDialogue->Events().onComplete, this, &DialogueScreen::OnShowDialogueFinished);
  _listening.Add(_hideDialogue->Events().onComplete, this, &DialogueScreen::OnHideDialogueFinished);
}

void DialogueScreen::Request(DialogueCommand command) {
  _commands.push_back(command);
  TryProcessQueue();
}

void DialogueScreen::TryProcessQueue() {
  if (_queueState == DialogueQueueState::Progress || _commands.empty()) return;
  DialogueCommand command = _commands.front();
  _commands.pop_front();
  _queueState = DialogueQueueState::Progress;
  command.Action == DialogueAction::Show ? ShowDialogue(command.Title, command.Text) : HideDialogue();
}

void DialogueScreen::ShowDialogue(core::WordIDs title, core::WordIDs text) {
  _canvas->SetEnabled(true);
  _titleLabel->SetText(core::Ln::Get(title));
  _titleLabel->GetNode().Parent()->SetActive(!_titleLabel->Text().empty());
  _textLabel->SetText(core::Ln::Get(text));
  _dialogueState == DialogueState::Visible ? OnShowDialogueFinished() : _showDialogue->Run();
}

void DialogueScreen::HideDialogue() {
  _dialogueState == DialogueState::Hidden ? OnHideDialogueFinished() : _hideDialogue->Run();
}

void DialogueScreen::OnShowDialogueFinished() {
  _queueState = DialogueQueueState::Ready;
  _dialogueState = DialogueState::Visible;
  TryProcessQueue();
}

void DialogueScreen::OnHideDialogueFinished() {
  _queueState = DialogueQueueState::Ready;
  _dialogueState = DialogueState::Hidden;
  _canvas->SetEnabled(false);
  TryProcessQueue();
}

void DialogueScreen::SetInteractions(bool shown) {
  (shown ? _hideDialogueInteractions : _showDialogueInteractions)->Stop();
  (shown ? _showDialogueInteractions : _hideDialogueInteractions)->Run();
}

}  // namespace ui
