#include "game/scene/screens/startup_notifications_handler.h"

#include "game/core/start/provider_container.h"
#include "game/passes/quests/tracking/sbp_dq_controller.h"
#include "game/passes/sbp_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/saved_game/save_machine.h"

namespace scene {

using Self = StartupNotificationsHandler;

void Self::Init(const passes::IQuestSeason* season, state::Storage<passes::SbpDqStorage>& quests,
                std::function<bool()> hasReadyRewards, passes::QuestNews* sbpDqController,
                state::EventMachine& eventMachine) {
  _season = season;
  _quests = &quests;
  _hasReadyRewards = std::move(hasReadyRewards);
  _sbpDqController = sbpDqController;
  _eventMachine = &eventMachine;
}

void Self::AddListeners() {
  if (_sbpDqController)
    _sbpDqController->OnBeforeTrackingStartEvent.Add(this, &Self::OnBeforeQuestsTrackingStart);
}

void Self::RemoveListeners() {
  if (_sbpDqController)
    _sbpDqController->OnBeforeTrackingStartEvent.Remove(this, &Self::OnBeforeQuestsTrackingStart);
}

void Self::OnBeforeQuestsTrackingStart() {
  if (!_season || !_season->HasActiveSeason()) return;
  TrySendSbpRewardsNotification();
  TrySendQuestsNotifications();
}

void Self::TrySendSbpRewardsNotification() {
  if (_season->GetActiveRewardsCount() > 0) _eventMachine->FireBattlePassRewardsNotification();
}

// A set of quests is announced once, also across restarts; only after that is he reminded of its rewards.
void Self::TrySendQuestsNotifications() {
  passes::SbpDqStorage& quests = _quests->GetData();
  if (quests.startDate != quests.lastNotificationDate) {
    quests.lastNotificationDate = quests.startDate;
    _quests->Flush();
    _eventMachine->FireQuestsCreatedNotification();
  } else if (_hasReadyRewards()) {
    _eventMachine->FireQuestsRewardsNotification();
  }
}

static const SceneObject<Self> row(
    "StartupNotificationsHandler", [](GamePlayHandler&) { return std::make_unique<Self>(); },
    [](GamePlayHandler& game, Self& self) {
      passes::SbpProvider& pass = *game.ProviderContainer->SbpProvider;
      self.Init(
          &pass.dataProvider, *game.SaveMachine->SbpDqStorage,
          [&pass] { return pass.dailyQuestsProvider.HasReadyRewards(); }, game.SbpDqController,
          *game.EventMachine);
    },
    &GamePlayHandler::StartupNotificationsHandler);

}  // namespace scene
