/*
 * Builds the wardrobe page and ties its buttons to the owner's handlers. The tabs and the shelf
 * come from a ShopView on the same node, while the name, the hint and the two action buttons show
 * what SetPreview was last given. `_shown` is the content last previewed and serves the shop
 * button. `_lastItem` is set only while that thing is for sale here, so it decides whether a click
 * on the buy button does anything.
 */
#include "game/skins/wardrobe/skin_customizer_screen.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/skins/characters/skin_acquisition_source_text_provider.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/widgets/balances.h"

namespace skins {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::CurrencyType;
using core::PagePlan;
using core::PriceButtonView;
using engine::Place;

namespace {

constexpr float kTab = 116;
// The stage and the table use the same margins, so both keep clear of the same parts of the page.
constexpr engine::Padding kTaken{PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge,
                                 PagePlan::kAboveShelf};

}  // namespace

void SkinCustomizerScreen::Init(ui::PreviewProvider& preview,
                                const std::vector<CategoryDataProvider>& categories,
                                ShopEventHandler& handlers) {
  _preview = &preview;
  _handlers = &handlers;
  // Created before the page, because its shelf and its tabs are elements of the page. Building
  // them fills the nodes that the shop's Init puts its views into.
  _shop = GetNode().AddComponent<ShopView>();
  auto about = pieces::About("", PagePlan::kAboveShelf)
                   .With(make::Text("", "hud small").Named("Hint").Keep(_hint),
                         pieces::WordButton("ToShop", core::WordIDs::sale_to_the_shop, "primary")
                             .Size(PagePlan::kAct, 112)
                             .Keep(_toShop)
                             .Hidden(),
                         pieces::ActButton("Buy").Keep(_buy).Hidden())
                   .Do([this](engine::Node& node) { _name = node.Child(0).Require<engine::Label>(); });
  auto shelf = _shop->Shelf().Edge(Place::Bottom, PagePlan::kShelf + 40, {PagePlan::kBesideTabs, 0, 0, 12});
  pieces::Page("Wardrobe", {})
      .With(ui::PreviewPage::Stage(preview, kTaken), shelf, pieces::PageTabs(_shop->Tabs(kTab)), about,
            pieces::Head(core::Ln::Get(core::WordIDs::job_board_wardrobe), _close,
                         ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens})))
      .Build(GetNode());
  _close->OnClick.Add(this, &SkinCustomizerScreen::OnClickClose);
  // `_shown` is not null by the time of a click: the button starts hidden, and only SetPreview,
  // which also sets `_shown`, brings it up.
  _toShop->OnClick.Add(this, [this] { _handlers->OnGoToShop(*_shown); });
  _buy->OnBuyEvent.Add(this, &SkinCustomizerScreen::OnClickBuy);
  // Comes last, since it opens the first tab at once. A worn thing in there leads straight back to
  // SetPreview, which needs the label and the buttons.
  _shop->Init(categories, handlers);
}

void SkinCustomizerScreen::SetTable() { ui::PreviewPage::SetTable(*_preview, core::Rarity::Epic, kTaken); }

void SkinCustomizerScreen::SetPreview(ItemView& item, const std::string& name,
                                      const SkinAcquisitionSourceData& source, bool owned, int rewardedCount,
                                      bool canPurchase) {
  _name->SetText(name);
  _hint->SetText(SkinAcquisitionSourceTextProvider::GetText(source));
  const bool isForSale = canPurchase && !owned;
  _toShop->GetNode().SetActive(source.type == SkinAcquisitionSourceType::Shop);
  _buy->GetNode().SetActive(isForSale);
  // Emptied before the early return, so that the buy button cannot keep the previous thing when
  // this one is not for sale.
  _lastItem.Clear();
  _shown = item.GetData().Content;
  if (!isForSale) return;
  _lastItem = item;
  const ShopItemData& data = item.GetData();
  if (data.Currency == CurrencyType::Advert) return _buy->SetAdverts(rewardedCount, data.Price);
  _buy->SetPrice(data.Price, data.Currency == CurrencyType::Token ? PriceButtonView::Currency::Tokens
                                                                  : PriceButtonView::Currency::Money);
}

void SkinCustomizerScreen::UpdateRewardsCount(ItemView& item, int count) {
  item.SetRewardsCount(count);
  // An advert may end after he has gone on to another thing. The card gets its count in either
  // case, the button only while it still stands for that card.
  if (_lastItem == &item) _buy->SetAdverts(count, item.GetData().Price);
}

void SkinCustomizerScreen::OnClickBuy() {
  // Empty when the last thing shown was not for sale, and also once its card has been destroyed by
  // a change of tab.
  if (_lastItem) _handlers->OnBuyItem(*_lastItem);
}

void SkinCustomizerScreen::OnUpdate() {
  if (!_shop) return;
  engine::Input& input = engine::TheInput();
  if (input.WentDown("SecondLeft")) _shop->StepItem(-1);
  if (input.WentDown("SecondRight")) _shop->StepItem(1);
  if (input.WentDown("SecondUp")) _shop->StepCategory(-1);
  if (input.WentDown("SecondDown")) _shop->StepCategory(1);
}

}  // namespace skins
