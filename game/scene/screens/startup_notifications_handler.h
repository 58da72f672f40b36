#pragma once
// Tells at the start of a session what the starter pass holds ready: its own rewards, a new set of daily quests, or
// the rewards of those. It only raises the news; the pass's screens show them.

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace passes {
class SbpDataProvider;
class SbpDqController;
class SbpDqProvider;
}  // namespace passes

namespace scene {

class StartupNotificationsHandler : public engine::Tracked {
 public:
  // Without a part of the pass it says nothing.
  void Init(const passes::SbpDataProvider* sbpDataProvider, passes::SbpDqProvider* sbpDqProvider,
            passes::SbpDqController* sbpDqController, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnBeforeQuestsTrackingStart();
  void TrySendSbpRewardsNotification();
  void TrySendQuestsNotifications();

  const passes::SbpDataProvider* _sbpDataProvider = nullptr;
  passes::SbpDqProvider* _sbpDqProvider = nullptr;
  engine::Ref<passes::SbpDqController> _sbpDqController;
  state::EventMachine* _eventMachine = nullptr;
};

}  // namespace scene
