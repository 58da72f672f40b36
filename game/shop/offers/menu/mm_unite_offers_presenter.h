#pragma once
// The offers in the main menu: a row of those that the player has not bought, and the window of the one he taps.

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/offers/single/offer_panel.h"
#include "game/shop/window/interaction_sounds.h"

namespace shop {

class UniteContentPresenter;
class UnitePurchasesPresenter;

class MmUniteOffersView : public engine::Component, public InteractionSounds {
 public:
  static MmUniteOffersView& Build(engine::Node& node);
  engine::Ref<engine::Node> offersList, offerScreen;
  OfferPanel panel;
};

class MmUniteOffersPresenter : public engine::Tracked {
 public:
  static constexpr const char* Placement = "main_menu";

  MmUniteOffersPresenter(ShopProvider& shop, state::EventMachine& events, MmUniteOffersView& view);
  ~MmUniteOffersPresenter();
  engine::Event<> OnOfferShowEvent, OnOfferHideEvent;

  static engine::Task<> Create(engine::Ref<MmUniteOffersPresenter> self);  // loads the pictures
  void Populate();

 private:
  void ShowOffer(const ProductItemData& product);
  void Buy();
  void OnPurchaseTaken();
  void Close();
  void HideOffer();
  void Report(const char* action) const;

  ShopProvider& _shopProvider;
  state::EventMachine& _eventMachine;
  engine::Ref<MmUniteOffersView> _view;
  const std::vector<ProductItemData*>& _products;
  core::IconScope _icons{"MenuOffers"};
  std::unique_ptr<UniteContentPresenter> _contentPresenter;
  std::unique_ptr<UnitePurchasesPresenter> _purchasesPresenter, _previousPurchases;
  const ProductItemData* _shown = nullptr;
  core::Subscriptions _listening;
};

}  // namespace shop
