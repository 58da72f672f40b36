#include "game/passes/window/pass_quests_tab.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/ui.h"
#include "game/core/assets/play_sound.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/flights.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pieces/pointing_finger.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/page.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/passes/pass_provider.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::PagePlan;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;
using Self = PassQuestsTab;

static constexpr float kCardHeight = 148, kGap = 16;

make::Element Self::Make(PassProvider& pass, const engine::Ref<core::CountBarView>& points) {
  return make::Layer("Quests")
      .Do([&](Node& node) { node.AddComponent<PassQuestsTab>(pass, points); })
      .Hidden();
}

constexpr float kTop = PagePlan::kHead + 64, kFoot = PagePlan::kEdge + 96;

void Self::OnCreated() {
  auto skip =
      make::Button("Skip", "", "hud", "film").At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge);
  auto renewed = make::Row(12).Named("Renewed").At(Place::RightTop, PagePlan::kEdge, PagePlan::kHead);
  renewed.With(pieces::Word(WordIDs::pass_new_quests, "hud small"), pieces::Countdown("Midnight"));
  make::Layer("List")
      .With(
          make::Scroll("Cards", make::Column(kGap).Named("Content").Pad({PagePlan::kEdge, 8}).Keep(_list))
              .Fill({0, kTop, 0, kFoot}),
          pieces::Word(WordIDs::pass_no_quests, "shout").Center().Hidden().Keep(_empty), renewed,
          skip.Keep(_skip).OnClick(this,
                                   [this] {
                                     _pass.GetEventMachine().FireButtonClick(
                                         _isSkipping ? "bp_quest_skip_cancel" : "bp_quest_skip_select");
                                     SetSkipping(!_isSkipping);
                                   }),
          pieces::Plate("Help", "name tag")
              .Pad({32, 16})
              .At(Place::Bottom, 0, kFoot)
              .Hidden()
              .With(make::Text("", "card title").FontSize(28).Align(Place::Center).Tint("panel").Keep(_help)),
          pieces::Word(WordIDs::pass_no_skips, "hud small")
              .Named("NoSkips")
              .At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge + 24)
              .Hidden()
              .Keep(_noSkips))
      .Build(GetNode());
  _skipped = GetNode().AddComponent<engine::FeedbackPlayer>(std::string("ui/received"));
  auto left = [this] { return _pass.GetQuests().GetRemainingTime(); };
  GetNode()
      .FindBelow("Midnight")
      ->Require<core::CountdownText>()
      .Count(left, &core::Strings::GetRemainingTimeHms);
}

void Self::OnEnabled() {
  _pass.GetDataProvider().ClearQuestsAlert();
  DailyQuestsProvider& quests = _pass.GetQuests();
  _listening.Add(quests.OnBundleCreatedEvent, [this](bool) { Show(); });
  _listening.Add(quests.OnItemChangedEvent, [this](IQuestTracker&, bool) { Show(); });
  _listening.Add(quests.OnItemRewardReceivedEvent, [this](IQuestTracker&) { Show(); });
  _listening.Add(quests.OnActiveItemChangedEvent, [this](IQuestTracker*, IQuestTracker*) { Show(); });
  SetSkipping(false);
}

// --- cards -------------------------------------------------------------------------------------------------------

void Self::Show() {
  for (auto& row : _list->Children()) row->Destroy();
  const std::vector<QuestPtr> quests = _pass.GetQuests().GetTrackersSortedByPriority();
  _empty->SetActive(quests.empty());
  const float screen = engine::TheUi().ScreenSize().x / engine::Canvas::Scale();
  const float width = (screen - 2 * PagePlan::kEdge - kGap) / 2;
  bool isPointed = false;
  for (size_t i = 0; i < quests.size(); i += 2) {
    auto row = make::Row(kGap).With(Card(quests[i], width));
    if (i + 1 < quests.size()) row.With(Card(quests[i + 1], width));
    Node& built = row.Build(*_list);
    if (isPointed || _isSkipping) continue;
    if (Node* claim = built.FindBelow("Claim")) {
      core::PointAt(*claim);
      claim->AddComponent<core::PressedByKey>("AcceptCall");
      isPointed = true;
    }
  }
  const auto [used, allowed] = _pass.GetQuests().GetQuestSkipCounter();
  const bool canSkip = _pass.GetQuests().HasQuestToSkip();
  _skip->GetNode().SetActive(canSkip);
  _noSkips->SetActive(!canSkip && !quests.empty());
  _skip->label->SetText(_isSkipping ? Ln::Get(WordIDs::button_cancel)
                                    : Ln::Get(WordIDs::bp_quest_skip_counter, used, allowed));
}

