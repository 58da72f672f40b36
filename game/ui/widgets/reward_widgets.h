#pragma once
// What a job or a mission pays, and small texts that their screens fill.

#include <string>

#include "engine/ui/make.h"

namespace ui {

class SimpleRewardsWidget : public engine::Component {
 public:
  // A row with money and tokens. Keep the widget.
  static engine::make::Element Make(float fontSize = 40);

  // Nothing to pay hides that half.
  void SetRewardMoney(int value) { _money.Set(value); }
  void SetRewardToken(int value) { _tokens.Set(value); }
  void HideRewardMoney() { _money.container->SetActive(false); }
  void HideRewardToken() { _tokens.container->SetActive(false); }

 private:
  struct Amount {
    engine::Ref<engine::Node> container;
    void Set(int value);
  } _money, _tokens;
};

// The card of a new order.
class StartOrderInfoWidget : public engine::Component {
 public:
  static engine::make::Element Make();
  void OnEnabled() override;

  void SetIcon(const engine::Sprite* sprite) { _iconImage->SetSprite(sprite); }
  void SetTitle(std::string text) { _titleText->SetText(std::move(text)); }
  void SetDescription(std::string text) { _descriptionText->SetText(std::move(text)); }
  void SetRewardMoney(int value) { _rewards->SetRewardMoney(value); }
  void SetRewardToken(int value) { _rewards->SetRewardToken(value); }

 private:
  engine::Ref<engine::Image> _iconImage;
  engine::Ref<engine::Label> _titleText, _descriptionText;
  engine::Ref<SimpleRewardsWidget> _rewards;
};

class IconTextWidget : public engine::Component {
 public:
  static engine::make::Element Make(const std::string& icon);
  void SetText(std::string text) { GetNode().GetFirstBelow<engine::Label>(true)->SetText(std::move(text)); }
};

}  // namespace ui
