#include "game/shop/rent/hud/rent_gameplay_screen.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/composite_format.h"
#include "game/core/time/first_minutes.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/shop/rent/police/rent_spawn_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/fitters.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using core::ScreenPlan;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kCard = 112;

make::Element RentSpawnItemView::Make(const char* name) {
  return core::WithKey(make::Button(name, "", "advert"), "AcceptCall", Place::Top)
      .Component<core::Unasked>()
      .Size(kCard, kCard)
      .With(make::Picture("Thing", 76, 76).At(Place::Top, 0, 8),
            make::Text("", "hud small").Named("Note").At(Place::Bottom, 0, 6),
            pieces::Badge("film", "purple", 44).At(Place::Right, -14, 8))
      .Component<RentSpawnItemView>()
      .Do([](engine::Node& node) {
        auto& self = node.Require<RentSpawnItemView>();
        self.iconImage = node.Find("Thing")->Require<engine::Image>();
        self.text = node.Find("Note")->Require<engine::Label>();
        self.takeButton = node.Require<engine::Button>();
      });
}

// --- the offer of the moment ---

make::Element RentSpawnWidget::Make() {
  return make::Element("PoliceOffer")
      .Size(kCard, kCard)
      .At(Place::Right)
      .With(make::Text("", "hud small")
                .Named("Title")
                .Width(300)
                .Align(Place::Center)
                .OneLine(22)
                .At(Place::Bottom, 0, -32),
            RentSpawnItemView::Make("TakeOffer").Center())
      .Component<engine::FeedbackPlayer>(std::string("ui/rent_offer"))
      .Component<RentSpawnWidget>()
      .Do([](engine::Node& node) {
        auto& self = node.Require<RentSpawnWidget>();
        self.view = node.Find("TakeOffer")->Require<RentSpawnItemView>();
        self.titleText = node.Find("Title")->Require<engine::Label>();
        self.titleText->GetNode().SetActive(!core::IsNarrowScreen());  // it would reach the middle
        self.call = node.Require<engine::FeedbackPlayer>();
        self.showRunnable = shows::PopIn(node);
        self.hideRunnable = shows::FadeOut(node);
        self.showRunnable->Events().onStarted.Add([&node] { node.SetActive(true); });
      })
      .Hidden();
}

void RentSpawnWidget::AddListeners() {
  _provider->OnOfferStartEvent.Add(this, &RentSpawnWidget::OnStart);
  _provider->OnTimerChangedEvent.Add(this, &RentSpawnWidget::OnTimer);
  _provider->OnOfferStopEvent.Add(this, &RentSpawnWidget::OnStop);
  view->takeButton->OnClick.Add(this, &RentSpawnWidget::OnTake);
  hideRunnable->Events().onComplete.Add(this, &RentSpawnWidget::OnHidden);
}
void RentSpawnWidget::RemoveListeners() {
  _provider->OnOfferStartEvent.Remove(this, &RentSpawnWidget::OnStart);
  _provider->OnTimerChangedEvent.Remove(this, &RentSpawnWidget::OnTimer);
  _provider->OnOfferStopEvent.Remove(this, &RentSpawnWidget::OnStop);
  view->takeButton->OnClick.Remove(this, &RentSpawnWidget::OnTake);
  hideRunnable->Events().onComplete.Remove(this, &RentSpawnWidget::OnHidden);
}

void RentSpawnWidget::OnStart(const RentSpawnCollectionItem* item) {
  if (!item) return;
  _item = *item;
  _icons.Dispose();
  _icons.Bind(view->iconImage, item->item->Icon());
  titleText->SetText(item->item->GetNameTranslation());
  if (std::exchange(_visible, true)) return;
  hideRunnable->Stop();
  ui::AniShorts::Restart(*showRunnable);
  call->PlayFeedbacks();
}
void RentSpawnWidget::OnTimer(float left) { view->text->SetText(std::to_string(int(std::ceil(left)))); }
void RentSpawnWidget::OnStop() {
  _item.reset();
  if (!std::exchange(_visible, false)) return;
  showRunnable->Stop();
  if (GetNode().IsActive()) return ui::AniShorts::Restart(*hideRunnable);
  hideRunnable->SetFinishState();
  OnHidden();
}
void RentSpawnWidget::OnHidden() {
  if (_visible) return;
  _icons.Dispose();
  GetNode().SetActive(false);
}
void RentSpawnWidget::OnTake() {
  if (_item) _provider->AcceptOfferWidget(*_item);
}

// --- those that wait ---

RentSpawnListPresenter::RentSpawnListPresenter(RentSpawnProvider& provider, engine::Node& list,
                                               const RentServiceData& data,
                                               player::PlayerHandler& playerHandler)
    : _provider(provider), _list(list), _data(data), _playerHandler(playerHandler) {
  _listening.Add(provider.OnOfferStackEvent, this, &RentSpawnListPresenter::Add);
  _listening.Add(provider.OnOffersClearEvent, this, &RentSpawnListPresenter::Clear);
  _listening.Add(provider.OnItemAddedEvent, this, &RentSpawnListPresenter::Remove);
  player::HealthManager& health = *playerHandler.GetHealthManager();
  _listening.Add(health.OnDamage, this, &RentSpawnListPresenter::CheckHealth);
  _listening.Add(health.OnHeal, this, &RentSpawnListPresenter::CheckHealth);
  _listening.Add(health.OnDeath, this, &RentSpawnListPresenter::OnDeath);
}

