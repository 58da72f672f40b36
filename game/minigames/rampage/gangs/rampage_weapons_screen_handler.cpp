#include "game/minigames/rampage/gangs/rampage_weapons_screen_handler.h"

#include <algorithm>
#include <array>

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/config/service_container_data.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/rent/inventory/rent_inventory_config.h"
#include "game/shop/rent/rent_provider.h"
#include "game/shop/window/pages/unite_special_item.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace minigames {

using core::Ln;
using core::WeaponCategory;
using core::WordIDs;
using Self = RampageWeaponsScreenHandler;

// In the order in which one follows upon another.
static constexpr std::array kNeeded{WeaponCategory::Pistol, WeaponCategory::Shotgun, WeaponCategory::Rifle,
                                    WeaponCategory::Sniper, WeaponCategory::Heavy};

static bool IsNeeded(WeaponCategory category) { return std::ranges::count(kNeeded, category) > 0; }

void RampageWeaponsScreenData::SetData(const std::string& placement, const shop::ProductItemData* soft,
                                       state::WeaponObject* reward) {
  ScreenId = "rampage_rewards_screen";
  PlacementId = placement;
  SoftWeapon = soft, RewardWeapon = reward;
  IsWeaponsEmpty = !soft && !reward;
}

Self::Presenter::Presenter(Self& handler)
    : BasePrefabScreenPresenter(engine::TheContent().Require<engine::Template>("RampageWeaponsScreen")),
      _handler(handler) {}

Self::RampageWeaponsScreenHandler(Links links) : _links(std::move(links)), _presenter(*this) {}

state::WeaponObject* Self::WeaponOf(const shop::ProductItemData& product) {
  const state::PurchasableObject* main = product.lots.empty() ? nullptr : product.lots[0].mainItem;
  return main ? dynamic_cast<state::WeaponObject*>(main->item) : nullptr;
}

void Self::Init() {
  for (state::ItemObject* item : _links.inventory.Settings().allItems) {
    auto* weapon = dynamic_cast<state::WeaponObject*>(item);
    const shop::ProductItemData* product = weapon && IsNeeded(weapon->weaponCategory)
                                               ? _links.mapper.GetProductItemDataByItemObject(item)
                                               : nullptr;
    if (product) _weaponsProducts[weapon->weaponCategory].push_back(product);
  }
  for (state::ItemObject* item : _links.rentItems) {
    auto* weapon = dynamic_cast<state::WeaponObject*>(item);
    if (weapon && IsNeeded(weapon->weaponCategory)) _rentWeapons[weapon->weaponCategory].push_back(weapon);
  }
  for (auto& [category, products] : _weaponsProducts) {
    state::WeaponObject* first =
        products[0]->currency == core::CurrencyType::Soft ? WeaponOf(*products[0]) : nullptr;
    std::vector<state::WeaponObject*>& lent = _rentWeapons[category];
    if (first && !std::ranges::count(lent, first)) lent.push_back(first);
  }
}

void Self::AddListeners() {
  _listening.Add(_links.rampage.OnRampageTitleHided, this, &Self::OnTitleHided);
  _listening.Add(_links.shop.OnAfterProductAcceptedEvent, this, &Self::OnProductPurchased);
}

void Self::RemoveListeners() {
  _listening.Clear();
  _presenter.Close(false, true);
}

// --- what is offered ---

WeaponCategory Self::GetMissingCategory() const {
  auto owns = [this](WeaponCategory category) {
    return std::ranges::any_of(_links.inventory.Settings().inventory->GetItems(), [=](const auto& slot) {
      const auto* weapon = dynamic_cast<const state::WeaponObject*>(slot->Item);
      return weapon && slot->Amount > 0 && weapon->weaponCategory == category;
    });
  };
  for (size_t i = kNeeded.size(); i-- > 0;) {
    if (owns(kNeeded[i])) return i + 1 < kNeeded.size() ? kNeeded[i + 1] : WeaponCategory::None;
  }
  return WeaponCategory::Pistol;
}

const shop::ProductItemData* Self::GetRandomWeapon(WeaponCategory category) const {
  auto found = _weaponsProducts.find(category);
  if (found == _weaponsProducts.end()) return nullptr;
  std::vector<const shop::ProductItemData*> products = found->second;
  std::erase_if(products, [](const auto* product) { return product->currency != core::CurrencyType::Soft; });
  return products.empty() ? nullptr : products[size_t(engine::TheRandom().Range(0, int(products.size())))];
}

state::WeaponObject* Self::GetRentWeapon(WeaponCategory category, const shop::ProductItemData* soft) const {
  auto found = _rentWeapons.find(category);
  if (found == _rentWeapons.end() || found->second.empty()) return nullptr;
  std::vector<state::WeaponObject*> lent = found->second;
  if (lent.size() == 1) return lent[0];
  if (soft) std::erase(lent, WeaponOf(*soft));
  return lent.empty() ? nullptr : lent[size_t(engine::TheRandom().Range(0, int(lent.size())))];
}

void Self::OnTitleHided() {
  if (_presenter.IsOpened()) return;
  const WeaponCategory category = GetMissingCategory();
  RampageWeaponsScreenData data;
  if (category == WeaponCategory::None || !_weaponsProducts.contains(category)) {
    data.SetData(PlacementId, nullptr, nullptr);
  } else {
    const shop::ProductItemData* soft = GetRandomWeapon(category);
    data.SetData(PlacementId, soft, GetRentWeapon(category, soft));
  }
  _presenter.Open(std::move(data));
}

