#pragma once
// A reward: its picture, how much of it, its rarity's colour, and how near he is to it.
//
//   pieces::RewardCard("Reward", 208).Keep(_card)
//   _card->Set({.amount = "300", .state = RewardState::Ready});
//   _icons.Bind(_card->icon, item->Icon());                    or _card->icon->SetSprite("money")

#include <string>

#include "engine/ui/make.h"
#include "game/core/screens/pieces/rarity.h"

namespace core {

// Next is the one that he works for; Ready shines and can be taken.
enum class RewardState { Locked, Next, Ready, Taken };

class RewardCardView : public engine::Component {
 public:
  static engine::make::Element Make(std::string name, float size);
  explicit RewardCardView(float size) : _size(size) {}

  engine::Ref<engine::Image> icon;
  engine::Button& Button();  // who asks for it makes the card one that can be pressed

  struct Look {
    std::string amount = {};  // or a short name; may be empty
    Rarity rarity = Rarity::Common;
    RewardState state = RewardState::Next;
    bool keepsAmount = false;  // also when it is taken
  };
  void Set(const Look& look);
  void SetState(RewardState state);
  RewardState State() const { return _look.state; }
  // A small picture on its corner, as a lock or a film; empty: none.
  void SetSign(const std::string& sprite, const std::string& color = "accent");

 private:
  void Show();
  float _size;
  Look _look;
  engine::Ref<engine::Label> _amount;
  engine::Ref<engine::Node> _check, _sign;
};

namespace pieces {
inline engine::make::Element RewardCard(std::string name, float size = 208) {
  return RewardCardView::Make(std::move(name), size);
}
}  // namespace pieces

}  // namespace core
