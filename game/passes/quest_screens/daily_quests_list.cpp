#include "game/passes/quest_screens/daily_quests_list.h"

#include "game/core/assets/play_sound.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/passes/quests/tracking/daily_quests_controller.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;
using Self = DailyQuestsList;

static engine::Ref<Self> open;

void Self::Open(DailyQuestsController& controller) {
  if (!open) open = Node::Create("DailyQuestsList").AddComponent<Self>(controller);
}

void Self::OnCreated() {
  Build();
  auto show = [this](auto&&...) { Show(); };
  _listening.Add(_controller.OnQuestsCreatedEvent, show);
  _listening.Add(_controller.OnQuestsCompleteEvent, show);
  _listening.Add(_controller.OnQuestsRewardReceivedEvent, show);
  _listening.Add(_controller.OnItemCompleteEvent, show);
  _listening.Add(_controller.OnItemChangedEvent, show);
  _listening.Add(_controller.OnItemRewardReceivedEvent, show);
  _listening.Add(_close->OnClick, this, &Self::Close);
  _listening.Add(_claimChest->OnClick, [this] {
    core::PlaySound("interface/chest");
    _controller.ApplyBundleReward();
  });
  Show();
}

void Self::Build() {
  auto day = make::Row(20)
                 .Across(Align::Center)
                 .With(pieces::CountBar("Total", "check", "confirm", 340).Keep(_total), make::Space(),
                       pieces::Word(WordIDs::pass_new_quests, "small"), pieces::Countdown("Midnight"),
                       pieces::WordButton("ClaimChest", WordIDs::gifts_claim, "primary", "gift")
                           .MinSize(220, 96)
                           .Keep(_claimChest),
                       pieces::Badge("check", "confirm", 72).Named("ChestReceived").Hidden().Keep(_received));
  make::Screen("DailyQuests", core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .Component<core::HoldsGame>(core::WindowNeeds{.time = true})
      .With(make::Shade(),
            pieces::Window("Window", WordIDs::app_quests, 1280, _close)
                .With(day, make::Scroll("Quests", make::Column(12).Named("Rows").Keep(_list)).Height(600),
                      pieces::Word(WordIDs::pass_no_quests, "muted").Center().Hidden().Keep(_empty)))
      .Build(GetNode());
  _close->GetNode().AddComponent<core::PressedByKey>("Menu");
  GetNode()
      .FindBelow("Midnight")
      ->GetFirstBelow<core::CountdownText>(true)
      ->Count([this] { return _controller.GetRemainingTime(); }, &core::Strings::GetRemainingTimeHms);
}

std::vector<QuestPtr> Self::InOrder() const {
  std::vector<QuestPtr> ready, others, received;
  for (const QuestPtr& quest : _controller.Quests().GetTrackers())
    (quest->IsRewardReceived() ? received : quest->IsFinished() ? ready : others).push_back(quest);
  ready.insert(ready.end(), others.begin(), others.end());
  ready.insert(ready.end(), received.begin(), received.end());
  return ready;
}

void Self::Show() {
  const DailyQuestsProvider& quests = _controller.Quests();
  for (auto& row : _list->Children()) row->Destroy();
  for (const QuestPtr& quest : InOrder()) Row(quest).Build(*_list);
  _empty->SetActive(quests.GetQuestsTotalCount() == 0);
  _total->Set(quests.GetQuestsReceivedRewardCount(), quests.GetQuestsTotalCount());
  _received->SetActive(quests.IsQuestsRewardReceived());
  _claimChest->GetNode().SetActive(!quests.IsQuestsRewardReceived());
  _claimChest->SetInteractable(quests.CanClaimReward());
}

make::Element Self::Row(const QuestPtr& quest) {
  const bool isReceived = quest->IsRewardReceived(), isReady = quest->IsFinished() && !isReceived;
  auto icon = make::Picture("Icon", 92, 92).Do([this, quest](Node& node) {
    if (quest->HasIcon()) _icons.Bind(node.Require<engine::Image>(), quest->GetIcon());
  });
  auto words = make::Column(6)
                   .Grow()
                   .Across(Align::Start)
                   .Along(Align::Center)
                   .With(make::Text(quest->GetTitle(), "card title").OneLine(22),
                         pieces::CountBar("Progress", "list", "confirm", 480, 32).Do([quest](Node& node) {
                           const QuestProgress& progress = quest->GetProgress();
                           node.Require<core::CountBarView>().Set(progress.GetPlayerCount(),
                                                                  progress.GetTargetCount());
                         }));
  auto row = make::Row(20).Fill({20, 10}).Across(Align::Center).With(icon, words);
  if (quest->GetRewardXp() > 0) {
    row.With(make::Row(8).Width(170).With(
        make::Icon("money", 48),
        make::Text(core::Strings::FormatAmountSigned(quest->GetRewardXp()), "number")));
  }
  // A quest is kept by whoever asks for it: the day may end meanwhile.
  auto ask = [this, quest](void (DailyQuestsController::*what)(IQuestTracker&)) {
    return [this, quest, what] { (_controller.*what)(*quest); };
  };
  auto action = make::Row().Width(224).Along(Align::Center);
  if (isReceived) {
    action.With(pieces::Badge("check", "confirm", 72));
  } else if (isReady) {
    action.With(pieces::WordButton("Claim", WordIDs::gifts_claim, "primary")
                    .Size(224, 100)
                    .OnClick(this, ask(&DailyQuestsController::ApplyItemReward)));
  } else if (_controller.Quests().CanBeSkipped(*quest)) {
    action.With(make::IconButton("Skip", "film", "advert")
                    .Size(120, 100)
                    .OnClick(this, ask(&DailyQuestsController::SkipItem)));
  }
  row.With(action);
  return pieces::Plate("Quest", "card").Height(124).With(row).Do([isReceived](Node& node) {
    node.AddComponent<engine::CanvasGroup>().alpha = isReceived ? 0.55f : 1;
  });
}

void Self::Close() {
  _controller.ShowCloseScreenInterstitial([self = engine::Ref(this)] {
    if (self) self->GetNode().Destroy();
  });
}

}  // namespace passes
