#pragma once
// Tells at the start of a session what the starter pass holds ready: its own rewards, a new set of daily quests, or
// the rewards of those. It only raises the news; the pass's screens show them.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace passes {
class IQuestSeason;
struct QuestNews;
struct SbpDqStorage;
}  // namespace passes

namespace scene {

class StartupNotificationsHandler : public engine::Tracked {
 public:
  // Without a part of the pass it says nothing.
  void Init(const passes::IQuestSeason* season, state::Storage<passes::SbpDqStorage>& quests,
            std::function<bool()> hasReadyRewards, passes::QuestNews* sbpDqController,
            state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnBeforeQuestsTrackingStart();
  void TrySendSbpRewardsNotification();
  void TrySendQuestsNotifications();

  const passes::IQuestSeason* _season = nullptr;
  state::Storage<passes::SbpDqStorage>* _quests = nullptr;
  std::function<bool()> _hasReadyRewards;  // of the quests
  engine::Ref<passes::QuestNews> _sbpDqController;
  state::EventMachine* _eventMachine = nullptr;
};

}  // namespace scene
