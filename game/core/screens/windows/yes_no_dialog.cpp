#include "game/core/screens/windows/yes_no_dialog.h"

#include "engine/ui/ui_tweens.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace core {

namespace make = engine::make;

YesNoDialog& YesNoDialog::Ask(Question question) {
  if (question.yes.empty()) question.yes = Ln::Get(WordIDs::button_yes);
  if (question.no.empty()) question.no = Ln::Get(WordIDs::button_no);
  if (!question.price.empty()) question.yes += "  " + question.price;
  auto& dialog = engine::Node::Create("YesNoDialog").AddComponent<YesNoDialog>(question);
  auto answer = [&](const char* name, const std::string& text, const char* style, bool yes) {
    return make::Button(name, text, style)
        .Grow()
        .OnClick(&dialog, [&dialog, yes] { dialog.Answer(yes); })
        .Component<PressedByKey>(std::string(yes ? "AcceptCall" : "RejectCall"))
        .Do([yes](engine::Node& node) {
          if (!yes) node.AddComponent<PressedByKey>("Menu");
        })
        .With(pieces::KeyHint(yes ? "Enter" : "N").At(engine::Place::RightTop, -12, -16));
  };
  auto picture = make::Row().Along(engine::LayoutGroup::Align::Center);
  if (question.picture.IsEmpty()) {
    picture.Hidden();
  } else {
    picture.With(make::Icon("", 240).Do(
        [&](engine::Node& node) { dialog._icons.Bind(node.Require<engine::Image>(), question.picture); }));
  }
  engine::Ref<engine::Node> window;
  make::Screen("Question", CanvasOrder::kDialogs)
      .Component<FreesCursor>()
      .Component<TakesMenuKey>()
      .With(make::Shade(), make::Panel("Window", "window")
                               .Width(800)
                               .Center()
                               .Pad(40)
                               .Gap(32)
                               .Keep(window)
                               .With(make::Title(question.title).Align(engine::Place::Center), picture,
                                     make::Text(question.text, "muted").Align(engine::Place::Center),
                                     make::Row(24).With(answer("No", question.no, "danger", false),
                                                        answer("Yes", question.yes, "confirm", true))))
      .Build(dialog.GetNode());
  engine::ShowElement(*window);
  return dialog;
}

void YesNoDialog::Answer(bool yes) {
  std::function<void()> then = std::move(yes ? _question.onYes : _question.onNo);
  GetNode().Destroy();
  if (then) then();
}

}  // namespace core
