#include "game/adventures/guide/adventure_defeat_screen.h"

#include "engine/engine.h"
#include "engine/ui/make.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/screens/screen_row.h"

namespace adventures {
namespace {

namespace make = engine::make;
using core::WithKey;

const ui::ScreenRow<AdventureDefeatScreen> row("AdventureDefeatScreen");

engine::Label* LabelOf(const engine::Ref<engine::Button>& button) {
  return button->GetNode().GetFirstBelow<engine::Label>(true);
}

}  // namespace

AdventureDefeatScreen& AdventureDefeatScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<AdventureDefeatScreen>();
  engine::Ref<engine::Button> goOn, leave;
  auto button = [](const char* name, const char* style) { return make::Button(name, " ", style).Grow(); };
  make::Screen("AdventureDefeat", core::CanvasOrder::kRespawn)
      .Keep(self._canvas)
      .Component<core::FreesCursor>()
      .With(
          make::Panel("Choice", "window")
              .At(engine::Place::Bottom, 0, 64)
              .MinSize(640, 0)
              .Pad(24)
              .Gap(16)
              .With(make::Text("", "card title").Align(engine::Place::Center).Keep(self._title),
                    make::Row(16).With(
                        WithKey(button("LeaveIsland", "normal").OnClick(&self, &AdventureDefeatScreen::Exit),
                                "RejectCall")
                            .Keep(leave),
                        WithKey(button("GoOn", "primary").OnClick(&self, &AdventureDefeatScreen::Continue),
                                "AcceptCall")
                            .Keep(goOn)),
                    make::Bar("TimeToChoose")
                        .Height(12)
                        .Do([](engine::Node& bar) { bar.Require<engine::Box>().fitsWidth = true; })
                        .Keep(self._time)))
      .Build(node);
  self._continueLabel = LabelOf(goOn);
  self._exitLabel = LabelOf(leave);
  self.SetShown(false);
  return self;
}

void AdventureDefeatScreen::Show(const std::string& title, const std::string& continueLabel,
                                 const std::string& exitLabel, std::function<void()> onContinue,
                                 std::function<void()> onExit) {
  _title->SetText(title);
  _continueLabel->SetText(continueLabel);
  _exitLabel->SetText(exitLabel);
  _onContinue = std::move(onContinue), _onExit = std::move(onExit);
  _timeTween.Stop();
  _timeTween = engine::TheTweens().Float(this, 1, 0, [this](float share) { _time->SetValue(share); },
                                         {.duration = TimeToChoose, .ease = engine::ease::Linear});
  SetShown(true);
}

void AdventureDefeatScreen::Choose(const std::function<void()>& choice) {
  auto chosen = choice;  // it may show the screen again
  Hide();
  if (chosen) chosen();
}

void AdventureDefeatScreen::ChooseDefault() {
  if (IsOpen()) Continue();
}

void AdventureDefeatScreen::Hide() {
  SetShown(false);
  _timeTween.Stop();
  _onContinue = _onExit = nullptr;
}

bool AdventureDefeatScreen::IsOpen() const { return _canvas->IsEnabled(); }

void AdventureDefeatScreen::SetShown(bool shown) {
  _canvas->SetEnabled(shown);
  _canvas->GetNode().Require<core::FreesCursor>().SetEnabled(shown);
}

}  // namespace adventures
