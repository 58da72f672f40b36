#pragma once

#include "game/shop/window/unite_shop_screen.h"

namespace shop {

// What every window that sells something sounds like. Its buttons click by themselves.
class InteractionSounds : public IInteractionFeedbacks {
 public:
  void PlayClickFeedback() override {}
  void PlayPurchaseFeedback() override;
  void PlayDeficitFeedback() override;
  void PlayConfirmFeedback() override;
};

}  // namespace shop
