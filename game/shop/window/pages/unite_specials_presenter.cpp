/*
 * Fills the pages of currency packs and daily drops and keeps their timers up to date.
 * UniteSpecialsPresenter builds a hidden row per category, gives each to a page presenter and
 * passes their clicks on as OnBuyEvent; Select then shows the row of the chosen category. A page
 * presenter makes its cards in Populate and files those with a timer under the timer id, so that
 * timer events can find the card to refresh. Show and Hide switch the common view and leave the
 * choice of row as it is.
 */
#include "game/shop/window/pages/unite_specials_presenter.h"

#include <algorithm>

#include "game/core/screens/pieces.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/session_timer_provider.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/timer_provider.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/window/pages/unite_special_item.h"
#include "game/shop/window/shop_tiles.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"

namespace shop {

namespace make = engine::make;

// --- the cards of a category ---------------------------------------------------------------------------------------

UniteCurrencyPagePresenter::UniteCurrencyPagePresenter(const ShopWindowLinks& links, engine::Node& container,
                                                       const UniteShopCategoryData* category)
    : _links(links), _container(container), _category(category) {
  // The timer events carry different arguments after the id; the trailing pack takes and drops
  // them, so one handler serves all three.
  auto refresh = [this](const std::string& id, auto&&...) { RefreshTimer(id); };
  _listening.Add(links.events.OnTimerStarted, refresh);
  _listening.Add(links.events.OnTimerUpdated, refresh);
  _listening.Add(links.events.OnTimerCounterUpdated, refresh);
  // A stopped timer and a removed counter both go to OnReady, which refreshes the card and also
  // marks the counter as watched if the card is in view.
  _listening.Add(links.events.OnTimerStopped, this, &UniteCurrencyPagePresenter::OnReady);
  _listening.Add(links.events.OnTimerCounterRemoved, [this](const std::string& id, bool) { OnReady(id); });
  _listening.Add(links.shop.OnAfterProductAcceptedEvent, [this](const ProductItemData&) {
    for (auto& item : _items)
      if (item) Refresh(*item);  // what he can pay for has changed
  });
}

// Defined here, where UniteSpecialItem is a complete type; the header only declares it, though
// members hold Refs to it.
UniteCurrencyPagePresenter::~UniteCurrencyPagePresenter() = default;

void UniteCurrencyPagePresenter::Clear() {
  for (auto& item : _items) {
    // Emptying the list would drop only the references; the nodes are children of the container
    // and must be destroyed themselves.
    if (item) item->GetNode().Destroy();
  }
  _items.clear();
  _timers.clear();
}

void UniteCurrencyPagePresenter::Populate() {
  Clear();
  _icons.MarkOpened();
  if (!_category) return;
  for (ProductItemData* product : _category->products) {
    // Products without an offer get no card on these pages.
    if (!product->HasOffer()) continue;
    auto& item = UniteSpecialItem::Make(ElementName(*product)).Build(*_container).Require<UniteSpecialItem>();
    item.Initialize(*product, &_links.counters);
    item.OnClickEvent.Add(this, [this](UniteSpecialItem& pressed) { OnClickEvent(*pressed.GetProduct()); });
    _items.push_back(item);
    // Must be filed before a timer event arrives, as RefreshTimer ignores ids it does not find
    // here.
    if (product->HasTimer()) _timers[product->productTimer->id] = item;
    Refresh(item);
  }
}

void UniteCurrencyPagePresenter::Refresh(UniteSpecialItem& item) {
  item.Fill(_links.shop, _icons);
  ShowWait(item);
}

// What runs out shows its wait, and how often it can still be had today.
void UniteCurrencyPagePresenter::ShowWait(UniteSpecialItem& item) const {
  // Without a timer the card stays as Make left it: no wait, no counter, no gift badge.
  const ProductTimerData* timer = item.GetProduct()->productTimer;
  if (!timer) return;
  const int left = _links.timers.GetRemainingCounter(timer->id, timer->limitPerDay);
  // A timer without a daily limit is never sold out, whatever count is reported.
  const bool isSoldOut = timer->HasLimitPerDay() && left < 1;
  const int64_t wait = _links.timers.GetRemainingTime(timer->id);
  // The count is kept from falling below zero: with a limit of 5 and -1 left, the text is made
  // from 0 and 5.
  item.SetCounter(timer->HasLimitPerDay()
                      ? "(" + core::Strings::GetCounter(std::max(0, left), timer->limitPerDay) + ")"
                      : "");
  const auto rest = core::TimeSpan::FromSeconds(double(wait));
  // Sold out comes before the wait, so a card with no tries left says tomorrow even if its timer
  // still runs. Otherwise 0 seconds open the button, 3599 show minutes and seconds, and 3600 is a
  // full hour and takes the form with hours.
  item.SetTimer(isSoldOut                 ? core::Ln::Get(core::WordIDs::shop_tomorrow)
                : wait < 1                ? ""
                : rest.TotalHours() < 1.0 ? core::Strings::GetRemainingTimeMS(rest)
                                          : core::Strings::GetRemainingTimeHms(rest));
  item.giftContainer->SetActive(!isSoldOut && wait < 1);  // free, and ready
}

void UniteCurrencyPagePresenter::RefreshTimer(const std::string& id) {
  if (auto known = _timers.find(id); known != _timers.end() && known->second) ShowWait(*known->second);
}

// He sees it already: no number on a button needs to tell him.
void UniteCurrencyPagePresenter::OnReady(const std::string& id) {
  // The card is refreshed whether or not it is active, but the counter is marked as watched only
  // when it is, so a hidden page does not use up the notice.
  RefreshTimer(id);
  if (auto known = _timers.find(id); known != _timers.end() && known->second && known->second->IsActive())
    _links.counters.WatchCounter(id);
}

void UniteDailyDropPresenter::Populate() {
  // Clears even when nothing follows, so the page stays empty until gotLastItem is set.
  Clear();
  if (_links.gifts.GetData().gotLastItem) UniteCurrencyPagePresenter::Populate();
}

// --- the pages -----------------------------------------------------------------------------------------------------

UniteSpecialsPresenter::UniteSpecialsPresenter(const ShopWindowLinks& links, engine::Node& view)
    : _view(view) {
  const ShopData& data = links.shop.GetData();
  // Rows start hidden and are remembered with their category, since Select finds them by it.
  auto page = [&](const UniteShopCategoryData* category) -> engine::Node& {
    engine::Node& row = make::Row(28).Named("Page").Center(80, -40).Hidden().Build(view);
    _pages.push_back({category, row});
    return row;
  };
  engine::Node& money = page(data.softCurrenciesCategory);
  engine::Node& tokens = page(data.tokenCurrenciesCategory);
  engine::Node& drops = page(data.dailyDropCategory);
  _softCurrencyPage = std::make_unique<UniteCurrencyPagePresenter>(links, money, data.softCurrenciesCategory);
  _tokenCurrencyPage =
      std::make_unique<UniteCurrencyPagePresenter>(links, tokens, data.tokenCurrenciesCategory);
  _dailyDrop = std::make_unique<UniteDailyDropPresenter>(links, drops, data.dailyDropCategory);
  auto buy = [this](const ProductItemData& product) { OnBuyEvent(product); };
  _softCurrencyPage->OnClickEvent.Add(this, buy);
  _tokenCurrencyPage->OnClickEvent.Add(this, buy);
  _dailyDrop->OnClickEvent.Add(this, buy);
  // The drops depend on the gifts' state, so the page is filled again when the last daily reward
  // has been taken, without waiting for the next Populate of all pages.
  links.events.OnGotLastDailyReward.Add(this, [this] { _dailyDrop->Populate(); });
}

void UniteSpecialsPresenter::Populate() {
  _softCurrencyPage->Populate();
  _tokenCurrencyPage->Populate();
  _dailyDrop->Populate();
}

void UniteSpecialsPresenter::Show() { _view->SetActive(true); }
void UniteSpecialsPresenter::Hide() {
  // Hide may be called when the view is already gone, hence the test.
  if (_view) _view->SetActive(false);
}

void UniteSpecialsPresenter::Select(const UniteShopCategoryData& category) {
  // Categories are compared by address, so pass the object from the shop data, not a copy. A page
  // whose category is null matches nothing and stays hidden.
  for (const Page& page : _pages) page.page->SetActive(page.category == &category);
}

}  // namespace shop
