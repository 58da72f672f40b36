#pragma once
// The quest that he follows stands in the goal beside the radar. A job has that goal and the navigator for as long as
// it runs; then the quest has them back.

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace scene {
class GamePlayHandler;
}

namespace passes {

class DailyQuestsProvider;
class IQuestTracker;

class FollowedQuest : public engine::Tracked {
 public:
  FollowedQuest(scene::GamePlayHandler& game, DailyQuestsProvider& quests);
  void Update();  // the quests are tracked from now on, or no longer

 private:
  void Raise(const IQuestTracker* quest);
  void OnJobOver();

  scene::GamePlayHandler& _game;
  DailyQuestsProvider& _quests;
  bool _isShown = false, _isRaising = false;
  core::Subscriptions _listening;
};

}  // namespace passes
