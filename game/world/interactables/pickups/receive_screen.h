#pragma once
// The screen on which a chest shows what was in it, a card for each thing.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Button;
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine
namespace ui {
class AbstractRunnable;
}

namespace world {

// One card. Its template is "ui/fun_guns_card".
class FunGunsContentItem : public engine::Component {
 public:
  engine::Ref<engine::Node> rays, counterContainer;
  engine::Ref<engine::Image> background, icon;
  engine::Ref<engine::Label> title, counter;
  engine::Ref<engine::Button> button;
  engine::Ref<ui::AbstractRunnable> selectedState, deselectedState;
  engine::Event<FunGunsContentItem&> OnClickEvent;

  void Initialize(state::ItemObject& item) { _item = &item; }
  void SetSelected(bool selected);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClick();

  state::ItemObject* _item = nullptr;
  bool _isSelected = false;
};

class FunGunsPurchasesScreen : public engine::Component {
 public:
  engine::Ref<engine::Node> list;
  engine::Ref<engine::Button> takeButton;
};

class InteractivePickupReceiveScreen : public engine::Component {
 public:
  // On this node, which it switches off, and with a FunGunsPurchasesScreen beside it.
  static InteractivePickupReceiveScreen& Build(engine::Node& node);

  void PlayClickFeedback();
  void PlayPurchaseFeedback();
  void PlayDeficitFeedback();
  void PlayConfirmFeedback();

 private:
  engine::Ref<engine::FeedbackPlayer> _clickFeedback, _purchaseFeedback, _deficitFeedback, _confirmFeedback;
};

}  // namespace world
