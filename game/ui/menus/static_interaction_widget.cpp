/*
 * Builds a hidden card and fills it from the world::IStaticInteraction on the same node. Make puts
 * the widget beside the button, OnEnabled copies the entry's title and text into the labels, and
 * OnClick passes a press on to the entry. The entry has to be on the node before the card is
 * switched on, or the labels keep the text they had.
 */
#include "game/ui/menus/static_interaction_widget.h"

#include "engine/ui/finger_rules.h"
#include "game/core/screens/pieces.h"
#include "game/world/interactables/menu_entries.h"

namespace ui {

namespace make = engine::make;

make::Element StaticInteractionWidget::Make(std::string name, const std::string& icon) {
  auto words =
      make::Column(0).Grow().With(make::Title("", "card title").OneLine(18), make::Text("", "small"));
  return make::Panel(std::move(name))
      .Width(400)
      .MinSize(0, 96)
      .Pad(16)
      .With(make::Row().With(core::pieces::Badge(icon, "sky", 64), words))
      .Component<engine::PressedAtRest>()
      .Hidden()
      .Do([](engine::Node& node) {
        auto& button = node.AddComponent<engine::Button>();
        button.image = node.Require<engine::Image>();
        button.SetStyle(engine::TheLook().Button("card"));
        button.OnClick.Add(&node.AddComponent<StaticInteractionWidget>(), &StaticInteractionWidget::OnClick);
      });
}

void StaticInteractionWidget::OnEnabled() {
  auto* interaction = GetNode().GetComponent<world::IStaticInteraction>();
  if (!interaction) return;
  GetNode().FindBelow("Title")->Require<engine::Label>().SetText(interaction->GetTitle());
  GetNode().FindBelow("Text")->Require<engine::Label>().SetText(interaction->GetText());
}

void StaticInteractionWidget::OnClick() {
  // It is looked up afresh at each press, so a node without an entry just ignores the press.
  if (auto* interaction = GetNode().GetComponent<world::IStaticInteraction>()) interaction->Interact();
}

}  // namespace ui
