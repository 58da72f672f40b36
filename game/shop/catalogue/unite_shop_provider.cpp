#include "game/shop/catalogue/unite_shop_provider.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/menu/mm_unite_offers_presenter.h"
#include "game/shop/window/unite_shop_screen_presenter.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/preview/preview_provider.h"

namespace shop {

UniteShopProvider::UniteShopProvider(ShopProvider& shop, state::PlayerProvider& player,
                                     ui::PreviewProvider& preview, state::InventoryMachine& inventory,
                                     state::EventMachine& events, TimerProvider& timers,
                                     state::CountersProvider& counters, core::SessionTimerProvider& session,
                                     core::PlatformProvider&, NewMonetizationProvider&,
                                     state::Storage<GiftsStorage>& gifts)
    : _links{shop, player, preview, inventory, events, timers, counters, session, gifts} {}

UniteShopProvider::~UniteShopProvider() = default;

engine::Task<> UniteShopProvider::Initialize() {
  const ShopData& data = _links.shop.GetData();
  std::vector<ProductItemData*> offers;
  auto add = [&](const UniteShopCategoryData* category) {
    if (category) offers.insert(offers.end(), category->products.begin(), category->products.end());
  };
  for (const UniteShopCategoryData* category : data.uniteShopCategories) {
    if (category->screenType != UniteShopScreenType::Offers) continue;
    add(category);
    for (const UniteShopCategoryData* part : category->subcategories) add(part);
  }
  add(data.softCurrenciesCategory), add(data.hardCurrenciesCategory), add(data.tokenCurrenciesCategory);
  std::erase_if(offers, [](const ProductItemData* product) { return !product->HasOffer(); });
  for (auto& load : _links.shop.LoadOffersSprites(offers)) co_await load;
}

// --- opening -------------------------------------------------------------------------------------------------------

bool UniteShopProvider::Open(const std::string& source,
                             const std::function<void(UniteShopScreenPresenter&)>& select) {
  if (_shopPresenter || (CanShow && !CanShow()) || (IsPlayerDown && IsPlayerDown())) return false;
  _shopPresenter = std::make_unique<UniteShopScreenPresenter>(_links);
  const bool isOpen = engine::Guard("[Shop] opening", [&] {
    _shopPresenter->Create();
    _shopPresenter->OnCloseEvent.Add(this, &UniteShopProvider::OnPlayerCloses);
    _shopPresenter->OnDestroyEvent.Add(this, [this] { TearDown(false); });
    _shopPresenter->SetSource(source);
    select(*_shopPresenter);
  });
  if (!isOpen) {
    _shopPresenter.reset();  // or the shop would stay shut
    return false;
  }
  OnShowEvent();
  return true;
}

void UniteShopProvider::Show(const std::string& source) {
  const auto& categories = _links.shop.GetData().uniteShopCategories;
  if (Open(source, [](UniteShopScreenPresenter& window) { window.SelectDefaultCategory(); }) &&
      !categories.empty())
    _links.events.FireShopShow(categories.front(), source);
}

void UniteShopProvider::Show(UniteShopCategoryData* category, const std::string& source) {
  if (!category) return Show(source);
  if (Open(source, [&](UniteShopScreenPresenter& window) { window.SelectCategory(*category); }))
    _links.events.FireShopShow(category, source);
}

void UniteShopProvider::Show(const ProductItemData* product, const std::string& source) {
  if (!product) return Show(source);
  if (Open(source, [&](UniteShopScreenPresenter& window) { window.SelectProduct(*product); }))
    _links.events.FireShopProductShow(const_cast<ProductItemData*>(product), source);
}

void UniteShopProvider::ShowClothes(const std::string& source, const state::ItemObject* outfit) {
  UniteShopCategoryData* clothes = _links.shop.GetData().uniteClothesCategory;
  for (const ProductItemData* product : clothes ? clothes->products : std::vector<ProductItemData*>()) {
    if (outfit && std::ranges::any_of(product->lots, [&](const ProductLotData& lot) {
          return lot.mainItem && lot.mainItem->item == outfit;
        }))
      return Show(product, source);
  }
  Show(clothes, source);
}
void UniteShopProvider::ShowVehicles(const std::string& source) {
  Show(_links.shop.GetData().uniteVehiclesCategory, source);
}
void UniteShopProvider::ShowWeapons(const std::string& source) {
  Show(_links.shop.GetData().uniteWeaponsCategory, source);
}
void UniteShopProvider::ShowBalance(const std::string& source) {
  Show(_links.shop.GetData().uniteCurrencyCategory, source);
}

// --- closing -------------------------------------------------------------------------------------------------------

void UniteShopProvider::OnPlayerCloses() {
  _links.shop.ShowShopCloseInterstitial([self = engine::Ref(this)] {
    if (self) self->TearDown(true);
  });
}

void UniteShopProvider::Close() { TearDown(false); }

void UniteShopProvider::TearDown(bool isUserAction) {
  if (!_shopPresenter) return;
  _links.preview.Hide();
  const auto presenter = std::move(_shopPresenter);  // it may be what calls
  OnCloseEvent();
  if (isUserAction) OnCloseByUserEvent();
}

// --- the main menu -------------------------------------------------------------------------------------------------

engine::Task<> UniteShopProvider::InitMainMenuOffers(engine::Node& view) {
  DisposeMainMenuOffers();
  _mainMenuOffersPresenter =
      std::make_shared<MmUniteOffersPresenter>(_links.shop, _links.events, MmUniteOffersView::Build(view));
  return CreateMainMenuOffers(this, _mainMenuOffersPresenter);
}

engine::Task<> UniteShopProvider::CreateMainMenuOffers(engine::Ref<UniteShopProvider> self,
                                                       std::shared_ptr<MmUniteOffersPresenter> offers) {
  const auto isKept = [&] { return self && self->_mainMenuOffersPresenter == offers; };
  try {
    co_await MmUniteOffersPresenter::Create(offers.get());
  } catch (...) {
    if (isKept()) self->DisposeMainMenuOffers();
    throw;
  }
  if (!isKept()) co_return;
  offers->Populate();
  offers->OnOfferShowEvent.Add(self.Get(), [shop = self.Get()] { shop->OnMainMenuOfferShowEvent(); });
  offers->OnOfferHideEvent.Add(self.Get(), [shop = self.Get()] { shop->OnMainMenuOfferHideEvent(); });
}

void UniteShopProvider::DisposeMainMenuOffers() { _mainMenuOffersPresenter.reset(); }

void UniteShopProvider::UnloadSprites() { _links.shop.ReleaseOfferSprites(); }

void UniteShopProvider::Dispose() {
  Close();
  UnloadSprites();
}

}  // namespace shop
