#pragma once
// A small card over the street: a quest moves on, or is done and gives its points away.

#include <functional>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace core {
class CountBarView;
}
namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace passes {

class SbpQuestProgressView : public engine::Component {
 public:
  static constexpr float kHeight = 128;  // units

  static SbpQuestProgressView& Show(engine::Node& list, const QuestPtr& quest, core::IconScope& icons,
                                    std::function<void()> onClick);
  explicit SbpQuestProgressView(QuestPtr quest) : _quest(std::move(quest)) {}

  const QuestPtr& GetTracker() const { return _quest; }
  engine::Node& XpText() const;

  // All in seconds.
  void Refresh(float duration);  // whole again, and from the count that was shown last to the present one
  void FadeOut(float delay, float duration, std::function<void()> onGone = {});  // and goes
  void CountXpDown(float delay, float duration, std::function<void()> onEmpty);

 private:
  const QuestPtr _quest;
  engine::Ref<engine::CanvasGroup> _alphaGroup;
  engine::Ref<core::CountBarView> _progress;
  engine::Ref<engine::Label> _xpText;
  engine::Tween _counting, _fading;
};

}  // namespace passes
