#include "game/passes/quests/tracking/daily_quests_controller.h"

#include <algorithm>

#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/passes/bp_provider.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/quests/tracking/sbp_dq_controller.h"
#include "game/passes/sbp_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace passes {

using services::AdvertsPlacements;
using Self = DailyQuestsController;

Self::DailyQuestsController(scene::GamePlayHandler& game, DailyQuestsProvider& quests, IQuestSeason& season)
    : _game(game), _quests(quests), _season(season) {
  auto pass = [this](auto& from, auto& to) { _listening.Add(from, [&to](auto&&... args) { to(args...); }); };
  pass(_quests.OnItemChangedEvent, OnItemChangedEvent);
  pass(_quests.OnItemCompleteEvent, OnItemCompleteEvent);
  pass(_quests.OnItemRewardReceivedEvent, OnItemRewardReceivedEvent);
  pass(_quests.OnBundleCompleteEvent, OnQuestsCompleteEvent);
  pass(_quests.OnBundleCreatedEvent, OnQuestsCreatedEvent);
  pass(_quests.OnQuestsRewardReceivedEvent, OnQuestsRewardReceivedEvent);
  pass(_quests.OnRemainingTimeChangedEvent, OnRemainingTimeChangedEvent);
  _listening.Add(_quests.OnBeforeQuestsUpdateEvent, this, &Self::StopTracking);
  _listening.Add(_quests.OnAfterQuestsUpdateEvent, this, &Self::StartTracking);
  _listening.Add(_season.OnSeasonUnlockedEvent, this, &Self::StartTracking);
}

void Self::Init() {
  _context.emplace(QuestContext{_game, _game.MiniMapModule->Navigator(), _quests});
  _followed.emplace(_game, _quests);
}

void Self::Dispose() {
  _listening.Clear();
  _followed.reset();
  StopTracking();
  _ready = false;
}

// --- tracking ----------------------------------------------------------------------------------------------------

void Self::Starting() { _game.StartCoroutine(WaitAndTrack()); }

engine::Routine Self::WaitAndTrack() {
  engine::Ref<Self> self(this);
  co_yield engine::Wait::Seconds(_quests.GetData().readyDelay);
  if (!self) co_return;
  _ready = true;
  OnBeforeTrackingStartEvent();
  StartTracking();
}

void Self::StartTracking() {
  if (!_ready) return;
  _quests.StartTracking(*_context);
  _followed->Update();
}

void Self::StopTracking() { _quests.StopTracking(); }

bool Self::HasEventAction() const {
  return _season.HasActiveSeason() && std::ranges::any_of(_quests.GetTrackers(), [](const QuestPtr& quest) {
           return quest->GetRuleId() == QuestBundle::QuestEventActionId;
         });
}
bool Self::IsEventActionActive() const {
  return _season.HasActiveSeason() && std::ranges::any_of(_quests.GetTrackers(), [](const QuestPtr& quest) {
           return quest->GetRuleId() == QuestBundle::QuestEventActionId && !quest->IsFinished();
         });
}

// --- what the player asks for ------------------------------------------------------------------------------------

void Self::SkipItem(IQuestTracker& quest) {
  const std::string placement =
      AdvertsPlacements::QuestSkipPlacement(quest.GetRule().Key(), quest.GetProgress().GetTargetCount());
  auto skip = [self = engine::Ref(this), quest = quest.shared_from_this()] {
    if (!self || quest->IsFinished() || !self->_quests.IsOfToday(*quest)) return;
    quest->Skip();
    self->OnItemSkippedEvent(*quest);
  };
  _game.ProviderContainer->AdvertsProvider->ShowRewarded(placement, skip);
}

void Self::ApplyItemReward(IQuestTracker& quest) {
  if (quest.IsRewardReceived()) return;
  auto pay = [self = engine::Ref(this), quest = quest.shared_from_this()] {
    if (self && !quest->IsRewardReceived()) self->PayForPoints(*quest);
  };
  _game.ProviderContainer->AdvertsProvider->ShowInterstitial(AdvertsPlacements::PlacementQuestClaimTask, pay,
                                                             core::InterStyle::Instant);
}

// In the phone the points are paid in money as well.
void Self::PayForPoints(IQuestTracker& quest) {
  state::Trade trade;
  if (quest.reward.xp > 0) _game.InventoryMachine->ChangeMoneyAmount(quest.reward.xp);
  _quests.SetTrackerRewardReceived(quest);
  _game.SaveMachine->AutoSave();
}

void Self::ApplyBundleReward() {
  const shop::GiftDayItem* gift = _quests.GetData().chest;
  if (!_quests.CanClaimReward() || !gift) return;
  auto pay = [self = engine::Ref(this), gift] {
    if (!self || !self->_quests.CanClaimReward()) return;
    state::Trade trade{self->_game.SaveMachine->InventoryStorage};
    self->_quests.SetQuestsRewardReceived();
    self->_game.GiftsController->GiveDailyQuestReward(*gift, nullptr);
  };
  _game.ProviderContainer->AdvertsProvider->ShowInterstitial(AdvertsPlacements::PlacementQuestClaimChest, pay,
                                                             core::InterStyle::Instant);
}

void Self::ShowCloseScreenInterstitial(std::function<void()> onComplete) {
  _game.ProviderContainer->AdvertsProvider->ShowInterstitial(
      AdvertsPlacements::PlacementQuestClose, std::move(onComplete), core::InterStyle::Instant);
}

static const scene::SceneObject<DailyQuestsController> seasonal(
    "DailyQuestsController",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return services.DailyQuestsProvider && services.BattlePassProvider
                 ? std::make_unique<Self>(game, *services.DailyQuestsProvider,
                                          services.BattlePassProvider->dataProvider)
                 : nullptr;
    },
    [](scene::GamePlayHandler&, Self& self) { self.Init(); }, &scene::GamePlayHandler::DailyQuestsController);

static const scene::SceneObject<SbpDqController> row(
    "SbpDqController",
    [](scene::GamePlayHandler& game) {
      SbpProvider& pass = *game.ProviderContainer->SbpProvider;
      return std::make_unique<SbpDqController>(game, pass.dailyQuestsProvider, pass.dataProvider);
    },
    [](scene::GamePlayHandler&, SbpDqController& self) { self.Init(); },
    &scene::GamePlayHandler::SbpDqController);

}  // namespace passes
