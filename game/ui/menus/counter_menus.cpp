#include "game/ui/menus/counter_menus.h"

#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Strings;
using core::WordIDs;
using engine::Node;
using engine::Place;
using world::IShopInteraction;
using Align = engine::LayoutGroup::Align;

std::vector<make::Element> BuyingMenu::Choices(bool withInteractKey) {
  auto buy = make::Button("Buy", "", "confirm", "cart").Grow().Keep(_simpleBuyButton).OnClick(this, [this] {
    Buy();
  });
  auto show = pieces::WordButton("ShowProduct", WordIDs::title_show, "primary")
                  .Grow()
                  .Keep(_showProductItem)
                  .OnClick(this, [this] { Do(&IShopInteraction::ShowProduct); });
  auto owned = make::Panel("Owned", "well")
                   .Grow()
                   .Height(96)
                   .Pad(0)
                   .Along(Align::Center)
                   .Keep(_purchasedItem)
                   .With(make::Row(12)
                             .Along(Align::Center)
                             .With(make::Icon("check", 40).Tint("money"),
                                   pieces::Word(WordIDs::menu_owned, "heading").Tint("money")));
  auto withKey = [&](const make::Element& button) {
    return withInteractKey ? core::WithKeyCap(button, "E") : core::WithKey(button, "AcceptCall");
  };
  return {withKey(buy), withKey(show), owned};
}

bool BuyingMenu::TakeEntry(world::IMenuInteractable& interactable) {
  _interaction = interactable.GetInteractionComponent<IShopInteraction>();
  if (!_interaction) return false;
  _title->SetText(_interaction->GetTitle());
  _simpleBuyButton->label->SetText(Strings::FormatMoney(_interaction->GetPrice()));
  RefreshButtons();
  Open();
  return true;
}

// He may look elsewhere before he answers.
void BuyingMenu::Buy() {
  if (!_interaction) return;
  core::AskIfDear(_interaction->GetPrice(), core::PriceButtonView::Currency::Money,
                  [self = engine::Ref(*this), thing = _interaction] {
                    if (thing) thing->Buy();
                    if (self) self->RefreshButtons();
                  });
}

void BuyingMenu::Do(void (IShopInteraction::*action)()) {
  if (_interaction) (_interaction.Get()->*action)();
  RefreshButtons();
}

void BuyingMenu::RefreshButtons() {
  if (!_interaction) return;
  bool canBuy = _interaction->CanBuy(), hasProduct = _interaction->GetProduct();
  _simpleBuyButton->GetNode().SetActive(canBuy && !hasProduct);
  _showProductItem->SetActive(canBuy && hasProduct);
  _purchasedItem->SetActive(!canBuy);
}

// --- shop --------------------------------------------------------------------------------------------------

ShopInteractionMenu& ShopInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<ShopInteractionMenu>();
  auto picture =
      pieces::Plate("Frame", "showcase")
          .Size(160, 160)
          .With(make::Picture("Picture", 0, 0).Fill(8).Keep(self._icon),
                make::Text("", "hud").Named("Count").At(Place::RightBottom, 8, 0).Keep(self._count));
  auto discount = make::Button("BuyWithDiscount", "", "advert", "film")
                      .Grow()
                      .Keep(self._discountBuyButton)
                      .OnClick(&self, [&self] { self.Do(&IShopInteraction::BuyWithDiscount); });
  auto offer = make::Column().Grow().With(make::Title("", "heading").OneLine(22).Keep(self._title),
                                          make::Row().Add(self.Choices(true)).With(discount));
  self.BuildPanel(make::Panel("Window", "window").Width(680).Pad(24).With(make::Row(24).With(picture, offer)),
                  {"Buy", "ShowProduct"});
  return self;
}

void ShopInteractionMenu::Init(engine::Event<bool>& onDiscountAvailabilityChanged) {
  onDiscountAvailabilityChanged.Add(this, [this](bool) { RefreshButtons(); });
}

bool ShopInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  if (!TakeEntry(interactable)) return false;
  _icons.Dispose();
  _icons.Bind(_icon, _interaction->GetIcon());
  _count->GetNode().SetActive(_interaction->ShowCount());
  _count->SetText(Strings::GetPositiveSignedCount(_interaction->GetCount()));
  _discountBuyButton->label->SetText(Strings::FormatMoney(_interaction->GetDiscountPrice()));
  return true;
}

