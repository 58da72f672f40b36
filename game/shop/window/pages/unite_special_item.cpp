/*
 * Builds and drives the card of a pack that is bought from its own button. Make lays out named
 * parts and then binds them to the component's fields by those names. Initialize must come before
 * Fill, which reads the product; Fill also remembers the shop, without which a tap does nothing.
 * After that SetTimer and SetCounter change the waiting state, and a tap goes through AskIfDear
 * before OnClickEvent is raised. The card keeps plain pointers to product, shop and counters, so
 * these must outlive it.
 */
#include "game/shop/window/pages/unite_special_item.h"

#include "game/core/assets/icon_scope.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/discount_views.h"
#include "game/shop/window/product_price.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/inventory/items.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;
using Align = engine::LayoutGroup::Align;

make::Element UniteSpecialItem::Make(std::string name) {
  // Other parts are placed by these two sizes: the backdrop is 176 + 48 = 224 high, and the title
  // keeps 96 + 20 = 116 from the bottom, just above the button, which ends at 96 + 16 = 112.
  // Change them together with those margins.
  constexpr float kPicture = 176, kButton = 96;
  auto badge = pieces::Plate("Discount", "counter")
                   .Pad({16, 4, 16, 4})
                   .With(make::Text("", "message").Named("Percent").OneLine())
                   .At(Place::RightTop, -12, -12)
                   .Component<DiscountInfoView>()
                   .Hidden();
  // Takes the same edge, height and margins as the Buy button, because SetTimer shows one in place
  // of the other.
  auto wait = pieces::Plate("Timer", "pill")
                  .Edge(Place::Bottom, kButton, {16, 0, 16, 16})
                  .With(make::Row(8)
                            .Center()
                            .Across(Align::Center)
                            .With(make::Icon("clock", 40), make::Text("", "number").Named("Time").OneLine()))
                  .Hidden();
  auto price = make::Row(8)
                   .Fill({12, 0, 12, 8})
                   .Along(Align::Center)
                   .Across(Align::Center)
                   .With(make::Picture("Currency", 44, 44),
                         make::Text("", "button").Named("OldPrice").FontSize(26).OneLine().Hidden(),
                         make::Text("", "number").Named("Price").OneLine(24));
  return pieces::Plate(std::move(name), "card")
      .Size(kWidth, kHeight)
      .With(pieces::Plate("Backdrop", "showcase").Edge(Place::Top, kPicture + 48, 12),
            make::Picture("Pack", kPicture, kPicture).At(Place::Top, 0, 16),
            make::Row(4)
                .Edge(Place::Top, 56, {16, kPicture, 16, 0})
                .Along(Align::Center)
                .Across(Align::Center)
                .With(make::Text("", "hud").Named("Amount").OneLine(24), make::Picture("Unit", 40, 40)),
            make::Text("", "message")
                .Named("Title")
                .Edge(Place::Bottom, 44, {12, 0, 12, kButton + 20})
                .Align(Place::Center)
                .OneLine(20),
            make::Button("Buy", "", "primary").Edge(Place::Bottom, kButton, {16, 0, 16, 16}).With(price),
            wait, make::Text("", "hud small").Named("Counter").At(Place::LeftTop, 24, 20),
            pieces::Badge("gift", "pink", 64).Named("Gift").At(Place::RightTop, -12, -12).Hidden(), badge)
      .Do([](engine::Node& node) {
        // The names searched for here must match those given to the parts above; renaming a part
        // in the layout alone breaks the binding.
        auto& self = node.AddComponent<UniteSpecialItem>();
        auto find = [&node]<class T>(const char* part, engine::Ref<T>& field) {
          field = node.FindBelow(part)->Require<T>();
        };
        find("Time", self.timerText), find("Counter", self.counterText), find("Title", self.titleText);
        find("Price", self.priceText), find("OldPrice", self.oldPriceText), find("Amount", self.amountText);
        find("Pack", self.packIcon), find("Unit", self.packCurrencyIcon);
        find("Currency", self.priceCurrencyIcon);
        find("Discount", self.discount), find("Buy", self.buyButton);
        self.giftContainer = node.FindBelow("Gift");
        self.timerContainer = node.FindBelow("Timer");
        // The badge component needs its own label too, and can get it only after find has set
        // discount.
        self.discount->discount = node.FindBelow("Percent")->Require<engine::Label>();
      });
}

