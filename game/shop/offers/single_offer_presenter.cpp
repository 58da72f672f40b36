#include "game/shop/offers/single_offer_presenter.h"

#include "engine/base/errors.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/single/single_offer_screen.h"
#include "game/shop/window/pages/unite_content_presenter.h"
#include "game/shop/window/pages/unite_purchases_presenter.h"

namespace shop {

SingleOfferPresenter::SingleOfferPresenter(ShopProvider& shop, services::AdvertsProvider& adverts,
                                           const ProductItemData& data, const core::TemplateReference& screen,
                                           state::EventMachine& events)
    : _shopProvider(shop),
      _advertsProvider(adverts),
      _data(data),
      _eventMachine(events),
      _screenCreator(screen) {}
SingleOfferPresenter::~SingleOfferPresenter() { SingleOfferPresenter::Dispose(); }

void SingleOfferPresenter::Show(std::function<void()> onComplete, const std::string& placement) {
  if (_visible || !_data.HasOffer()) {
    if (onComplete) onComplete();
    return;
  }
  _advertsProvider.HideCounter();
  _visible = true;
  _onComplete = std::move(onComplete);
  Load(this, placement).Forget();
}

engine::Task<> SingleOfferPresenter::Load(engine::Ref<SingleOfferPresenter> self, std::string placement) {
  const auto isOver = [&self] { return !self || !self->_visible; };
  try {
    const engine::Sprite* cover = co_await self->_cover.Load(self->_data.offer->cover);
    if (isOver()) co_return;
    SingleOfferScreen* screen = co_await self->_screenCreator.InstantiateAsync();
    if (!isOver()) self->Fill(*screen, cover, placement);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    if (self) self->Dispose();
  }
}

void SingleOfferPresenter::Fill(SingleOfferScreen& screen, const engine::Sprite* cover,
                                const std::string& placement) {
  _contentListPresenter = std::make_unique<UniteContentPresenter>(*screen.panel.contents);
  _contentListPresenter->Populate(_shopProvider.CreateContentItems(_data.lots));
  _purchasesPresenter = std::make_unique<UnitePurchasesPresenter>(
      _shopProvider, screen, std::vector<const ProductItemData*>{&_data});
  _purchasesPresenter->OnTakeEvent.Add(&screen, &SingleOfferScreen::OnPurchaseComplete);
  screen.OnDisableEvent.Add(this, &SingleOfferPresenter::Dispose);
  screen.Init(_shopProvider, cover, _data, _eventMachine, placement);
}

void SingleOfferPresenter::Dispose() {
  if (!std::exchange(_visible, false)) return;
  _contentListPresenter.reset();
  _purchasesPresenter.reset();
  _screenCreator.Release();
  _cover.Dispose();
  _advertsProvider.ShowCounter();
  // Last: it may show the next offer in this one's place.
  if (const auto complete = std::exchange(_onComplete, nullptr))
    engine::Guard("[Offer] after closing", complete);
}

}  // namespace shop