void ShopInteractionMenu::RefreshButtons() {
  BuyingMenu::RefreshButtons();
  if (!_interaction) return;
  const bool hasTwo = _interaction->CanBuy() && !_interaction->GetProduct() && _interaction->HasDiscount();
  _discountBuyButton->GetNode().SetActive(hasTwo);
  auto& choices = _discountBuyButton->GetNode().Parent()->Require<engine::LayoutGroup>();
  choices.kind =
      hasTwo && core::IsNarrowScreen() ? engine::LayoutGroup::Kind::Column : engine::LayoutGroup::Kind::Row;
  choices.across = hasTwo && core::IsNarrowScreen() ? Align::Stretch : Align::Center;
  choices.Mark();
}

// --- property ----------------------------------------------------------------------------------------------

PropertyInteractionMenu& PropertyInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<PropertyInteractionMenu>();
  auto words = make::Column(4).Grow().With(make::Title("", "heading").Keep(self._title),
                                           make::Text("", "small").Keep(self._description));
  auto tour =
      pieces::WordButton("Tour", WordIDs::menu_tour, "normal", "camera").Grow().OnClick(&self, [&self] {
        if (self._property) self._property->ShowOverview();
      });
  self.BuildPanel(make::Panel("Window", "window")
                      .Width(760)
                      .Pad(24)
                      .With(make::Row(24).With(pieces::Badge("house", "orange", 120), words),
                            make::Row().With(core::WithKeyCap(tour, "E")).Add(self.Choices(false))),
                  {"Tour"});
  return self;
}

void PropertyInteractionMenu::FitInto(float room) {
  PanelMenu::FitInto(room);
  auto& tour = GetNode().FindBelow("Tour")->Require<engine::LayoutGroup>();
  tour.padding = {core::IsNarrowScreen() ? 12.0f : 36.0f, 0};
  tour.Mark();
}

bool PropertyInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  _property = interactable.GetInteractionComponent<world::IPropertyInteraction>();
  if (!_property) return false;
  _description->SetText(_property->GetDescription());
  return TakeEntry(interactable);
}

// --- food --------------------------------------------------------------------------------------------------

void ProductView::OnCreated() {
  constexpr float kSmallest = 22;  // three cards stand side by side on a tablet
  GetNode().FindBelow("Note")->Require<engine::Label>().SetSmallest(kSmallest);
  GetNode().Require<engine::Button>().OnClick.Add(this, [this] {
    if (_item) OnBuyEvent(*_item);
  });
}

void ProductView::Init(shop::ProductItemData& product) {
  _item = &product;
  const state::PurchasableObject& pack = *product.lots.at(0).mainItem;
  auto& card = GetNode().Require<core::ItemCardView>();
  card.SetTexts(core::Ln::Get(pack.Title()), Strings::HealthRestore(pack.Count()));
  _icons.Bind(card.icon, pack.Icon());
  _icons.Release(std::exchange(_icon, pack.Icon()));
}

FoodShopInteractionMenu& FoodShopInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<FoodShopInteractionMenu>();
  auto cards =
      make::Grid(kMostProducts, kCard.x, kCard.y).Named("Cards").Along(engine::LayoutGroup::Align::Center);
  for (int i = 1; i <= kMostProducts; ++i) {
    const std::string number = std::to_string(i);
    cards.Add(
        core::WithKey(pieces::ItemCard("Food" + number, kCard.x, kCard.y), "Choice" + number, Place::LeftTop)
            .Component<ProductView>());
  }
  self.BuildPanel(make::Panel("Window", "window").Pad(20).With(cards));
  self._products = node.GetBelow<ProductView>(true);
  for (ProductView* view : self._products) {
    view->GetNode().Require<core::ItemCardView>().SetColor(engine::TheLook().ColorOf("sea"));
    view->OnBuyEvent.Add(&self, [&self](shop::ProductItemData& product) {
      if (self._interaction) self._interaction->Buy(product);
    });
  }
  return self;
}

bool FoodShopInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  _interaction = interactable.GetInteractionComponent<world::IFoodShopInteraction>();
  if (!_interaction) return false;
  std::vector<shop::ProductItemData*> items = _interaction->GetItems();
  for (size_t i = 0; i < _products.size(); ++i) {
    _products[i]->GetNode().SetActive(i < items.size());
    if (i < items.size()) _products[i]->Init(*items[i]);
  }
  Open();
  return true;
}

}  // namespace ui
