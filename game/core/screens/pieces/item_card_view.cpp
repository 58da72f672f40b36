#include "game/core/screens/pieces/item_card_view.h"

#include "engine/scene/node.h"
#include "engine/ui/text/label.h"

namespace core {

void ItemCardView::SetTexts(std::string name, std::string remark) {
  title->SetText(std::move(name));
  note->GetNode().SetActive(!remark.empty());
  note->SetText(std::move(remark));
}

void ItemCardView::SetColor(engine::Color color) {
  backdrop->color = color * 0.85f;
  backdrop->hasGradient = true;
  backdrop->gradient = engine::Color::Lerp(color, {}, 0.35f);
}

void ItemCardView::SetSelected(bool selected) { frame->SetActive(selected); }

void ItemCardView::SetLocked(bool locked) {
  padlock->SetActive(locked);
  icon->color = locked ? engine::Color(0.1f, 0.14f, 0.25f, 0.7f) : engine::Color();
}

}  // namespace core
