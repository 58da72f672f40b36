#pragma once
// The button that refills an empty weapon: at once for an advert, or through a dialog that offers money too.

#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/base/forward.h"

namespace ui {

class ServiceAdOfferScreen;

class AmmoRechargeWidget : public engine::Component {
 public:
  // Keep its AmmoRechargeWidget; showing and hiding it is the owner's business.
  static engine::make::Element Make(std::string name, float size = 128);

  engine::Event<> OnAdChargeEvent;
  engine::Event<> OnFreeChargeEvent;  // for money

  // As often as the HUD is refreshed. `isOwned`: the weapon is not merely rented.
  void Init(const state::PurchasableObject& pack, int price, bool isOwned, state::EventMachine& eventMachine,
            bool isAdAvailable);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void OnCharge();

  engine::Ref<engine::Label> _ammoCountText;
  engine::Ref<ServiceAdOfferScreen> _reloadAdOfferScreen;
  bool _isAdAvailable = false;  // without one, only the dialog has something to offer
};

}  // namespace ui
