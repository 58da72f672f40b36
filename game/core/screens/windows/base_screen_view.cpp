#include "game/core/screens/windows/base_screen_view.h"

#include "engine/scene/node.h"

namespace core {

bool BaseScreenView::IsValid() const { return !GetNode().IsBeingDestroyed(); }

void BaseScreenView::Show() {
  if (!IsValid()) return;
  GetNode().SetActive(true);
  OnShowEvent();
}

void BaseScreenView::Hide() {
  if (!IsValid()) return;
  GetNode().SetActive(false);
  OnHideEvent(true);
}

void BaseScreenView::OnDestroyed() { OnHideEvent(false); }

}  // namespace core
