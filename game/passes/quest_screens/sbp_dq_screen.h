#pragma once
// What the street tells of the day's quests: a card when one moves on, its points that fly to the trophy when it is done,
// and messages about what waits. It also opens the phone's list.

#include <deque>
#include <memory>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/passes/quest_screens/quest_notifications.h"

namespace engine {
class FeedbackPlayer;
}
namespace minigames {
class MiniGameMachine;
}

namespace passes {

class SbpDqController;
class SbpProvider;
class SbpQuestProgressView;

class SbpDqScreen : public engine::Component {
 public:
  static constexpr int MaxRewardsOnCard = 3;
  static constexpr const char* SbpQuestCardPlacement = "quest_card";
  static constexpr const char* MsgStartupRewards = "msg_startup_rewards";
  static constexpr const char* MsgRealtimeRewards = "msg_realtime_rewards";
  static constexpr const char* MsgStartupQuests = "msg_startup_quests";

  // Seconds.
  float messageHideDuration = 0.3f, messageLifetime = 5;
  float progressHideDuration = 0.3f, progressShowDelay = 2, progressUpdateDelay = 0.3f;
  float finishPreDelay = 0.5f, finishIncXpDuration = 0.3f, finishHideDuration = 0.3f, finishShowDelay = 3;

  static SbpDqScreen& Build(engine::Node& node);
  void Init(SbpDqController& controller, minigames::MiniGameMachine& miniGames, state::EventMachine& events,
            SbpProvider& pass);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void OnUpdate() override;

 private:
  struct Completed {
    engine::Ref<SbpQuestProgressView> card;
    bool isActive = false;  // its points are counted down
  };

  bool IsStopped() const;  // nothing is told, and what waits goes on waiting
  bool IsOver() const;     // the pass: nothing of it can be claimed any more
  void MakeRoom();
  SbpQuestProgressView& ShowCard(IQuestTracker& quest);
  void OnItemChanged(IQuestTracker& quest, bool isWorthTelling);
  void OnItemComplete(IQuestTracker& quest);
  void PlayNextCompletion();
  void PlayXpAnimation(SbpQuestProgressView& card);

  void ShowNextMessage();
  void TellQuestRewards(const char* placement, std::vector<QuestPtr> quests);
  void TellQuestsCreated();
  void TellProgressionStep();
  void TellPassRewards(const char* placement);

  engine::Ref<SbpDqController> _controller;
  engine::Ref<minigames::MiniGameMachine> _miniGames;
  engine::Ref<SbpProvider> _pass;
  state::EventMachine* _events = nullptr;

  engine::Ref<engine::Node> _cards, _messages;
  engine::Ref<engine::FeedbackPlayer> _completed, _updated, _burst, _told;
  std::deque<Completed> _completions;
  std::deque<std::unique_ptr<BaseNotificationPresenter>> _notifications;
  core::IconScope _icons{"SbpDailyQuests"}, _messageIcons{"SbpDailyQuestsMessages"};
  core::Subscriptions _listening;
};

}  // namespace passes