make::Element Self::Card(const QuestPtr& quest, float width) {
  const bool isDone = quest->IsRewardReceived(), isReady = quest->IsFinished() && !isDone;
  const bool leads = _pass.GetQuests().CanBeActivated(*quest),
             isFollowed = _pass.GetQuests().IsActive(quest.get());
  const bool canSkip = _isSkipping && _pass.GetQuests().CanBeSkipped(*quest);
  const QuestProgress& progress = quest->GetProgress();
  auto words = make::Column(8).Grow().Along(Align::Center);
  if (_turned.contains(quest.get())) {
    words.With(make::Text(quest->GetDescription(), "text").Height(kCardHeight - 24).Do([](Node& node) {
      node.Require<engine::Label>().SetSmallest(24);
    }));
  } else {
    words.With(make::Text(quest->GetTitle(), "card title").FontSize(30));
    // Beside "Claim" a narrow card has only room for the title, and the bar would be full.
    if (!isReady || !core::IsNarrowScreen()) {
      auto bar = pieces::CountBar("Progress", isDone ? "check" : "list", "confirm", width * 0.5f, 36);
      words.With(make::Row().With(bar.Do([&progress](Node& node) {
        node.Require<core::CountBarView>().Set(progress.GetPlayerCount(), progress.GetTargetCount());
      })));
    }
  }
  auto card = make::Button("Quest", "", "card").Size(width, kCardHeight).OnClick(this, [this, quest] {
    OnQuestClicked(quest);
  });
  auto icon = make::Picture("Icon", 100, 100).Do([this, quest](Node& node) {
    _icons.Bind(node.Require<engine::Image>(),
                quest->HasExtraIcon() ? quest->GetExtraIcon() : quest->GetIcon());
  });
  auto row = make::Row(20).Fill({20, 12}).Across(Align::Center).With(icon, words);
  if (isReady) {
    row.With(pieces::WordButton("Claim", WordIDs::gifts_claim, "primary")
                 .Size(224, 118)
                 .Do([this, quest](Node& node) {
                   node.Require<engine::Button>().OnClick.Add(this,
                                                              [this, quest, &node] { Claim(quest, node); });
                 }));
  } else {
    row.With(Pay(*quest));
  }
  const char* sign = canSkip ? "film" : leads ? "map" : quest->HasDescription() && !isDone ? "info" : nullptr;
  card.With(row);
  if (sign)
    card.With(pieces::Badge(sign,
                            canSkip      ? "purple"
                            : isFollowed ? "confirm"
                                         : "off",
                            44)
                  .At(Place::LeftTop, -8, -8));
  const bool isAsleep = isDone || (_isSkipping && !canSkip);
  return card.Do(
      [isAsleep](Node& node) { node.AddComponent<engine::CanvasGroup>().alpha = isAsleep ? 0.5f : 1; });
}

make::Element Self::Pay(const IQuestTracker& quest) {
  const bool paysTokens = quest.reward.money < quest.reward.token;
  auto line = [](const char* icon, const std::string& amount) {
    return make::Row(8).With(make::Icon(icon, 40), make::Text(amount, "number").FontSize(34));
  };
  return make::Column(6)
      .Across(Align::Start)
      .Width(124)
      .With(line("trophy", quest.GetRewardXpText()), paysTokens ? line("token", quest.GetRewardTokenText())
                                                                : line("money", quest.GetRewardMoneyText()));
}

// --- what he does ------------------------------------------------------------------------------------------------

// Empty: it goes.
void Self::ShowHelp(const std::string& text) {
  // Over the last quests it would hide one that he may choose.
  auto& plate = _help->GetNode().Parent()->Require<engine::Box>();
  _isSkipping ? plate.SetPlace(Place::Top, {-100, -PagePlan::kHead})
              : plate.SetPlace(Place::Bottom, {0, kFoot});
  GetNode().FindBelow("Renewed")->SetActive(!_isSkipping);
  _help->SetText(text);
  _help->GetNode().Parent()->SetActive(!text.empty());
}

void Self::OnQuestClicked(const QuestPtr& quest) {
  DailyQuestsProvider& quests = _pass.GetQuests();
  _pass.GetDataProvider().ClickQuestCard(*quest);
  if (_isSkipping) {
    if (quests.CanBeSkipped(*quest)) Skip(quest);
    return;
  }
  if (quests.CanBeActivated(*quest)) {
    const bool leads = quests.ToggleTargetToTracker(quest.get());
    ShowHelp(leads ? Ln::Get(WordIDs::pass_map_leads) + "\n" + quest->GetDescription() : "");
  } else if (quest->HasDescription() && !quest->IsFinished()) {
    if (!_turned.erase(quest.get())) _turned.insert(quest.get());
  }
  Show();
}

void Self::Claim(const QuestPtr& quest, Node& card) {
  if (quest->IsRewardReceived()) return;
  core::PlaySound("interface/claim");
  const engine::Vec2 from = card.Require<engine::Box>().ScreenRect().Center();
  _pass.GetQuests().SetTrackerRewardReceived(*quest);
  _pass.GetDataProvider().OnQuestClaimEvent(quest->reward.xp);
  core::Flights::Send({.sprite = "trophy",
                       .count = 5,
                       .fromPixels = from,
                       .to = _points->GetNode(),
                       .size = 56,
                       .onLast = [pass = engine::Ref(&_pass)] {
                         if (pass) pass->XpReceivedUI();
                       }});
  if (quest->reward.money > 0)
    core::Flights::Send({.sprite = "money",
                         .count = 3,
                         .fromPixels = from,
                         .to = engine::TheUi().FindElement("Pass/Balances/Money"),
                         .size = 56});
}

void Self::SetSkipping(bool on) {
  _isSkipping = on && _pass.GetQuests().HasQuestToSkip();
  ShowHelp(_isSkipping ? Ln::Get(WordIDs::pass_choose_skip) : "");
  Show();
}

void Self::Skip(const QuestPtr& quest) {
  auto skip = [self = engine::Ref(this), pass = engine::Ref(&_pass), quest] {
    if (pass && pass->GetQuests().CanBeSkipped(*quest)) pass->GetQuests().SkipQuest(*quest);
    if (!self) return;
    self->_skipped->PlayFeedbacks();
    self->SetSkipping(false);
  };
  core::ProviderContainer::Instance->AdvertsProvider->ShowRewarded(
      services::AdvertsPlacements::PlacementBpSkipQuest, skip);
}

}  // namespace passes
