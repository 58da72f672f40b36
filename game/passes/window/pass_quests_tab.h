#pragma once
// The quests of the day in a pass's window: what they pay, how far they are, the way to them, and skips for adverts. A
// card that leads nowhere turns over to its description.

#include <set>

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace core {
class CountBarView;
}
namespace engine {
class FeedbackPlayer;
}

namespace passes {

class PassProvider;

class PassQuestsTab : public engine::Component {
 public:
  // Points fly to the bar, which stands by then.
  static engine::make::Element Make(PassProvider& pass, const engine::Ref<core::CountBarView>& points);
  PassQuestsTab(PassProvider& pass, const engine::Ref<core::CountBarView>& points)
      : _pass(pass), _points(points) {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  void Show();
  engine::make::Element Card(const QuestPtr& quest, float width);
  engine::make::Element Pay(const IQuestTracker& quest);
  void ShowHelp(const std::string& text);
  void OnQuestClicked(const QuestPtr& quest);
  void Claim(const QuestPtr& quest, engine::Node& card);
  void Skip(const QuestPtr& quest);
  void SetSkipping(bool on);

  PassProvider& _pass;
  const engine::Ref<core::CountBarView>& _points;
  engine::Ref<engine::Node> _list, _empty, _noSkips;
  engine::Ref<engine::Label> _help;
  engine::Ref<engine::FeedbackPlayer> _skipped;
  engine::Ref<engine::Button> _skip;
  std::set<const IQuestTracker*> _turned;  // they show their descriptions
  bool _isSkipping = false;                // the next card pressed is skipped
  core::IconScope _icons{"PassQuests"};
  core::Subscriptions _listening;
};

}  // namespace passes
