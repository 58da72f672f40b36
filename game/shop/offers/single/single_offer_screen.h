#pragma once
// One offer over the game. It goes when it has been bought, closed or has run out.

#include <string>

#include "engine/base/event.h"
#include "game/shop/offers/single/offer_panel.h"
#include "game/shop/window/interaction_sounds.h"

namespace state {
class EventMachine;
}
namespace ui {
class AbstractRunnable;
}

namespace shop {

class SingleOfferScreen : public engine::Component, public InteractionSounds {
 public:
  OfferPanel panel;
  engine::Ref<ui::AbstractRunnable> showRunnable, hideRunnable;  // the second switches the screen off

  engine::Event<> OnDisableEvent;

  virtual void Init(ShopProvider& shop, const engine::Sprite* cover, const ProductItemData& product,
                    state::EventMachine& events, const std::string& placement);
  void Hide();
  void OnPurchaseComplete();

  void OnCreated() override;
  void OnUpdate() override;
  void OnDisabled() override;

 protected:
  engine::Ref<ShopProvider> _shopProvider;
  const ProductItemData* _data = nullptr;

 private:
  void OnBuyClicked();
  void Close();
  void Report(const char* action) const;
  void ShowTimeLeft();

  state::EventMachine* _eventMachine = nullptr;
  std::string _placement;
  bool _requestInterstitial = false, _isHiding = false;
  float _nextTick = 0;  // unscaled time
};

// For who is new here: the thing itself has a name, and the saving is as large as the offer says.
class NoviceSingleOfferScreen : public SingleOfferScreen {
 public:
  engine::Ref<engine::Label> mainProductTitle;
  void Init(ShopProvider& shop, const engine::Sprite* cover, const ProductItemData& product,
            state::EventMachine& events, const std::string& placement) override;
};

}  // namespace shop
