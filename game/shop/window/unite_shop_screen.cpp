#include "game/shop/window/unite_shop_screen.h"

#include "engine/audio/audio.h"
#include "engine/audio/clip.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/scroll.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/shop/offers/discount_views.h"
#include "game/shop/window/unite_subcategories_presenter.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/widgets/ads_buttons.h"
#include "game/ui/widgets/balances.h"

namespace shop {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::WordIDs;
using engine::Place;
using make::Element;
using Align = engine::LayoutGroup::Align;

constexpr float kSubTabs = PagePlan::kHead;
constexpr engine::Padding kTaken{PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge,
                                 256};

Element Content(const char* name, engine::Ref<engine::Node>& row) {
  return make::Row(12).Named(name).Keep(row);
}

// In the page's head.
Element SaleBanner(engine::Ref<DiscountBannerView>& banner) {
  return pieces::Plate("SaleBanner", "tag")
      .At(Place::Top, core::IsNarrowScreen() ? -90 : 0, 28)
      .Pad({20, 8, 24, 8})
      .With(make::Row(14)
                .Across(Align::Center)
                .With(make::Picture("Theme", 44, 44),
                      make::Text("", "message")
                          .Named("Words")
                          .Width(core::IsNarrowScreen() ? 332 : 500)
                          .OneLine(18),
                      make::Text("", "message").Tint("accent").Named("Left")))
      .Do([&banner](engine::Node& node) {
        banner = node.AddComponent<DiscountBannerView>();
        banner->image = node.FindBelow("Theme")->Require<engine::Image>();
        banner->title = node.FindBelow("Words")->Require<engine::Label>();
        banner->timer = node.FindBelow("Left")->Require<engine::Label>();
        node.SetActive(false);
      });
}

Element Catalog(UniteCatalogComponent& view, ui::PreviewProvider& preview) {
  auto shelf =
      make::Scroll("Products", make::Row(14).Named("List").Keep(view.list), true)
          .Edge(Place::Bottom, PagePlan::kShelf + 24, {PagePlan::kBesideTabs, 0, 0, PagePlan::kEdge - 12})
          .Keep(view.productsScroll);
  auto about = make::Column(16)
                   .Named("About")
                   .Width(PagePlan::kAct)
                   .At(Place::RightBottom, PagePlan::kEdge, PagePlan::kAboveShelf)
                   .Across(Align::Start);
  about.With(
      make::Column(12)
          .Named("Description")
          .Across(Align::Start)
          .Keep(view.description)
          .With(make::Title("", "shout").Named("ProductName").OneLine(36).Keep(view.title),
                make::Text("", "hud small").Named("Subtitle").Keep(view.subtitle),
                make::Column(12).Named("Parameters").Across(Align::Start).Keep(view.parameters)),
      pieces::WordButton("ShowZone", WordIDs::shop_show_zone, "normal", "pin").Hidden().Keep(view.navigation),
      ui::AdsCounterButton::Make("WatchForIt").Size(PagePlan::kAct, 116).Hidden().Keep(view.adsCounter),
      pieces::ActButton("Buy").Keep(view.buy));
  auto held = make::Column(14)
                  .Named("Contents")
                  .At(Place::LeftBottom, PagePlan::kBesideTabs, PagePlan::kAboveShelf)
                  .Across(Align::Start)
                  .With(Content("Holds", view.offerContent), Content("Gifts", view.gifts));
  return make::Layer("Catalog").Hidden().Keep(view.view).With(
      ui::PreviewPage::Stage(preview, kTaken).Keep(view.stage),
      make::Picture("Icon", 420, 420).Center(-40, 60).Hidden().Keep(view.icon), held, shelf, about,
      SaleBanner(view.discountBanner));
}

Element LowBalance(UniteShopScreen& self) {
  return pieces::Plate("LowBalance", "toast")
      .At(Place::Top, 0, kSubTabs)
      .Pad({24, 16, 24, 16})
      .Hidden()
      .Keep(self.lowBalance)
      .With(make::Row(24).With(
          make::Picture("Currency", 72, 72).Keep(self.lowBalanceIcon),
          make::Text("", "heading").Named("Missing").Keep(self.lowBalanceText),
          pieces::WordButton("GetMore", WordIDs::shop_get_more, "primary").Keep(self.chargeButton)));
}

void Sound(const char* clip) { engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(clip)); }

}  // namespace

UniteShopScreen& UniteShopScreen::Build(ui::PreviewProvider& preview) {
  engine::Node& node = engine::Node::Create("UniteShopScreen");
  auto& self = node.AddComponent<UniteShopScreen>();
  pieces::Page("Shop", {.player = state::PlayerPauseType::Shop})
      .With(pieces::Sky(), Catalog(self.catalog, preview),
            make::Layer("Specials").Hidden().Keep(self.specials),
            make::Layer("Subcategories").Keep(self.subcategories),
            make::Layer("Categories").Keep(self.categories),
            pieces::Head(core::Ln::Get(WordIDs::shop_title), self.closeButton,
                         ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens, ui::BalanceOf::Gold})),
            LowBalance(self))
      .Build(node);
  self.closeButton->OnClick.Add(&self, [&self] { self.OnCloseEvent(); });
  return self;
}

void UniteShopScreen::MakeRoom(bool forTabs) {
  catalog.taken = kTaken;
  if (forTabs) catalog.taken.top += UniteSubcategoriesPresenter::kTabHeight + 12;
  ui::PreviewPage::MoveStage(*catalog.stage, catalog.taken);
}

void UniteShopScreen::PlayPurchaseFeedback() { Sound("interface/buy"); }
void UniteShopScreen::PlayDeficitFeedback() { Sound("interface/no_money"); }
void UniteShopScreen::PlayConfirmFeedback() { Sound("interface/points_arrive"); }

}  // namespace shop