void RentSpawnListPresenter::Dispose() {
  _listening.Clear();
  Clear();
}

void RentSpawnListPresenter::Add(const RentSpawnCollectionItem& item) {
  if (!_list || std::ranges::any_of(_items, [&](const Entry& entry) { return entry.data.item == item.item; }))
    return;
  engine::Node& node = RentSpawnItemView::Make("TakeLater").Build(*_list);
  Entry& entry = _items.emplace_back(
      Entry{item, node.Require<RentSpawnItemView>(),
            item.iconOverride.IsValid() ? core::IconSource(item.iconOverride) : item.item->Icon()});
  _icons.Bind(entry.view->iconImage, entry.icon);
  if (IsHealth(item.item))
    entry.view->text->SetText(core::Format(HealthUpTextFormat, {_provider.GetHeal(item)}));
  entry.view->takeButton->OnClick.Add(this, [this, thing = item.item] { Take(thing); });
  node.Require<engine::Box>().SetPlace(Place::Center, {});
  ShowTop();
}

// All share one place, as nothing may move under a finger: help first, then the newest.
void RentSpawnListPresenter::ShowTop() {
  if (_items.empty()) return _list->SetActive(false);
  _list->SetActive(true);
  auto top = std::ranges::find_if(_items, [this](const Entry& entry) { return IsHealth(entry.data.item); });
  if (top == _items.end()) --top;
  for (Entry& entry : _items) {
    engine::Node& node = entry.view->GetNode();
    const bool isTop = &entry == &*top;
    if (isTop && !std::exchange(entry.isTop, true)) shows::PopIn(node).Run();
    entry.isTop = isTop;
    node.SetActive(isTop);
  }
}

void RentSpawnListPresenter::Take(state::ItemObject* item) {
  auto entry = std::ranges::find(_items, item, [](const Entry& one) { return one.data.item; });
  if (entry == _items.end()) return;
  _provider.AcceptOfferList(entry->data, [self = engine::Ref(*this)](const RentSpawnCollectionItem& taken) {
    if (self) self->Remove(taken.item);
  });
}

void RentSpawnListPresenter::Remove(state::ItemObject* item) {
  auto entry = std::ranges::find(_items, item, [](const Entry& one) { return one.data.item; });
  if (entry == _items.end()) return;
  _icons.Release(entry->icon);
  if (entry->view) entry->view->GetNode().Destroy();
  _items.erase(entry);
  if (_list) ShowTop();
  CheckHealth();
}

void RentSpawnListPresenter::Clear() {
  for (Entry& entry : std::exchange(_items, {})) {
    if (entry.view) entry.view->GetNode().Destroy();
  }
  _icons.Dispose();
  if (_list) _list->SetActive(false);
}

void RentSpawnListPresenter::CheckHealth() {
  const HealthUpData& help = _data.healthUpData;
  if (!_playerHandler || !help.HealthItem) return;
  const int health = _playerHandler->GetHealth();
  const bool isListed =
      std::ranges::any_of(_items, [this](const Entry& entry) { return IsHealth(entry.data.item); });
  const bool isNeeded = health > 0 && float(health) <= help.HealthLowValue && !core::IsInFirstMinutes();
  if (isNeeded && !isListed) Add({help.HealthItem, help.Count, help.Icon});
  if (!isNeeded && isListed) Remove(help.HealthItem);
}
void RentSpawnListPresenter::OnDeath() { Remove(_data.healthUpData.HealthItem); }

// --- all of it ---

class HelpSpot : public engine::Component {
 public:
  void OnUpdate() override {
    const bool isNarrow = core::IsNarrowScreen();
    // There an order, or a call that he may answer, needs the place for a moment.
    auto& group = GetNode().Require<engine::CanvasGroup>();
    group.blocksTouches = !isNarrow || (core::TopMessage::IsFreeFor(core::TopRank::Advert) &&
                                        !core::TopMessage::IsShown(core::TopRank::Lasting));
    group.alpha = group.blocksTouches ? 1 : 0;
    // And what waits has the offer's place, which joins it later.
    const bool waits = GetNode().Find("Waiting")->IsActive();
    GetNode().Find("PoliceOffer")->Find("TakeOffer")->SetActive(!isNarrow || !waits);
    const float advert = isNarrow ? core::AdvertRoom::Pixels / engine::Canvas::Scale() : 0;
    if (_isNarrow == isNarrow && _advert == advert) return;
    _isNarrow = isNarrow, _advert = advert;
    const core::ScreenSpot& spot = isNarrow ? ScreenPlan::kHelpOnNarrowScreen : ScreenPlan::kHelp;
    auto& box = GetNode().Require<engine::Box>();
    box.SetSize({isNarrow ? kCard : 2 * kCard + 16, kCard});
    box.SetPlace(spot.place, {-spot.x, -spot.y - advert});
  }
  void OnEnabled() override { OnUpdate(); }

