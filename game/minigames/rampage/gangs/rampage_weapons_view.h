#pragma once
// Before a fight: a better weapon for money, one to borrow for an advert, and a while in which nothing hurts.

#include "game/core/screens/windows/base_screen_view.h"

namespace core {
class PriceButtonView;
class RewardCardView;
}  // namespace core
namespace engine {
class Button;
class Label;
}  // namespace engine

namespace minigames {

// Packs of money, for whom the weapon is too dear.
struct RampagePurchasePageView {
  engine::Ref<engine::Node> root, ProductsTransform;
  engine::Ref<engine::Button> CloseButton;
};

class RampageWeaponsScreenView : public core::BaseScreenView {
 public:
  static void Build(engine::Node& node);

  struct Tile {
    engine::Ref<engine::Node> root;
    engine::Ref<engine::Label> title;
    engine::Ref<core::RewardCardView> card;
    engine::Ref<core::PriceButtonView> button;
  };
  engine::Ref<engine::Node> weaponsPage;
  Tile soft, reward, power;
  engine::Ref<engine::Button> CloseButton;
  RampagePurchasePageView PurchasePage;
};

}  // namespace minigames
