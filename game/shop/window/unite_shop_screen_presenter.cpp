#include "game/shop/window/unite_shop_screen_presenter.h"

#include <algorithm>

#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/window/pages/unite_offers_presenter.h"
#include "game/shop/window/pages/unite_purchases_presenter.h"
#include "game/shop/window/pages/unite_skin_catalog_presenter.h"
#include "game/shop/window/pages/unite_specials_presenter.h"
#include "game/shop/window/unite_shop_screen.h"
#include "game/shop/window/unite_subcategories_presenter.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/preview/preview_provider.h"

namespace shop {

UniteShopScreenPresenter::UniteShopScreenPresenter(const ShopWindowLinks& links) : _links(links) {}

UniteShopScreenPresenter::~UniteShopScreenPresenter() {
  _listening.Clear();
  _productsCatalog.reset(), _skinsCatalog.reset(), _offersCatalog.reset(), _specialsCatalog.reset();
  _parentCategories.reset(), _subcategories.reset(), _purchases.reset();
  if (_screen) _screen->GetNode().Destroy();
}

void UniteShopScreenPresenter::Create() {
  UniteShopScreen& screen = UniteShopScreen::Build(_links.preview);
  _screen = screen;
  _productsCatalog = std::make_unique<UniteCatalogPresenter>(_links, screen.catalog);
  _skinsCatalog = std::make_unique<UniteSkinCatalogPresenter>(_links, screen.catalog);
  _offersCatalog = std::make_unique<UniteOffersPresenter>(_links, screen.catalog);
  _specialsCatalog = std::make_unique<UniteSpecialsPresenter>(_links, *screen.specials);
  _parentCategories = std::make_unique<UniteSubcategoriesPresenter>(_links.counters, *screen.categories,
                                                                    UniteSubcategoriesPresenter::Place::Side);
  _subcategories = std::make_unique<UniteSubcategoriesPresenter>(_links.counters, *screen.subcategories,
                                                                 UniteSubcategoriesPresenter::Place::Top);
  for (UniteCatalogPresenter* page :
       {_productsCatalog.get(), static_cast<UniteCatalogPresenter*>(_skinsCatalog.get()),
        static_cast<UniteCatalogPresenter*>(_offersCatalog.get())}) {
    page->OnBuyEvent.Add(this, &UniteShopScreenPresenter::OnBuy);
    page->OnWatchEvent.Add(this, &UniteShopScreenPresenter::OnWatch);
  }
  _specialsCatalog->OnBuyEvent.Add(this, &UniteShopScreenPresenter::OnBuy);
  _parentCategories->OnCategorySelected.Add(this, [this](UniteShopCategoryData& category) {
    SelectCategory(category);
    _links.events.FireShopCategoryChanged(&category);
  });
  _subcategories->OnCategorySelected.Add(
      this, [this](UniteShopCategoryData& category) { ShowPage(category, nullptr); });
  _listening.Add(screen.OnCloseEvent, [this] { OnCloseEvent(); });
  _listening.Add(screen.OnDestroyEvent, [this] { OnDestroyEvent(); });
  _listening.Add(_links.events.OnShopClose, [this] { OnCloseEvent(); });
  _purchases = std::make_unique<UnitePurchasesPresenter>(_links.shop, screen);
  screen.chargeButton->OnClick.Add(this, [this] {
    _screen->lowBalance->SetActive(false);
    ShowPacks(_missing);
  });
  _parentCategories->Populate(_links.shop.GetData().uniteShopCategories);
  _specialsCatalog->Populate();
}

void UniteShopScreenPresenter::SetSource(const std::string& source) { _offersCatalog->SetSource(source); }

// --- from page to page ---------------------------------------------------------------------------------------------

void UniteShopScreenPresenter::SelectDefaultCategory() {
  const auto& categories = _links.shop.GetData().uniteShopCategories;
  if (!categories.empty()) SelectCategory(*categories.front());
}

void UniteShopScreenPresenter::SelectCategory(UniteShopCategoryData& category) {
  Open({category.subcategories.empty() ? &category : category.subcategories.front(), &category.subcategories},
       nullptr);
}

// What sells this currency.
void UniteShopScreenPresenter::ShowPacks(core::CurrencyType currency) {
  const ShopData& data = _links.shop.GetData();
  UniteShopCategoryData* all = data.uniteCurrencyCategory;
  if (!all) return;
  UniteShopCategoryData* packs =
      currency == core::CurrencyType::Token ? data.tokenCurrenciesCategory : data.softCurrenciesCategory;
  if (!UniteSubcategoriesPresenter::HasSubcategory(*all, *packs)) return SelectCategory(*all);
  Open({packs, &all->subcategories}, nullptr);
}

void UniteShopScreenPresenter::SelectProduct(const ProductItemData& product) {
  for (UniteShopCategoryData* category : _links.shop.GetData().uniteShopCategories) {
    Place place;
    if (Find(*category, category->subcategories, product, place)) return Open(place, &product);
  }
}

// A category's own things come before those of its parts.
bool UniteShopScreenPresenter::Find(UniteShopCategoryData& category,
                                    const std::vector<UniteShopCategoryData*>& tabs,
                                    const ProductItemData& product, Place& place) const {
  if (std::ranges::find(category.products, &product) != category.products.end()) {
    place = {&category, &tabs};
    return true;
  }
  return std::ranges::any_of(category.subcategories, [&](UniteShopCategoryData* part) {
    return Find(*part, category.subcategories, product, place);
  });
}

void UniteShopScreenPresenter::Open(const Place& place, const ProductItemData* product) {
  _parentCategories->Select(*place.shown);
  std::vector<UniteShopCategoryData*> tabs = *place.tabs;
  // The free drops follow the gifts of the days.
  if (!_links.gifts.GetData().gotLastItem) std::erase(tabs, _links.shop.GetData().dailyDropCategory);
  _subcategories->Populate(tabs);
  _screen->MakeRoom(tabs.size() > 1);
  ShowPage(*place.shown, product);
}

UniteCatalogPresenter* UniteShopScreenPresenter::PageFor(const UniteShopCategoryData& category) const {
  switch (category.screenType) {
    case UniteShopScreenType::Offers:
      return _offersCatalog.get();
    case UniteShopScreenType::Skins:
      return _skinsCatalog.get();
    case UniteShopScreenType::Special:
      return nullptr;
    default:
      return _productsCatalog.get();
  }
}

void UniteShopScreenPresenter::ShowPage(UniteShopCategoryData& category, const ProductItemData* product) {
  _screen->lowBalance->SetActive(false);
  _subcategories->Select(category);
  UniteCatalogPresenter* page = PageFor(category);
  for (UniteCatalogPresenter* other :
       {_productsCatalog.get(), static_cast<UniteCatalogPresenter*>(_skinsCatalog.get()),
        static_cast<UniteCatalogPresenter*>(_offersCatalog.get())}) {
    if (other != page) other->Hide();
  }
  if (!page) {
    _links.preview.TryShow(nullptr).Forget();
    _specialsCatalog->Select(category);
    return _specialsCatalog->Show();
  }
  _specialsCatalog->Hide();
  page->Populate(category.products);
  page->Show();
  page->Select(product);
}

// --- buying --------------------------------------------------------------------------------------------------------

void UniteShopScreenPresenter::OnBuy(const ProductItemData& product) {
  if (_links.shop.PurchaseProductByCurrency(product) != PurchaseResponse::BalanceIsLow) return;
  ShowLowBalance(product.currency);
  _screen->PlayDeficitFeedback();
}

void UniteShopScreenPresenter::OnWatch(const ProductItemData& product) {
  _links.shop.PurchaseProductByUnlock(product, [screen = _screen] {
    if (screen) screen->PlayConfirmFeedback();
  });
}

void UniteShopScreenPresenter::ShowLowBalance(core::CurrencyType currency) {
  const CurrencyData* data = _links.shop.GetCurrencyData(currency);
  if (!data) return;
  _missing = currency;
  _icons.Bind(_screen->lowBalanceIcon, data->currency->Icon());
  _screen->lowBalanceText->SetText(core::Ln::Get(data->lowBalanceMessage));
  _screen->chargeButton->GetNode().SetActive(currency != core::CurrencyType::Hard);  // gold is sold nowhere
  _screen->lowBalance->SetActive(true);
}

}  // namespace shop