// --- the window ---

void Self::Fill() {
  _icons.MarkOpened();
  RampageWeaponsScreenView& view = *_presenter.View;
  const RampageWeaponsScreenData& data = _presenter.Data;
  view.CloseButton->OnClick.Add(this, [this] { _presenter.Close(true, false); });
  view.soft.root->SetActive(data.SoftWeapon);
  view.reward.root->SetActive(data.RewardWeapon);
  if (data.SoftWeapon) {
    view.soft.title->SetText(data.SoftWeapon->Title());
    _icons.Bind(view.soft.card->icon, data.SoftWeapon->Icon());
    const int price = _links.shop.GetPrice(*data.SoftWeapon);
    view.soft.button->SetPrice(price);
    view.soft.button->SetAffordable(_links.shop.IsAvailableByPrice(*data.SoftWeapon));
    view.soft.button->OnTooDearEvent.Add(this, [this] { ShowPacks(true); });
    view.soft.button->OnBuyEvent.Add(this, &Self::Buy);
  }
  if (data.RewardWeapon) {
    view.reward.title->SetText(data.RewardWeapon->GetNameTranslation());
    _icons.Bind(view.reward.card->icon, data.RewardWeapon->Icon());
    view.reward.button->SetForAdvert(Ln::Get(WordIDs::rampage_borrow));
    view.reward.button->OnBuyEvent.Add(this, &Self::Rent);
  }
  view.power.title->SetText(Ln::Get(WordIDs::rampage_immortal));
  view.power.card->icon->SetSprite("shield");
  view.power.button->SetForAdvert(Ln::Get(WordIDs::rampage_immortal_get));
  view.power.button->OnBuyEvent.Add(this, [this] {
    _links.paycheck.ShowRewarded("rampage_weapons_screen_close", [self = engine::Ref(this)] {
      if (!self) return;
      self->_links.events.FireImmortalityStarted();
      self->_presenter.Close(false, false);
    });
  });
  view.PurchasePage.CloseButton->OnClick.Add(this, [this] { ShowPacks(false); });
  if (data.SoftWeapon) FillPacks();
}

void Self::FillPacks() {
  if (!_links.settings.SoftProductsData) return;
  bool hasFirst = false;
  for (shop::ProductItemData* product : _links.settings.SoftProductsData->products) {
    if (!product || !product->offer) continue;
    auto& tile = shop::UniteSpecialItem::Make(product->Key())
                     .Build(*_presenter.View->PurchasePage.ProductsTransform)
                     .Require<shop::UniteSpecialItem>();
    tile.Initialize(*product, &_links.counters);
    tile.Fill(_links.shop, _icons);
    tile.OnClickEvent.Add(this, &Self::OnPackClick);
    if (!std::exchange(hasFirst, true))
      tile.buyButton->GetNode().AddComponent<core::PressedByKey>(std::string("AcceptCall"));
  }
}

void Self::ShowPacks(bool shown) {
  if (!_presenter.IsOpened()) return;
  _presenter.View->PurchasePage.root->SetActive(shown);
  _presenter.View->weaponsPage->SetActive(!shown);
}

void Self::OnPackClick(shop::UniteSpecialItem& tile) {
  _links.shop.PurchaseProductByCurrency(*tile.GetProduct());
  ShowPacks(false);
}

void Self::Buy() {
  if (_links.shop.PurchaseProductByCurrency(*_presenter.Data.SoftWeapon) ==
      shop::PurchaseResponse::BalanceIsLow)
    ShowPacks(true);
}

void Self::Rent() {
  state::WeaponObject& weapon = *_presenter.Data.RewardWeapon;
  _links.rent.TryRentWeapon(weapon, weapon.maxMagazineSize,
                            [self = engine::Ref(this)](shop::RentBase&) {
                              if (self) self->_presenter.Close(false, false);
                            },
                            {}, false, false, {});
}

void Self::OnProductPurchased(const shop::ProductItemData& product) {
  if (!_presenter.IsOpened() || product.lots.empty() || !product.lots[0].mainItem) return;
  const state::PurchasableObject& main = *product.lots[0].mainItem;
  if (main.item) _links.events.FireRampageItemPicked(main.item, main.item->stackable ? main.count : 0);
  if (main.item != _links.inventory.GetMoneyItem()) return _presenter.Close(false, false);
  // That of an advert comes when it has ended.
  if (const shop::ProductItemData* weapon = _presenter.Data.SoftWeapon)
    _presenter.View->soft.button->SetAffordable(_links.shop.IsAvailableByPrice(*weapon));
}

static const scene::SceneObject<RampageWeaponsScreenHandler> row(
    "RampageWeaponsScreenHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<RampageWeaponsScreenHandler> {
      auto* rampage = game.Find<RampageHandler>();
      if (!rampage || !game.RentProvider || !game.PaycheckHandler) return nullptr;
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<RampageWeaponsScreenHandler>(RampageWeaponsScreenHandler::Links{
          *rampage, *services.Data->RampageSettings->WeaponsScreenSettings, *game.PaycheckHandler,
          *game.EventMachine, *game.InventoryMachine, *services.InventoryMapperProvider,
          *services.ShopProvider, *game.RentProvider, *services.CountersProvider,
          services.Data->RentInventoryConfig()->WeaponsCategory->Items});
    },
    [](scene::GamePlayHandler&, RampageWeaponsScreenHandler& self) { self.Init(); });

}  // namespace minigames
