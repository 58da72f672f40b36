#include "game/scene/screens/startup_notifications_handler.h"

#include "game/core/start/provider_container.h"
#include "game/passes/sbp_dq_controller.h"
#include "game/passes/sbp_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace scene {

using Self = StartupNotificationsHandler;

void Self::Init(const passes::SbpDataProvider* sbpDataProvider, passes::SbpDqProvider* sbpDqProvider,
                passes::SbpDqController* sbpDqController, state::EventMachine& eventMachine) {
  _sbpDataProvider = sbpDataProvider;
  _sbpDqProvider = sbpDqProvider;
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
  if (!_sbpDataProvider || !_sbpDqProvider || !_sbpDataProvider->HasActiveSeason()) return;
  TrySendSbpRewardsNotification();
  TrySendQuestsNotifications();
}

void Self::TrySendSbpRewardsNotification() {
  if (_sbpDataProvider->GetActiveRewardsCount() > 0) _eventMachine->FireBattlePassRewardsNotification();
}

// A set of quests is announced once, also across restarts; only after that is he reminded of its rewards.
void Self::TrySendQuestsNotifications() {
  state::Storage<passes::SbpDqStorage>& storage = _sbpDqProvider->GetStorage();
  passes::SbpDqStorage& quests = storage.GetData();
  if (quests.startDate != quests.lastNotificationDate) {
    quests.lastNotificationDate = quests.startDate;
    storage.Flush();
    _eventMachine->FireQuestsCreatedNotification();
  } else if (_sbpDqProvider->HasReadyRewards()) {
    _eventMachine->FireQuestsRewardsNotification();
  }
}

static const SceneObject<Self> row(
    "StartupNotificationsHandler", [](GamePlayHandler&) { return std::make_unique<Self>(); },
    [](GamePlayHandler& game, Self& self) {
      passes::SbpProvider& pass = *game.ProviderContainer->SbpProvider;
      self.Init(&pass.dataProvider, &pass.dailyQuestsProvider, game.SbpDqController, *game.EventMachine);
    },
    &GamePlayHandler::StartupNotificationsHandler);

}  // namespace scene
