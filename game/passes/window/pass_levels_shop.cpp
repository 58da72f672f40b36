#include "game/passes/window/pass_levels_shop.h"

#include <cmath>

#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/window/pass_rewards_tab.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/inventory/items.h"
#include "game/ui/widgets/balances.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::PagePlan;
using core::Strings;
using core::WordIDs;
using engine::Place;
using shop::ProductItemData;
using Align = engine::LayoutGroup::Align;
using Self = PassLevelsShop;

static int LevelsOf(const ProductItemData& product) {
  return product.lots.empty() || !product.lots.front().mainItem ? 0 : product.lots.front().mainItem->count;
}

void Self::OnCreated() {
  const SbpServiceData& data = _pass.GetData();
  auto bundles = make::Row(24).Across(Align::Start).Pad({PagePlan::kEdge, 24, PagePlan::kEdge, 24});
  for (const ProductItemData* product : data.purchaseLevelsSeparate) bundles.Add(MakeBundle(*product, true));
  if (data.purchaseLevelsAll) bundles.Add(MakeBundle(*data.purchaseLevelsAll, false));
  auto finished = make::Column(32).Center(0, -40).Hidden().Keep(_finished);
  make::Layer("LevelsShop")
      .With(
          pieces::Sky(),
          make::Scroll("Bundles", bundles, true)
              .Fill({0, PagePlan::kHead + 88, 0, PagePlan::kEdge})
              .Keep(_offers),
          finished.With(make::Icon("trophy", 280), pieces::Word(WordIDs::pass_last_level, "shout"),
                        pieces::WordButton("Great", WordIDs::button_great, "primary").Keep(finishedButton)),
          pieces::Head(Ln::Get(WordIDs::pass_buy_levels), closeButton, ui::Balances({ui::BalanceOf::Money})),
          make::Text("", "hud small")
              .FontSize(36)
              .At(Place::LeftTop, PagePlan::kEdge + 8, PagePlan::kHead)
              .Keep(_level))
      .Build(GetNode());
  PassDataProvider& pass = _pass.GetDataProvider();
  _listening.Add(pass.OnXpChangedEvent, [this](const PassXpEvent&) { Update(); });
  _listening.Add(pass.OnTimeChangedEvent, this, &Self::Update);
  Update();
}

make::Element Self::MakeBundle(const ProductItemData& product, bool listsRewards) {
  const int levels = LevelsOf(product), percent = int(product.discount);
  const int before = percent > 0 ? int(std::lround(product.price * 100.0 / (100 - percent))) : 0;
  const size_t place = _bundles.size();
  _bundles.push_back({&product, {}, {}});
  auto card =
      make::Panel("Levels" + std::to_string(levels)).Size(420, 560).Pad(24).Gap(16).Across(Align::Center);
  card.With(make::Text(Ln::Get(WordIDs::offer_add_sbp_levels, levels), "heading").OneLine(24));
  if (listsRewards) {
    card.With(make::Grid(4, 88, 88, 6).Named("Gets").Grow().Do([this, place](engine::Node& node) {
      _bundles[place].rewards = node;
    }));
  } else {
    const int rewards = 2 * _season.LastLevel();
    card.With(make::Icon("trophy", 220).Grow(),
              make::Text(Strings::GetYouWillReceiveRewards(rewards), "text").Align(Place::Center));
  }
  if (percent > 0) {
    card.With(pieces::Plate("Discount", "counter")
                  .Pad({16, 6})
                  .At(Place::RightTop, -12, -20)
                  .With(make::Text(Strings::GetNegativePercents(percent), "message")));
  }
  return card.With(
      pieces::PriceButton("Buy", "primary").Width(372).Do([this, place, before](engine::Node& node) {
        Bundle& bundle = _bundles[place];
        bundle.price = node.Require<core::PriceButtonView>();
        bundle.price->SetPrice(bundle.product->price, core::PriceButtonView::Currency::Money, before);
        bundle.price->OnTooDearEvent.Add(this, [this] { _pass.ShowBalance(); });
        bundle.price->OnBuyEvent.Add(this, [this, place] { Buy(*_bundles[place].product); });
      }));
}

void Self::Buy(const ProductItemData& product) {
  _pass.BuyLevels(product);
  Update();
}

void Self::Update() {
  const PassDataProvider& data = _pass.GetDataProvider();
  const bool isFinished = data.IsFinished(_season);
  _offers->SetActive(!isFinished);
  _finished->SetActive(isFinished);
  _level->SetText(Strings::GetYourBpLevelIs(data.GetCurrentLevelNum(_season) + 1));
  for (Bundle& bundle : _bundles) {
    bundle.price->SetAffordable(_pass.GetShopProvider().IsAvailableByPrice(*bundle.product));
    if (bundle.rewards) ListRewards(*bundle.rewards, LevelsOf(*bundle.product));
  }
}

// Money and tokens in one card each, and all else.
void Self::ListRewards(engine::Node& list, int levels) {
  std::vector<const shop::GiftDayItem*> things;
  const shop::GiftDayItem *money = nullptr, *tokens = nullptr;
  int64_t moneySum = 0, tokenSum = 0;
  const SbpDataProvider& data = _pass.dataProvider;
  for (const SbpLevelData* level : data.GetNextLevels(levels)) {
    for (const auto* reward : {data.GetLevelRegularData(*level), data.GetLevelPremiumData(*level)}) {
      if (!reward) continue;
      const shop::GiftDayItem* gift = data.GetRewardGift(*reward);
      if (!gift->IsResource()) things.push_back(gift);
      if (gift->GetMoneyValue() > 0) money = gift, moneySum += gift->GetMoneyValue();
      if (gift->GetTokenValue() > 0) tokens = gift, tokenSum += gift->GetTokenValue();
    }
  }
  for (auto& child : list.Children()) child->Destroy();
  auto add = [&](const shop::GiftDayItem& gift, const core::IconSource& icon, const std::string& amount) {
    engine::Node& node = pieces::RewardCard("Reward", 88).Build(list);
    auto& card = node.Require<core::RewardCardView>();
    card.Set({.amount = amount, .rarity = PassRewardsTab::RarityOf(gift)});
    _icons.Bind(card.icon, icon);
  };
  if (money) add(*money, money->GetResourceIcon(), core::Number(moneySum));
  if (tokens) add(*tokens, tokens->GetResourceIcon(), core::Number(tokenSum));
  for (const auto* gift : things) add(*gift, gift->Icon(), PassRewardsTab::AmountOf(*gift));
}

}  // namespace passes
