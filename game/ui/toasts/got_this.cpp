#include "game/ui/toasts/got_this.h"

#include "engine/feedback/feedback.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/ui/widgets/ribbon.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;

static engine::Ref<GotThis> shown;

bool GotThis::IsOpen() { return bool(shown); }

void GotThis::Show(List list) {
  if (list.gifts.empty()) {
    if (list.onTaken) list.onTaken();
    return;
  }
  const bool isFirst = !shown;
  if (isFirst) {
    engine::Node& node = engine::Node::Create("GotThis");
    node.AddComponent<engine::FeedbackPlayer>("ui/received");
    shown = node.AddComponent<GotThis>();
  }
  shown->_queue.push_back(std::move(list));
  if (isFirst) shown->Open();
}

void GotThis::Open() {
  const List& list = _queue.front();
  const size_t count = list.gifts.size();
  const float size = count <= 4 ? 284 : count <= 5 ? 240 : 208;
  auto cards = make::Grid(int(std::min<size_t>(count, 6)), size, size + 56, 32);
  for (const Gift& gift : list.gifts) {
    auto card = pieces::RewardCard("Gift", size).Do([this, gift](engine::Node& node) {
      auto& view = node.Require<core::RewardCardView>();
      view.Set({.amount = gift.amount, .rarity = gift.rarity});
      gift.sprite.empty() ? _icons.Bind(view.icon, gift.icon) : view.icon->SetSprite(gift.sprite);
    });
    auto name = make::Text(gift.name, "hud small").FontSize(34).Align(Place::Center).OneLine(22);
    cards.Add(make::Column(12).With(card, name));
  }
  auto title =
      make::Row()
          .Pad({72, 20, 72, 18})
          .Turn(2)
          .With(Ribbon(RibbonColors::kGold, 36),
                make::Text(list.title.empty() ? Ln::Get(WordIDs::got_this) : list.title, "shout").OneLine());
  engine::Ref<engine::Node> window;
  auto take = pieces::ActButton("Great").Do([this](engine::Node& node) {
    auto& button = node.Require<core::PriceButtonView>();
    button.SetText(Ln::Get(WordIDs::button_great));
    button.OnBuyEvent.Add(this, &GotThis::Take);
  });
  _screen =
      pieces::Page("Got", {.time = true})
          .Do([](engine::Node& node) { node.Require<engine::Canvas>().SetOrder(core::CanvasOrder::kToasts); })
          .With(pieces::Sky(), Rays(2600, {1, 1, 1, 0.28f}).Center(0, 40),
                make::Column(56).Center().Across(Align::Center).Keep(window).With(title, cards, take))
          .Build(GetNode());
  engine::ShowElement(*window);
  GetNode().Require<engine::FeedbackPlayer>().PlayFeedbacks();
}

void GotThis::Take() {
  auto onTaken = std::move(_queue.front().onTaken);
  _queue.erase(_queue.begin());
  _screen->Destroy();
  if (_queue.empty()) {
    shown = {};
    GetNode().Destroy();
  } else {
    Open();
  }
  if (onTaken) onTaken();
}

}  // namespace ui
