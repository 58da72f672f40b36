/*
 * Fills the hub page with cards each time it is shown and empties it when it is hidden. Clicks
 * leave as events: a tree's card reports its tree, an earning card its activity, provided the
 * player's level has unlocked it. The bar of the day's tokens is set on Show and again whenever
 * the provider reports a change.
 */
#include "game/pets/upgrades/tokens/hub_screen_presenter.h"

#include "engine/scene/node.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/profile/profile_leveling_feature_popup_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/events/event_machine.h"

namespace pets {

namespace pieces = core::pieces;
using engine::Node;

HubScreenPresenter::HubScreenPresenter(ProgressionHubView& view, ProgressionProvider& provider,
                                       profile::ProfileLevelingProvider& levels, state::EventMachine& events)
    : _view(view), _provider(provider), _profileLevelingProvider(levels), _eventMachine(events) {
  // Heard from construction on, thus also while the page is hidden.
  _listening.Add(provider.OnTokensLimitChangedEvent, this, &HubScreenPresenter::OnTokensAmountChanged);
}
HubScreenPresenter::~HubScreenPresenter() { Release(); }

void HubScreenPresenter::Show() {
  // A second Show without a Hide would add every card twice.
  if (std::exchange(_isPresented, true)) return;
  Create();
  OnTokensAmountChanged();
  _view.page->SetActive(true);
}

void HubScreenPresenter::Hide() {
  if (!std::exchange(_isPresented, false)) return;
  // The page may already be gone when the presenter is told to hide.
  if (_view.page) _view.page->SetActive(false);
  Release();
}

void HubScreenPresenter::Release() {
  // Also run by the destructor, whether the page is shown or not: the cards' handlers point to
  // this presenter and must not outlive it.
  for (auto* row : {_view.ProgressionsTransform.Get(), _view.EarningsTransform.Get()}) {
    if (row) scene::GameObjects::DeleteChildren(*row);
  }
}

void HubScreenPresenter::Create() {
  auto fill = [](Node& card, const core::SpriteReference& picture, core::WordIDs name) {
    auto& view = card.Require<core::ItemCardView>();
    view.icon->SetSprite(picture);
    view.SetTexts(core::Ln::Get(name));
    view.SetRarity(core::Rarity::Common);
  };
  for (const ProgressionData* tree : _provider.GetTypes()) {
    const std::string name = std::string(engine::NameOf(tree->Type)) + "Card";
    pieces::ItemCard(name, 300, 268, 76)
        .OnClick(this, [this, tree] { OnProgressionSelectEvent(*tree); })
        .Do([&](Node& card) { fill(card, tree->Cover, tree->Name); })
        .Build(*_view.ProgressionsTransform);
  }
  for (const EarningData& earning : _provider.GetData().HubActivities) {
    // The interface finds cards by this name: Taxi becomes "TaxiEarning", which the test taps.
    const std::string name = std::string(engine::NameOf(earning.activity)) + "Earning";
    pieces::ItemCard(name, 208, 196, 68)
        .Do([&](Node& card) {
          fill(card, earning.icon, earning.name);
          // The handler keeps a reference into HubActivities, so that list must not change while
          // the cards stand.
          card.Require<engine::Button>().OnClick.Add(
              this, [this, &earning, &card] { OnEarningCardSelect(earning, card); });
        })
        .Build(*_view.EarningsTransform);
  }
}

void HubScreenPresenter::OnTokensAmountChanged() {
  // At least 1, so that a limit of 0 cannot divide by zero. With 300, 150 earned fill half the
  // bar; 330 are clamped to 1 and show the text for a reached goal.
  const int limit = std::max(_provider.GetTokensLimit(), 1), earned = _provider.GetTokensEarnedToday();
  const float share = std::clamp(float(earned) / float(limit), 0.0f, 1.0f);
  if (!_view.TokensGoal) return;
  _view.TokensGoal->Set(share, share < 1 ? core::Strings::GetCounter(earned, limit)
                                         : core::Ln::Get(core::WordIDs::title_goal_complete));
}

void HubScreenPresenter::OnEarningCardSelect(const EarningData& earning, Node& card) {
  const profile::ProfileLevelingProvider& levels = _profileLevelingProvider;
  // Activities are locked as features of the player's level. For a locked one the event carries
  // the centre of the card and the level that brings the feature.
  const auto feature = levels.EarningTypeToFeature(earning.activity);
  if (levels.FeatureUnlocked(feature)) return OnEarningSelectEvent(earning.activity);
  _eventMachine.FireProfileLevelingFeatureBlocked({card.Require<engine::Box>().ScreenRect().Center(),
                                                   levels.LevelOfReward(levels.GetFeatureReward(feature)),
                                                   card});
}

}  // namespace pets