void UniteSpecialItem::Initialize(ProductItemData& product, state::CountersProvider* counters) {
  _product = &product;
  _countersProvider = counters;
  const bool isAdvert = product.currency == core::CurrencyType::Advert;
  buyButton->SetStyle(engine::TheLook().Button(isAdvert ? "advert" : "primary"));
  for (engine::Label* text : {priceText.Get(), oldPriceText.Get()})
    text->color = engine::TheLook().ColorOf(isAdvert ? "text" : "panel");
  // A card that was enabled before it had a product passed through OnEnabled without effect, as
  // Watch needs _product. This call makes up for it.
  if (IsActive()) Watch();
}

void UniteSpecialItem::Fill(ShopProvider& shop, core::IconScope& icons) {
  _shop = &shop;
  int amount = 0;
  // Sums the main items of the lots: 100 and 50 show as 150. A lot without a main item adds
  // nothing.
  for (const ProductLotData& lot : _product->lots) amount += lot.mainItem ? lot.mainItem->count : 0;
  const engine::Sprite* hero = _product->offer ? shop.GetHeroSprite(*_product->offer) : nullptr;
  titleText->SetText(_product->offer ? _product->offer->Title() : _product->Title());
  // The hero sprite is set directly; the product's own icon goes through the icon scope, which
  // binds it to the image.
  hero ? packIcon->SetSprite(hero) : icons.Bind(packIcon, _product->Icon());
  amountText->GetNode().Parent()->SetActive(amount > 0);  // a drop may be anything
  amountText->SetText(core::Strings::GetXMultiplier(core::Number(amount)));
  // The small unit picture comes from the first lot, even when the amount is a sum over several;
  // with no lots an empty source is bound.
  icons.Bind(packCurrencyIcon, _product->lots.empty() ? core::IconSource() : _product->lots.front().Icon());
  // A Timed product has no price to show, so the currency and the old price are hidden and the
  // button just says to take it. The others get their price from the shop.
  if (_product->currency == core::CurrencyType::Timed) {
    priceCurrencyIcon->GetNode().SetActive(false);
    oldPriceText->GetNode().SetActive(false);
    priceText->SetText(core::Ln::Get(core::WordIDs::button_get));
  } else {
    shop.SetPricing(*_product, priceCurrencyIcon.Get(), priceText.Get(), oldPriceText.Get());
  }
  shop.SetDiscount(*_product, discount.Get());
}

void UniteSpecialItem::SetTimer(const std::string& text) {
  // Timer and button are switched by opposite tests on the same text, so exactly one of them is on
  // after a call.
  timerContainer->SetActive(!text.empty());
  buyButton->GetNode().SetActive(text.empty());
  timerText->SetText(text);
}
void UniteSpecialItem::SetCounter(const std::string& text) { counterText->SetText(text); }

void UniteSpecialItem::OnEnabled() {
  buyButton->OnClick.Add(this, &UniteSpecialItem::OnClick);
  Watch();
}
// Matches the Add in OnEnabled; without it a card enabled twice would have its handler registered
// twice.
void UniteSpecialItem::OnDisabled() { buyButton->OnClick.Remove(this, &UniteSpecialItem::OnClick); }
void UniteSpecialItem::Watch() {
  // Products without a timer and cards made without a counters provider have nothing to mark.
  if (_product && _product->HasTimer() && _countersProvider)
    _countersProvider->WatchCounter(_product->productTimer->id);
}
void UniteSpecialItem::OnClick() {
  if (!_product || !_shop) return;
  // The question may be answered after the card is destroyed, so the callback holds a Ref and
  // tests it before raising the event.
  AskIfDear(*_shop, *_product, [self = engine::Ref(*this)] {
    if (self) self->OnClickEvent(*self);
  });
}

}  // namespace shop
