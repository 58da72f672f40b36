#include "game/core/screens/pieces/item_card_view.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"

namespace core {

void ItemCardView::SetTexts(std::string name, std::string remark) {
  if (title) title->SetText(std::move(name));
  note->GetNode().SetActive(!remark.empty());
  note->SetText(std::move(remark));
}

void ItemCardView::SetColor(engine::Color color) {
  _color = color;
  Light(*backdrop, color);
}

// A card on a shelf turns white; one in a window gets a frame.
void ItemCardView::SetSelected(bool selected) {
  if (frame) return frame->SetActive(selected);
  button->SetStyle(engine::TheLook().Button(selected ? "chosen tab" : "tab"));
}

void ItemCardView::SetSign(ItemSign kind) {
  constexpr const char* kIcons[] = {"", "", "check", "skin", "lock"};
  const bool isLocked = kind == ItemSign::Locked;
  newTag->SetActive(kind == ItemSign::New);
  sign->SetActive(kind > ItemSign::New);
  if (kind > ItemSign::New) {
    Light(sign->Require<engine::Image>(), engine::TheLook().ColorOf(isLocked ? "off" : "confirm"));
    sign->Child(0).Require<engine::Image>().SetSprite(kIcons[int(kind)]);
  }
  // Locked things keep their colours, so that he wants them.
  icon->color.a = isLocked ? 0.75f : 1;
  Light(*backdrop, isLocked ? Asleep(_color) : _color, isLocked ? 0.1f : 0.35f);
}

}  // namespace core
