#pragma once
// What daily quests tell: the day's set itself, and the city's side of it for screens and counters.

#include "game/core/time/date_time.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace passes {

struct QuestSetNews : engine::Tracked {
  engine::Event<bool> OnBundleCreatedEvent;  // true: the set is new
  engine::Event<> OnBundleExpiredEvent, OnBundleCompleteEvent, OnQuestsRewardReceivedEvent;
  engine::Event<IQuestTracker&> OnItemRewardReceivedEvent, OnItemCompleteEvent, OnItemFailedEvent,
      OnItemSkippedEvent;
  engine::Event<IQuestTracker&> OnAllItemsCompletedEvent;                  // with the last one
  engine::Event<IQuestTracker&, bool> OnItemChangedEvent;                  // true: by enough to be told
  engine::Event<IQuestTracker*, IQuestTracker*> OnActiveItemChangedEvent;  // before, now; null: none
  engine::Event<core::TimeSpan> OnRemainingTimeChangedEvent;
  engine::Event<> OnBeforeQuestsUpdateEvent, OnAfterQuestsUpdateEvent;
};

struct QuestNews : engine::Tracked {
  engine::Event<IQuestTracker&> OnItemRewardReceivedEvent, OnItemCompleteEvent;
  engine::Event<IQuestTracker&> OnItemSkippedEvent;  // for an advert
  engine::Event<IQuestTracker&, bool> OnItemChangedEvent;
  engine::Event<> OnQuestsRewardReceivedEvent, OnQuestsCompleteEvent;
  engine::Event<bool> OnQuestsCreatedEvent;
  engine::Event<core::TimeSpan> OnRemainingTimeChangedEvent;
  engine::Event<> OnBeforeTrackingStartEvent;  // once in a scene
};

}  // namespace passes
