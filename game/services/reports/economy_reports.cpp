#include "game/services/reports/economy_reports.h"

#include <fmt/core.h>

#include "game/machines/arcade/arcade_provider.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/pets/upgrades/variant_entry.h"
#include "game/services/outside/firebase_analytics_provider.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/shop/offers/offer_event_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace services {

void LogTransaction(AnalyticsProvider& provider, const state::InventoryMachine& inventory,
                    const std::string& title, int amount, Currency currency) {
  struct Kind {
    const char *event, *type;
    int balance;
  };
  const Kind kind = currency == Currency::Soft ? Kind{"transaction", "soft", inventory.GetMoneyAmount()}
                    : currency == Currency::Hard
                        ? Kind{"transaction_hard", "hard", inventory.GetGoldAmount()}
                        : Kind{"transaction_token", "token", inventory.GetTokenAmount()};
  provider.LogEvent(kind.event,
                    {{"title", title}, {"type", kind.type}, {"amount", amount}, {"balance", kind.balance}});
}

std::vector<Param> SaleParams(shop::DiscountOfferProvider& offers) {
  shop::DiscountOfferDataProvider& sale = offers.GetDataProvider();
  if (!sale.HasOffer()) return {};
  return {{"id", sale.GetOffer()->id},
          {"is_active", int(sale.IsEventActivated())},
          {"is_gift_received", int(sale.IsGiftReceived())}};
}

namespace {

class EconomyReports final : public EventFamily {
 public:
  EconomyReports(AnalyticsProvider& provider, const AnalyticsLinks& links)
      : EventFamily(provider), _links(links) {}

  void AddListeners() override {
    FollowShop();
    FollowGifts();
    FollowSale();
    FollowUpgrades();
    FollowRespawn();
    Listen(_links.events.OnItemPicked, [this](state::ItemObject* item, int amount) {
      if (item == _links.inventory.GetMoneyItem()) Log("money_pick", amount, Currency::Soft);
      if (item == _links.inventory.GetTokenItem()) Log("token_pick", amount, Currency::Token);
    });
    Listen(_links.arcade.OnTransactionEvent, [this](const machines::ArcadeTransactionData& data) {
      if (data.Currency == core::CurrencyType::Soft) Log(data.Title, data.Amount, Currency::Soft);
      if (data.Currency == core::CurrencyType::Token) Log(data.Title, data.Amount, Currency::Token);
    });
  }

 private:
  void Log(const std::string& title, int amount, Currency currency) {
    LogTransaction(_provider, _links.inventory, title, amount, currency);
  }

  void FollowShop() {
    state::EventMachine& events = _links.events;
    Listen(events.OnShopShow, [this](shop::UniteShopCategoryData* category, const std::string& source) {
      _provider.LogEvent("shop_show", {{"title", category->Key()}, {"placement", source}});
    });
    Listen(events.OnShopProductShow, [this](shop::ProductItemData* product, const std::string& source) {
      _provider.LogEvent("shop_show_product", {{"title", product->Key()}, {"placement", source}});
    });
    Listen(events.OnShopCategoryChanged, [this](shop::UniteShopCategoryData* category) {
      _provider.LogEvent("shop_category", "title", category->Key());
    });
    Listen(events.OnShopProductChanged, [this](shop::ProductItemData* product) {
      _provider.LogEvent("shop_product", "title", product->Key());
    });
    Listen(events.OnMainMenuOffer, [this](const shop::OfferEventData& offer) {
      _provider.LogEvent(
          "main_menu_shop_offer",
          {{"title", offer.Product}, {"action", offer.Action}, {"placement", offer.Placement}});
    });
    Listen(events.OnRentOfferAction, [this](const std::string& action, const std::string& item) {
      _provider.LogEvent("rent_offer", {{"title", item}, {"action", action}});
    });
    Listen(events.OnRentOfferExtended,
           [this](const std::string&) { _links.firebase.LogEvent(Event("rent_offer_extended")); });
  }

  void FollowGifts() {
    Listen(_links.gifts.OnGiftAppliedEvent, [this](const shop::GiftDayItem& gift) {
      const std::pair<int64_t, Currency> contents[] = {{gift.GetMoneyValue(), Currency::Soft},
                                                       {gift.GetGoldValue(), Currency::Hard},
                                                       {gift.GetTokenValue(), Currency::Token}};
      for (auto [amount, currency] : contents) {
        if (amount > 0) Log(gift.Name(), int(amount), currency);
      }
      _provider.LogEvent("loot", "title", gift.Name());
    });
    Listen(_links.gifts.OnScheduleCreatedEvent, [this](const shop::GiftEventData& schedule) {
      _provider.LogEvent("daily_gifts_scheduled", "id", schedule.Id);
    });
  }

  void FollowSale() {
    shop::DiscountOfferDataProvider& sale = _links.discounts.GetDataProvider();
    Listen(sale.OnActivatedEvent,
           [this] { _provider.LogEvent("discount_activate", SaleParams(_links.discounts)); });
    auto tell = [this, &sale](const char* name) {
      return [this, &sale, name](const shop::DiscountOfferScreenData& screen) {
        std::vector<Param> params;
        if (screen.OfferData) {
          const bool on = sale.HasOffer();
          params = {{"id", screen.OfferData->id},
                    {"title", screen.ScreenId},
                    {"placement", screen.PlacementId},
                    {"is_active", int(on && sale.IsEventActivated())},
                    {"is_gift_received", int(on && sale.IsGiftReceived())}};
        }
        _provider.LogEvent(name, std::move(params));
      };
    };
    Listen(_links.discounts.OnScreenOpenedEvent, tell("discount_screen_open"));
    Listen(_links.discounts.OnScreenContinueEvent, tell("discount_screen_continue"));
    auto closed = tell("discount_screen_close");
    Listen(_links.discounts.OnScreenClosedEvent,
           [closed](const shop::DiscountOfferScreenData& screen, bool byPlayer, bool silent) {
             if (byPlayer && !silent) closed(screen);
           });
  }

  void FollowUpgrades() {
    Listen(_links.progression.OnProgressGoalAchievedEvent, [this](int percent) {
      _provider.LogEvent("progression_goal_achieved",
                         {{"balance", _links.inventory.GetTokenAmount()}, {"number", percent}});
    });
    Listen(_links.progression.OnProgressionUpdatedEvent, [this](const pets::VariantEntry& entry) {
      Log(fmt::format("{}_{}", entry.Variant->ID, entry.StepUnlocked), -entry.GetCurrentStep().UnlockPrice,
          Currency::Token);
    });
  }

  void FollowRespawn() {
    state::EventMachine& events = _links.events;
    Listen(events.OnExitOptionSelected, [this](const std::string& place, const std::string& option) {
      _provider.LogEvent("exit_option", {{"title", place}, {"action", option}});
    });
    Listen(events.OnExitPlacementSelected, [this](const std::string& place, const std::string& placement) {
      _provider.LogEvent("exit_placement_option", {{"title", place}, {"placement", placement}});
    });
    Listen(events.OnImprisonment, [this](const std::string& place, int price, int balance) {
      _provider.LogEvent("imprisonment", {{"title", place}, {"amount", price}, {"balance", balance}});
    });
  }

  const AnalyticsLinks& _links;
};

}  // namespace

std::unique_ptr<EventFamily> MakeEconomyReports(AnalyticsProvider& provider, const AnalyticsLinks& links) {
  return std::make_unique<EconomyReports>(provider, links);
}

}  // namespace services
