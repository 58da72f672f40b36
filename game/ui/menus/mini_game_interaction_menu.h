#pragma once
// A job before it starts: the ladder of its levels with what each pays and gives, and how far the player is.

#include "game/core/assets/icon_scope.h"
#include "game/ui/menus/panel_menu.h"
#include "game/world/interactables/menu_entries.h"

namespace ui {

class MiniGameInteractionMenu : public PanelMenu {
 public:
  static MiniGameInteractionMenu& Build(engine::Node& node);
  world::MenuType GetMenuType() const override { return world::MenuType::MiniGameInteraction; }
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  void OnLateUpdate() override;

 private:
  void FitInto(float room) override;
  void BuildLadder();
  engine::make::Element RewardCard(int level, float multiplier);
  void OnStart();

  engine::Ref<engine::Label> _title, _currentXpValueText;
  engine::Ref<engine::Image> _icon, _mascotImage;
  engine::Ref<engine::Node> _levelsContainer;
  engine::Ref<engine::Slider> _progressSlider;
  engine::Ref<engine::ScrollView> _pageScrollRect;
  engine::Ref<engine::Box> _scrollTarget;  // until the ladder has been laid out and scrolled to it
  engine::Ref<world::IMiniGameInteraction> _interaction;
  core::IconScope _icons{"MiniGameMenu"};
};

}  // namespace ui
