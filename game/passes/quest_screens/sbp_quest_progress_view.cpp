#include "game/passes/quest_screens/sbp_quest_progress_view.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"

namespace passes {

namespace make = engine::make;
using engine::Node;
using Align = engine::LayoutGroup::Align;
using Self = SbpQuestProgressView;

Self& Self::Show(Node& list, const QuestPtr& quest, core::IconScope& icons, std::function<void()> onClick) {
  auto icon = make::Picture("Icon", 76, 76).Do([&](Node& node) {
    icons.Bind(node.Require<engine::Image>(),
               quest->HasExtraIcon() ? quest->GetExtraIcon() : quest->GetIcon());
  });
  const bool isNarrow =
      core::IsNarrowScreen();  // there the weapon's arrows are near, and long titles take two lines
  auto words = make::Column(0)
                   .Grow()
                   .Height(kHeight)
                   .Along(Align::Center)
                   .With(make::Text(quest->GetTitle(), "message").Height(40).Grow().Do([](Node& node) {
                     node.Require<engine::Label>().SetSmallest(22);
                   }),
                         make::Row().With(core::pieces::CountBar("Progress", "list", "confirm",
                                                                 isNarrow ? 236 : 300, 26)));
  auto pay = make::Row(6).With(make::Icon("trophy", 40),
                               make::Text(core::Number(quest->GetRewardXp()), "message").Named("Xp"));
  Node& card = make::Button("QuestCard", "", "card")
                   .Size(isNarrow ? 472 : 640, kHeight)
                   .Component<engine::CanvasGroup>()
                   .With(make::Row(16).Fill({16, 0}).Across(Align::Center).With(icon, words, pay))
                   .OnClick(nullptr, std::move(onClick))
                   .Build(list);
  auto& self = card.AddComponent<Self>(quest);
  self._alphaGroup = card.Require<engine::CanvasGroup>();
  self._progress = card.FindBelow("Progress")->Require<core::CountBarView>();
  self._xpText = card.FindBelow("Xp")->Require<engine::Label>();
  engine::ShowElement(card);
  return self;
}

Node& Self::XpText() const { return _xpText->GetNode(); }

void Self::Refresh(float duration) {
  _fading.Stop();
  _alphaGroup->alpha = 1;
  QuestProgress& progress = _quest->GetProgress();
  const int before = progress.GetPopValue(), now = progress.GetPlayerCount();
  const int target = progress.GetTargetCount();
  auto show = [bar = _progress, target](float count, int said) {
    bar->Set(count / float(std::max(1, target)), core::Strings::GetCounter(said, target));
  };
  _counting.Stop();
  _counting = engine::TheTweens().Float(
      this, float(before), float(now), [show, before](float count) { show(count, before); },
      {.duration = duration, .ease = engine::ease::Out, .onComplete = [show, now] {
         show(float(now), now);
       }});
}

void Self::FadeOut(float delay, float duration, std::function<void()> onGone) {
  _fading = engine::TweenAlpha(*_alphaGroup, 1, 0,
                               {.duration = duration,
                                .delay = delay,
                                .ease = engine::ease::Linear,
                                .onComplete = [this, onGone = std::move(onGone)] {
                                  GetNode().Destroy();
                                  if (onGone) onGone();
                                }});
}

void Self::CountXpDown(float delay, float duration, std::function<void()> onEmpty) {
  engine::TheTweens().Float(
      this, float(_quest->GetRewardXp()), 0,
      [text = _xpText](float left) { text->SetText(core::Number(int(left))); },
      {.duration = duration, .delay = delay, .ease = engine::ease::Out, .onComplete = std::move(onEmpty)});
}

}  // namespace passes