 private:
  int _isNarrow = -1;  // not looked yet
  float _advert = 0;   // units
};

// Beside the radar, or below the mission where a long phone has that there. On a narrow screen stars and messages reach the
// radar: there the bar ends the column below it, and the extension, an advert, keeps its place above them.
class RentsSpot : public engine::Component {
 public:
  void OnUpdate() override {
    const bool isNarrow = core::IsNarrowScreen();
    engine::Vec2 spot(ScreenPlan::kMargin + ScreenPlan::kRadarSize + 12, 168);
    if (!_status) _status = engine::TheUi().FindElement("Status");
    engine::Node* mission = _status && core::IsLongPhone() ? _status->FindBelow("Mission") : nullptr;
    if (mission && mission->IsActive()) {
      const float end = mission->Require<engine::Box>().ScreenRect().y;
      spot.x = 424;  // the nearest sight stands left of it
      spot.y = std::max(spot.y, (engine::TheUi().ScreenSize().y - end) / engine::Canvas::Scale() + 12);
    }
    engine::Vec2 aside;  // from the bar to the extension
    if (isNarrow && _status) {
      const float end = _status->Require<engine::Box>().ScreenRect().y, scale = engine::Canvas::Scale();
      const float top = (engine::TheUi().ScreenSize().y - end) / scale + 12;
      aside = {spot.x - ScreenPlan::kMargin, top - 24 - core::AdvertRoom::Pixels / scale};
      spot = {ScreenPlan::kMargin, top};
    }
    if (spot == _spot && aside == _aside) return;
    _spot = spot, _aside = aside;
    GetNode().Require<engine::Box>().SetPlace(Place::LeftTop, {spot.x, -spot.y});
    auto& extension = GetNode().Find("ExtendRent")->Require<engine::Box>();
    extension.ignoresGroup = isNarrow;
    extension.SetPlace(Place::LeftTop, aside);
    auto& bar = GetNode().Find("Rent")->Require<engine::Box>();
    bar.SetSize({isNarrow ? 200.0f : 248.0f, bar.Size().y});
  }
  void OnEnabled() override { OnUpdate(); }

 private:
  engine::Ref<engine::Node> _status;
  engine::Vec2 _spot, _aside;
};

// Bar and extension. Help against the police stands above all that thumbs do in a fight, beside the
// balances; a narrow screen has room for one only, beside the weapon.
RentGameplayScreenView RentGameplayScreenView::Build(engine::Node& display) {
  RentGameplayScreenView view;
  auto rents =
      make::Column(20)
          .Named("Rents")
          .Component<core::KeepsMarkersOff>()
          .Across(Align::Start)
          .Component<RentsSpot>()
          .With(RentWidget::Make().Keep(view.rentCounter), RentExtendWidget::Make().Keep(view.rentExtender));
  auto help = make::Element("Help")
                  .Size(2 * kCard + 16, kCard)
                  .Component<engine::CanvasGroup>()
                  .Component<HelpSpot>()
                  .With(RentSpawnWidget::Make()
                            .Component<core::KeepsMarkersOff>()
                            .Component<core::KeepsMessagesLeft>()
                            .Keep(view.rentSpawner),
                        make::Element("Waiting")
                            .Size(kCard, kCard)
                            .At(Place::Left)
                            .Component<core::KeepsMarkersOff>()
                            .Component<core::KeepsMessagesLeft>()
                            .Hidden()
                            .Keep(view.rentSpawnerList));
  make::Screen("RentDisplay", core::CanvasOrder::kDisplay)
      .Component<engine::PressedAtRest>()
      .With(make::Layer("Safe").Component<ui::SafeAreaFitter>().With(rents, help))
      .Build(display);
  return view;
}

RentGameplayScreenPresenter::RentGameplayScreenPresenter(RentProvider& rent, RentSpawnProvider& offers,
                                                         RentGameplayScreenView view,
                                                         player::PlayerHandler& playerHandler)
    : _view(view), _spawnListPresenter(offers, *view.rentSpawnerList, rent.GetData(), playerHandler) {
  _view.rentCounter->Init(rent);
  _view.rentExtender->Init(rent);
  _view.rentSpawner->Init(offers);
}
void RentGameplayScreenPresenter::AddListeners() {
  _view.rentCounter->AddListeners();
  _view.rentExtender->AddListeners();
  _view.rentSpawner->AddListeners();
  _spawnListPresenter.CheckHealth();
}
void RentGameplayScreenPresenter::RemoveListeners() {
  _view.rentCounter->RemoveListeners();
  _view.rentExtender->RemoveListeners();
  _view.rentSpawner->RemoveListeners();
}

}  // namespace shop
