#include "game/shop/offers/sale/discount_buttons.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"
#include "game/shop/offers/discount_offer_provider.h"

namespace shop {

namespace make = engine::make;
using engine::Node;
using engine::Place;

DiscountButtonView& DiscountButtonView::Build(Node& place, const char* icon) {
  auto& view = place.AddComponent<DiscountButtonView>();
  view.button = place.GetComponent<engine::Button>();
  if (!view.button) make::IconButton("Sale", icon, "primary").Size(112, 112).Keep(view.button).Build(place);
  Node& button = view.button->GetNode();
  core::pieces::Plate("Saving", "tag")
      .Pad({12, 0, 12, 0})
      .At(Place::Top, 0, -22)
      .With(make::Text("", "message").Keep(view.discount))
      .Build(button);
  make::Text("", "hud small").At(Place::Bottom, 0, -26).Keep(view.timer).Build(button);
  return view;
}

DiscountButtonPresenter::DiscountButtonPresenter(DiscountOfferProvider& offers, DiscountButtonView& view)
    : _offers(offers), _view(view) {
  DiscountOfferDataProvider& data = offers.GetDataProvider();
  _listening.Add(offers.OnInitializedEvent, [this] { Refresh(); });
  _listening.Add(data.OnActivatedEvent, [this] { Refresh(); });
  _listening.Add(data.OnMinuteChangedEvent, [this] { Refresh(); });
  _listening.Add(view.button->OnClick, [this] { OnClick(); });
}

void DiscountButtonPresenter::Refresh() {
  if (!_view) return;
  const DiscountOfferDataProvider& data = _offers.GetDataProvider();
  const bool isVisible = data.HasDiscount() && IsVisible();
  _view->GetNode().SetActive(isVisible);
  if (!isVisible) return;
  _view->discount->SetText(core::Strings::GetNegativePercents(data.GetDiscountPercent()));
  _view->timer->SetText(data.GetTimer());
}

DiscountGiftsButtonPresenter::DiscountGiftsButtonPresenter(DiscountOfferProvider& offers,
                                                           DiscountButtonView& view)
    : DiscountButtonPresenter(offers, view) {
  _listening.Add(offers.GetDataProvider().OnGiftsReceivedEvent, [this] { Refresh(); });
  Refresh();
}
bool DiscountGiftsButtonPresenter::IsVisible() const {
  return _offers.GetDataProvider().IsGiftsButtonActive();
}
void DiscountGiftsButtonPresenter::OnClick() {
  const DiscountOfferDataProvider& data = _offers.GetDataProvider();
  if (data.HasDiscount()) _offers.ShowPurchaseOfferScreen("gifts_button", *data.GetOffer());
}

bool DiscountShopButtonPresenter::IsVisible() const { return _offers.GetDataProvider().IsEventActivated(); }
void DiscountShopButtonPresenter::OnClick() { _offers.OnShopClickedEvent(); }

}  // namespace shop
