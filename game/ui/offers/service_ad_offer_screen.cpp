/*
 * Builds a small dialog with two offers, finds it a free spot and animates it in and out. Create
 * makes the node and Build its contents; Show places the panel and starts the pop-in, Hide starts
 * the fade-out, and when these complete they call OnShown and OnHidden. _visible turns true only
 * when the pop-in is done, and until then OnUpdate pays no heed to touches. Init has to fill in
 * the price and the texts before the first Show.
 */
#include "game/ui/offers/service_ad_offer_screen.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/word_ids.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;

constexpr float kWidth = 880, kAboveMiddle = 120;

ServiceAdOfferScreen& ServiceAdOfferScreen::Create(const std::string& name, const std::string& icon) {
  Node& node = Node::Build(name, nullptr, [&](Node& root) {
    // Switched off first, so that the components are added to a node that is not yet on.
    root.SetActive(false);
    root.AddComponent<core::TakesMenuKey>();
    root.AddComponent<ServiceAdOfferScreen>().Build(icon);
  });
  return node.Require<ServiceAdOfferScreen>();
}

void ServiceAdOfferScreen::Build(const std::string& icon) {
  auto line = [](make::Element badge, engine::Ref<engine::Label>& text, make::Element button) {
    return make::Row(24)
        .Across(engine::LayoutGroup::Align::Center)
        .With(badge.Named("Sign"), make::Text("", "heading").OneLine(22).Grow().Keep(text),
              button.MinSize(200, 0));
  };
  auto pay = core::WithKey(pieces::PriceButton("Pay", "primary").Keep(_freePrice), "AcceptCall")
                 .OnClick(this, [this] { OnFreeOfferSelected(); });
  auto watch = pieces::WordButton("Watch", core::WordIDs::free, "normal", "film")
                   .Component<engine::PressedAtRest>()
                   .OnClick(this, [this] { OnAdOfferSelected(); });
  engine::Ref<Node> panel;
  make::Screen(GetNode().name, core::CanvasOrder::kMenus)
      .With(pieces::Plate("Offer", "panel")
                .Width(kWidth)
                .Center(0, kAboveMiddle)
                .Component<core::Unasked>(0.25f)  // he has opened it
                .Component<core::TopMessage>(core::TopRank::Answer)
                .With(make::Row(16).With(
                    make::Column().Grow().With(
                        line(pieces::Badge(icon, "police", 72), _freeOffer, pay),
                        line(pieces::Badge(icon, "police", 72), _adOffer, watch).Keep(_adLine)),
                    core::WithKey(make::IconButton("Close", "close", "danger"), "RejectCall")
                        .Component<core::PressedByKey>(std::string("Menu"))
                        .OnClick(this, &ServiceAdOfferScreen::Hide)))
                .Keep(panel))
      .Build(GetNode());
  _panel = panel->Require<engine::Box>();
  _show = shows::PopIn(*panel);
  _hide = shows::FadeOut(*panel);
  _show->Events().onComplete.Add(this, &ServiceAdOfferScreen::OnShown);
  _hide->Events().onComplete.Add(this, &ServiceAdOfferScreen::OnHidden);
}

void ServiceAdOfferScreen::Init(int price, const std::string& freeOfferText, const std::string& adOfferText) {
  _freePrice->asksIfDear = false;
  _freePrice->SetPrice(price);
  _freeOffer->SetText(freeOfferText);
  _adOffer->SetText(adOfferText);
  // Goes straight to the end state, without a fade, so an open dialog vanishes at once.
  OnHidden();
}

void ServiceAdOfferScreen::SetAdAvailable(bool available) { _adLine->SetActive(available); }

void ServiceAdOfferScreen::Show() {
  GetNode().SetActive(true);
  Place();
  // The fade has to stop first: its completion calls OnHidden, which would switch the node off in
  // the middle of the pop-in.
  _hide->Stop();
  AniShorts::Restart(*_show);
}

void ServiceAdOfferScreen::Place() {
  constexpr float kGauges = 372;  // they reach that far up
  _panel->GetNode().Require<core::TopMessage>().SetEnabled(
      !atTheWheel);  // there it leaves messages their place
  if (atTheWheel) return _panel->SetPlace(engine::Place::Bottom, {0, kGauges});
  // On a narrow screen it lies between the goals at the left and the buttons, on a long phone below the goals.
  const bool isNarrow = core::IsNarrowScreen();
  // How far the goals reach from the left edge and from the top.
  const engine::Vec2 goals(432, isNarrow ? 396 : 280);
  const float width = isNarrow ? 640 : kWidth;
  for (auto& text : {_freeOffer, _adOffer}) text->GetNode().Parent()->Find("Sign")->SetActive(!isNarrow);
  const engine::Vec2 half = _panel->GetCanvas()->ActualSize() / 2;
  _panel->SetSize({width, _panel->Size().y});
  // Keeps the panel's left edge clear of the goals and its top below them. With the wide panel on
  // a canvas of 1600, x is 432 + 440 - 800 = 72, and the left edge lies 432 from the side. On one
  // of 1920 the sum is -88, and the panel stays in the middle.
  _panel->SetPosition({std::max(0.0f, goals.x + width / 2 - half.x),
                       std::min(kAboveMiddle, half.y - goals.y - _panel->ActualSize().y / 2)});
}

void ServiceAdOfferScreen::Hide() {
  if (!IsActive()) return;
  _show->Stop();
  AniShorts::Restart(*_hide);
}

// During the pop-in _visible is still false, so a toggle then runs Show again.
void ServiceAdOfferScreen::Toggle() { _visible&& IsActive() ? Hide() : Show(); }

// Whoever looks round goes on playing, and soon one of his looks would begin on a button of it.
void ServiceAdOfferScreen::OnUpdate() {
  auto looksRound = [](const engine::Touch& touch) {
    const bool isRight = touch.start.x > engine::TheUi().ScreenSize().x / 2;
    // A mere tap does not count, nor a finger that is over the UI: it must have begun in the right
    // half and have moved.
    return isRight && !touch.isMouse && !touch.isLook && engine::HasSlid(touch) &&
           !engine::TheUi().IsOver(touch.id);
  };
  if (!_visible || std::ranges::none_of(engine::TheInput().Touches(), looksRound)) return;
  // Cleared at once and not when the fade ends: otherwise the same finger would restart the fade
  // at each update, and it could not finish while the finger is down.
  _visible = false;
  Hide();
}

void ServiceAdOfferScreen::OnShown() {
  OnShowDialog();
  _visible = true;
}

void ServiceAdOfferScreen::OnHidden() {
  _visible = false;
  GetNode().SetActive(false);
}

}  // namespace ui
