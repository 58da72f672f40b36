#pragma once
// A panel that presents what the player looks at. The walking HUD has one for each type of menu, and calls:
//   TrySetInteraction   when his look moves onto another thing of that type; the panel may still be off
//   Show                if that was accepted; StopHideCountdown instead when it is visible already
//   ShowHideCountdown   in each frame after he has looked away, for HideDelay seconds; then Hide

#include "engine/scene/node.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace ui {

class IInteractionMenuUi {
 public:
  virtual ~IInteractionMenuUi() = default;
  virtual world::MenuType GetMenuType() const = 0;
  virtual bool TrySetInteraction(world::IMenuInteractable& interactable) = 0;
  virtual bool IsVisible() const = 0;
  virtual void Show() = 0;
  virtual void Hide() = 0;
};

class AbstractInteractionMenuUi : public engine::Component, public IInteractionMenuUi {
 public:
  world::MenuType GetMenuType() const override { return world::MenuType::None; }
  virtual float HideDelay() const { return 0; }  // seconds
  virtual void ShowHideCountdown(float /*remaining: 1 to 0*/) {}
  virtual void StopHideCountdown() {}

  bool IsVisible() const final { return _isVisible; }
  void Show() final { SetVisible(true); }
  void Hide() final { SetVisible(false); }

 private:
  void SetVisible(bool visible) {
    _isVisible = visible;
    GetNode().SetActive(visible);
  }
  bool _isVisible = false;
};

}  // namespace ui
