#pragma once
// The phone's list of the day's quests: claim what is done, skip what isn't for an advert, and take the chest when all
// rewards are taken. The game's time stands still meanwhile.

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace core {
class CountBarView;
}

namespace passes {

class DailyQuestsController;

class DailyQuestsList : public engine::Component {
 public:
  static void Open(DailyQuestsController& controller);  // once
  explicit DailyQuestsList(DailyQuestsController& controller) : _controller(controller) {}
  void OnCreated() override;

 private:
  void Build();
  void Show();
  std::vector<QuestPtr> InOrder() const;  // those to claim, the open ones, those that are done with
  engine::make::Element Row(const QuestPtr& quest);
  void Close();

  DailyQuestsController& _controller;
  engine::Ref<engine::Node> _list, _empty, _received;
  engine::Ref<engine::Button> _close, _claimChest;
  engine::Ref<core::CountBarView> _total;
  core::IconScope _icons{"DailyQuests"};
  core::Subscriptions _listening;
};

}  // namespace passes
