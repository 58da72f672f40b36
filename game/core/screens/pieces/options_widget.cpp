/*
 * Keeps an index within the count and tells listeners when it is set. The buttons wrap round at
 * both ends, while an index from outside is clamped.
 */
#include "game/core/screens/pieces/options_widget.h"

#include <algorithm>

#include "engine/ui/controls.h"

namespace core {

void OptionsWidget::SetIndex(int index) {
  SetIndexValue(index);
  OnIndexChanged(_index);
}
// Of 5 options, 7 becomes 4. With none, the minimum is -1 and the outer max lifts it to 0.
void OptionsWidget::SetIndexValue(int index) { _index = std::max(0, std::min(index, _count - 1)); }
void OptionsWidget::SetInitValues(int count, int index) {
  // The count goes first, since the index is clamped by it.
  SetCount(count);
  SetIndexValue(index);
}
void OptionsWidget::SetInteractable(bool interactable) {
  previousButton->SetInteractable(interactable);
  nextButton->SetInteractable(interactable);
}

void OptionsWidget::OnEnabled() {
  previousButton->OnClick.Add(this, &OptionsWidget::Previous);
  nextButton->OnClick.Add(this, &OptionsWidget::Next);
}
void OptionsWidget::OnDisabled() {
  if (previousButton) previousButton->OnClick.Remove(this, &OptionsWidget::Previous);
  if (nextButton) nextButton->OnClick.Remove(this, &OptionsWidget::Next);
}

void OptionsWidget::Next() { SetIndex(_index + 1 < _count ? _index + 1 : 0); }
void OptionsWidget::Previous() { SetIndex(_index > 0 ? _index - 1 : _count - 1); }

}  // namespace core
