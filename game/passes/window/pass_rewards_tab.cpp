/*
 * Lays out a season's levels as a road and lets him take the rewards on it. UpdateState first
 * settles _next and _nextLevel through FindNextReward, then has the road shown, whose fill
 * callback FillStop reads _next to set the cards and the finger. A press asks the provider for the
 * reward and, if that succeeds, runs UpdateState again. The button handed to SetTopButton is shown
 * or hidden from OnLateUpdate.
 */
#include "game/passes/window/pass_rewards_tab.h"

#include "game/core/screens/pieces/pointing_finger.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/numbers.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/inventory/items.h"

namespace passes {

namespace make = engine::make;
using core::RewardState;
using Self = PassRewardsTab;

static const core::RoadLook kLook;
static constexpr float kFingerRoom = 60;

make::Element Self::Make(PassDataProvider& data, const SbpSeasonData& season) {
  return make::Layer("Rewards").Do([&](engine::Node& node) {
    auto& self = node.AddComponent<PassRewardsTab>(data, season);
    const float height =
        kLook.cardAbove + kLook.above + kLook.width + kLook.cardBelow + kLook.below + kFingerRoom;
    core::pieces::Road("Levels", kLook, [&self](core::RoadStop& stop) { self.FillStop(stop); })
        .Edge(engine::Place::Top, height, {0, kRoadTop, 0, 0})
        .Keep(self._road)
        .Build(node);
  });
}

// --- what a reward looks like ------------------------------------------------------------------------------------

std::string Self::AmountOf(const shop::GiftDayItem& gift) {
  const int64_t amount = gift.IsResource() ? gift.GetResourceValue() : gift.GetCount();
  // A single piece shows no number: 1 gives an empty string, 2 gives the text for 2.
  return amount > 1 ? core::Number(amount) : std::string();
}

core::Rarity Self::RarityOf(const shop::GiftDayItem& gift) {
  // Only a second entry that is a lasting item lends its rarity; a gift with one entry, a non-item
  // there or a consumable is Common.
  const state::ItemObject* thing = gift.items.size() > 1 ? gift.items[1].AsItem() : nullptr;
  return thing && !thing->IsConsumable() ? core::RarityOf(thing->rarity) : core::Rarity::Common;
}

void Self::FillReward(core::RewardCardView& card, const shop::GiftPickupItem* reward, int level) {
  card.GetNode().SetActive(reward);
  if (!reward) return;
  const shop::GiftDayItem& gift = *_data.GetRewardGift(*reward);
  const int reached = _data.GetCurrentLevelNum(_season);
  const bool isTaken = reached >= level && _data.IsRewardReceived(*reward);
  // Levels count from 0. With 4 reached, an untaken reward on 3 or 4 is Ready, one on 5 is Next
  // and one on 6 is Locked.
  card.Set({.amount = AmountOf(gift),
            .rarity = RarityOf(gift),
            .state = isTaken                ? RewardState::Taken
                     : reached >= level     ? RewardState::Ready
                     : level == reached + 1 ? RewardState::Next
                                            : RewardState::Locked});
  _icons.Bind(card.icon, gift.Icon());
  reward == _next ? core::PointAt(card.GetNode()) : core::StopPointingAt(card.GetNode());
  // The button that takes all of them answers the key before.
  auto* key = card.GetNode().GetComponent<core::PressedByKey>();
  // The key is added once and then only switched on or off, as a card can be filled again for
  // another reward. With two rewards waiting it is off.
  if (!key && reward == _next) key = &card.GetNode().AddComponent<core::PressedByKey>("AcceptCall");
  if (key) key->SetEnabled(reward == _next && _data.GetActiveRewardsCount() == 1);
}

void Self::FillStop(core::RoadStop& stop) {
  const SbpLevelData& level = _season.Level(stop.index);
  // Index 0 reads 1 on its stone.
  stop.SetStone(std::to_string(stop.index + 1), _data.GetCurrentLevelNum(_season) >= stop.index);
  FillReward(*stop.above, _data.GetLevelPremiumData(level), stop.index);
  FillReward(*stop.below, _data.GetLevelRegularData(level), stop.index);
  stop.SetPressed([this](int pressed) { OnRewardCardClicked(pressed, true); },
                  [this](int pressed) { OnRewardCardClicked(pressed, false); });
}

// --- what he does ------------------------------------------------------------------------------------------------

void Self::OnRewardCardClicked(int level, bool isPremium) {
  const SbpLevelData& data = _season.Level(level);
  const auto* reward = isPremium ? _data.GetLevelPremiumData(data) : _data.GetLevelRegularData(data);
  if (_data.TryReceiveReward(_season, level, reward)) UpdateState();
}

void Self::FindNextReward() {
  _next = nullptr;
  // Stays at the current level when nothing waits, so the road still has somewhere to scroll.
  _nextLevel = _data.GetCurrentLevelNum(_season);
  for (int i = 0; i <= _data.GetCurrentLevelNum(_season) && !_next; ++i) {
    const SbpLevelData& level = _season.Level(i);
    for (const auto* reward : {_data.GetLevelRegularData(level), _data.GetLevelPremiumData(level)}) {
      // The inner loop runs on after a find, so without the second test a premium reward would
      // replace the regular one of the same level.
      if (!_next && reward && !_data.IsRewardReceived(*reward)) _next = reward, _nextLevel = i;
    }
  }
}

void Self::UpdateState() {
  // Must come before Show, since the cards compare themselves with _next.
  FindNextReward();
  const bool isFinished = _data.IsFinished(_season);
  const float way = isFinished ? 0 : _data.GetCurrentLevelProgress(_season);
  // With level 3 current and a quarter of the way to the next done, this gives 3.75; a pass
  // finished at level 3 gives 3.5.
  _road->Show(int(_season.levels.size()), float(_data.GetCurrentLevelNum(_season)) + 0.5f + way);
  if (_next || !isFinished) _road->ScrollTo(float(_nextLevel));
}

const shop::GiftPickupItem* Self::TopReward() const {
  return _season.levels.empty() ? nullptr : _data.GetLevelPremiumData(_season.levels.back());
}

void Self::SetTopButton(engine::Button& button) {
  _top = button;
  if (const shop::GiftPickupItem* reward = TopReward())
    _icons.Bind(button.icon, _data.GetRewardGift(*reward)->Icon());
  button.OnClick.Add(this, [this] {
    _road->ScrollTo(float(_season.LastLevel()));
    _data.ClickNavigateToTop();
  });
}

void Self::OnLateUpdate() {
  // Asked anew on each late update, so the button follows both scrolling and the taking of the
  // reward without being told.
  const shop::GiftPickupItem* reward = TopReward();
  if (_top)
    _top->GetNode().SetActive(reward && !_data.IsRewardReceived(*reward) &&
                              !_road->Stop(_season.LastLevel()));
}

}  // namespace passes
