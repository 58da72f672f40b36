#pragma once
// The menus with a single button, and the one without any.

#include "game/ui/menus/panel_menu.h"
#include "game/world/interactables/menu_entries.h"

namespace ui {

class UIHoldButton;

class SimpleInteractionMenu : public PanelMenu {
 public:
  static SimpleInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::SimpleInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  void OnUpdate() override { UpdateHold(); }
  void OnDisabled() override;

 private:
  core::ScreenSpot Spot() const override;
  bool IsHoldRequired() const { return _hold && _hold->IsHoldRequired(); }
  void UpdateHold();
  void OnClick();

  engine::Ref<UIHoldButton> _button;
  engine::Ref<engine::Node> _adsIcon, _softIcon, _holdHint;
  engine::Ref<world::ISimpleInteraction> _interaction;
  engine::Ref<world::IHoldInteraction> _hold;
};

// The collector's event.
class EventActionInteractionMenu : public PanelMenu {
 public:
  static EventActionInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::EventActionInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  void OnUpdate() override { ShowRefreshTime(); }

 private:
  void ShowRefreshTime();
  void OnClick();

  engine::Ref<engine::Label> _title, _text, _record, _refreshText;
  engine::Ref<engine::Node> _button, _refreshBox;
  engine::Ref<world::IEventActionInteraction> _interaction;
};

// Nothing of its own to see: the entry opens the offer's screen.
class OfferInteractionMenu : public AbstractInteractionMenuUi {
 public:
  static OfferInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::OfferInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
};

}  // namespace ui
