/*
 * Tests the counters from the stored numbers up to the label on a button. The fixture joins an
 * event machine, a storage and a provider and records each total that the provider sends. One test
 * checks sums and resets by id, one checks presenters and widgets, and the last one fires events
 * of timers, quests and missions and follows the counts.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_drawing.h"
#include "game/passes/quests/quest_news.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/quests/tracking/daily_quests_controller.h"
#include "game/state/counters/counter_observer_service.h"
#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/counters/notifications_counters_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/events_settings.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"

namespace state {
namespace {

using testing::ElementsAre;

constexpr char kPistols[] = "Shop.WeaponsCategory.WeaponsPistols";

class CountersTest : public StateFixture {
 protected:
  CountersTest() {
    _provider = std::make_unique<CountersProvider>(_storage, _hub);
    // Records each announced total in order, so a test can also see when nothing was announced.
    _provider->OnTotalChangedEvent.Add([this](int total) { _totals.push_back(total); });
  }
  CounterWidget& MakeWidget() {
    // Puts the label on the same node as the widget instead of building the whole plate with Look.
    engine::Node& node = engine::Node::Create("counter");
    CounterWidget& widget = node.AddComponent<CounterWidget>();
    widget.counterText = node.AddComponent<engine::Label>();
    return widget;
  }
  // What the player sees; empty when it is hidden.
  static std::string Shown(CounterWidget& widget) {
    // A hidden widget keeps its old text, so the node's own switch is checked first.
    return widget.GetNode().IsActiveSelf() ? widget.counterText->Text() : "";
  }

  EventMachine _hub{*engine::TheContent().Find<EventsSettings>("events/settings")};
  Storage<NotificationsCountersStorage> _storage{"counters.storage"};
  // Declared after the hub and the storage that it refers to, so it is destroyed before them.
  std::unique_ptr<CountersProvider> _provider;
  std::vector<int> _totals;
};

TEST_F(CountersTest, CountsAndWatchesByIdPartAndEnding) {
  _provider->IncrementCounter(kPistols, 2);
  _provider->IncrementCounter("quests.cnt", 1);
  EXPECT_EQ(_provider->GetCountByPrefix("Shop"), 2);
  // "Weapons" stands inside the id but not at its start, so the prefix finds nothing while the
  // part below finds 2.
  EXPECT_EQ(_provider->GetCountByPrefix("Weapons"), 0);
  EXPECT_EQ(_provider->GetCountContains("Weapons"), 2);
  // 1 for the quests, 0 for the unknown id and 2 for the pistols.
  EXPECT_EQ(_provider->GetCount(std::vector<std::string>{"quests.cnt", "gone", kPistols}), 3);

  // "WeaponsCategory" is the middle of the id, not its last piece, so the pistols keep their 2.
  _provider->WatchByLastId("WeaponsCategory");
  EXPECT_EQ(_provider->GetCount(kPistols), 2);
  _provider->WatchByLastId("WeaponsPistols");
  EXPECT_EQ(_provider->GetCount(kPistols), 0);
  _provider->WatchCounter(kPistols);  // nothing new: nobody is told
  // The increments send 2 and 3. The ending that matched nothing still sends 3, the one that
  // matched sends 1, and the last WatchCounter sends nothing.
  EXPECT_THAT(_totals, ElementsAre(2, 3, 3, 1));

  // All is on the disk at once.
  Storage<NotificationsCountersStorage> again("counters.storage");
  again.Load();
  EXPECT_EQ(again.GetData().counters.Find("quests.cnt")->count, 1);
  EXPECT_FALSE(engine::ThePreferences().IsDirty());
}

TEST_F(CountersTest, AButtonShowsItsSelectionAndHidesAtZero) {
  CounterWidget &shop = MakeWidget(), &phone = MakeWidget(), &one = MakeWidget();
  auto shopCounter = _provider->CreatePrefixCounter(shop, "Shop");
  auto phoneCounter = _provider->CreateCounter(phone, CountersHandler::PhoneCounters());
  auto oneCounter = _provider->CreatePrefixCounter(one, "Shop");
  oneCounter->SetId("quests.cnt");  // goes before the prefix
  // The joined text is empty only if all three are hidden.
  EXPECT_EQ(Shown(shop) + Shown(phone) + Shown(one), "");
  _provider->IncrementCounter(kPistols, 2);
  _provider->IncrementCounter("collections.cnt", 1);
  _provider->IncrementCounter("quests.cnt", 5);
  // The local 3 is added to the collections' 1; the other two phone counters have nothing, which
  // makes 4.
  phoneCounter->SetCount(3);
  EXPECT_EQ(Shown(shop), "2");
  EXPECT_EQ(Shown(phone), "4");
  EXPECT_EQ(Shown(one), "5");
  shopCounter->Dispose();
  // The phone's presenter stays alive without its widget, and the next change has to pass it by.
  // The frame gives the node time to go.
  phone.GetNode().Destroy();
  _engine.Frame(0.1);
  // The empty part matches every id, so all counters drop to 0.
  _provider->WatchCounterByPartlyId("");
  // The disposed presenter no longer hears of changes, so its widget still shows the old number;
  // the one below follows and hides.
  EXPECT_EQ(Shown(shop), "2");
  EXPECT_EQ(Shown(one), "");
}

TEST_F(CountersTest, TimersQuestsAndMissionsCount) {
  const passes::QuestEarnTokenRule rule;
  const passes::QuestPtr quest = passes::QuestTrackerFactory().CreateQuestTracker(rule);
  // The handler asks a mission only for its id; the other methods are there because the interface
  // demands them.
  struct Mission : story::IMission {
    std::string GetID() const override { return id; }
    std::shared_ptr<map::TargetList> GetTargets() const override { return nullptr; }
    std::string GetTitle() const override { return {}; }
    bool IsSilent() const override { return false; }
    bool IsAtWork() const override { return false; }
    bool HasTimer() const override { return false; }
    bool HasTokenReward() const override { return false; }
    float GetRemainingTime() const override { return 0; }
    void SetContext(const story::MissionContext&) override {}
    void SetData(const story::AbstractMissionData&) override {}
    IMission* GetNextSubmission() const override { return nullptr; }
    void ResetMissionState() override {}
    void Start() override {}
    bool IsFailed() const override { return false; }
    core::WordIDs GetFailReason() const override { return core::kEmptyWord; }
    void ForceComplete() override {}
    void ForceFail() override {}
    void Cancel() override {}
    std::string id = "m4";
  } mission;
  passes::QuestSetNews dailyQuests;
  passes::QuestNews controller;
  story::MissionsHandler missions;
  // The second observer has no daily quests, and its AddListeners has to return without touching
  // them.
  CounterObserverService observer(*_provider, &dailyQuests), without(*_provider, nullptr);
  CountersHandler handler(*_provider);
  handler.Init(_hub, &controller, missions);
  _provider->AddListeners();
  observer.AddListeners();
  without.AddListeners();
  handler.AddListeners();
  auto quests = [&] { return _provider->GetCount("quests.cnt"); };

  _hub.FireTimerStopped("timer");
  _hub.FireTimerCounterRemoved("timer", false);
  _hub.FireTimerCounterRemoved("timer", true);
  // One for the stopped timer and one for the removal with isMax; the removal without it adds
  // nothing.
  EXPECT_EQ(_provider->GetCount("timer"), 2);

  dailyQuests.OnBundleCreatedEvent(false);
  EXPECT_EQ(quests(), 0);
  dailyQuests.OnBundleCreatedEvent(true);
  dailyQuests.OnBundleCreatedEvent(true);
  // The bundle that isn't new adds nothing, the first new one adds 1, and the second finds the
  // counter already at 1.
  EXPECT_EQ(quests(), 1);
  dailyQuests.OnItemCompleteEvent(*quest);
  quest->SetRewardReceived(true);
  dailyQuests.OnItemCompleteEvent(*quest);
  // The first completion raises 1 to 2; the second comes after the reward was received and is
  // ignored.
  EXPECT_EQ(quests(), 2);
  // Skipping a quest counts as having looked, so the whole counter goes back to 0.
  controller.OnItemSkippedEvent(*quest);
  EXPECT_EQ(quests(), 0);

  missions.OnCompleteEvent(&mission);
  // "m4" has no counter in the table.
  EXPECT_EQ(_provider->GetCountByPrefix("Shop"), 0);
  mission.id = "m5";
  missions.OnCompleteEvent(&mission);
  missions.OnCompleteEvent(&mission);
  // "m5" was completed twice but counts once.
  EXPECT_EQ(_provider->GetCount(kPistols), 1);

  _provider->RemoveListeners();
  observer.RemoveListeners();
  handler.RemoveListeners();
  _hub.FireTimerStopped("timer");
  dailyQuests.OnBundleCreatedEvent(true);
  missions.OnCompleteEvent(&mission);
  // The events fired after the removal add nothing: 2 for the timer, 0 for the quests and 1 for
  // the pistols remain.
  EXPECT_EQ(_provider->GetTotalCount(), 3);
}

}  // namespace
}  // namespace state
