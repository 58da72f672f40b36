#pragma once
// The city's side of a pass's daily quests: tracks them while the street runs, and answers the screens.

#include <functional>
#include <optional>

#include "engine/async/routine.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/time/date_time.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_news.h"
#include "game/passes/quests/tracking/followed_quest.h"
#include "game/passes/quests/tracking/quest_context.h"

namespace services {
class AdvertsProvider;
}
namespace shop {
class GiftDayItem;
class GiftsController;
}  // namespace shop

namespace passes {

class DailyQuestsController : public QuestNews {
 public:
  DailyQuestsController(scene::GamePlayHandler& game, DailyQuestsProvider& quests, IQuestSeason& season);
  ~DailyQuestsController() { Dispose(); }
  void Init();
  void Starting();
  void Dispose();

  DailyQuestsProvider& Quests() const { return _quests; }
  core::TimeSpan GetRemainingTime() const { return _quests.GetRemainingTime(); }
  bool IsEventActionActive() const;  // the collector's quest waits
  bool HasEventAction() const;       // ... or is done for today; never without a season

  // --- what the player asks for. It may come after an advert, so it is looked at again then. ---
  void SkipItem(IQuestTracker& quest);
  void ApplyItemReward(IQuestTracker& quest);
  void ApplyBundleReward();
  void ShowCloseScreenInterstitial(std::function<void()> onComplete);

 private:
  engine::Routine WaitAndTrack();
  void StartTracking();
  void StopTracking();
  void PayForPoints(IQuestTracker& quest);

  scene::GamePlayHandler& _game;
  DailyQuestsProvider& _quests;
  IQuestSeason& _season;
  std::optional<QuestContext> _context;
  std::optional<FollowedQuest> _followed;
  core::Subscriptions _listening;
  bool _ready = false;
};

}  // namespace passes
