#include "game/state/modes/game_machine.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/events_settings.h"
#include "game/state/storage/fixture.h"

namespace state {
namespace {

using testing::ElementsAre;
using testing::Pair;

class GameMachineTest : public StateFixture {
 protected:
  GameMachineTest() {
    _hub.OnWantedStateVanished.Add([this](bool forced, int level) { _vanished.emplace_back(forced, level); });
  }
  EventMachine _hub{*engine::TheContent().Find<EventsSettings>("events/settings")};
  std::vector<std::pair<bool, int>> _vanished;
};

// X: refused, a dot: nothing changes, else the first letter of the state that follows.
TEST_F(GameMachineTest, EveryTriggerDoesInEveryStateWhatItShould) {
  using M = GameMachine;
  const std::function<void(M&)> triggers[] = {[](M& m) { m.Start(); },
                                              [](M& m) { m.Wanted(); },
                                              [](M& m) { m.EnterArrestZone(); },
                                              [](M& m) { m.LeaveArrestZone(); },
                                              [](M& m) { m.EnterVanishZone(); },
                                              [](M& m) { m.LeaveVanishZone(); },
                                              [](M& m) { m.IncrementWantedLevel(1); },
                                              [](M& m) { m.UpdateArrestPercent(0.5f); },
                                              [](M& m) { m.UpdateVanishPercent(0.5f); },
                                              [](M& m) { m.Vanish(false); },
                                              [](M& m) { m.Arrest(); },
                                              [](M& m) { m.Kill(); },
                                              [](M& m) { m.Heal(); },
                                              [](M& m) { m.Release(); }};
  struct {
    std::vector<int> way;  // triggers that lead there
    const char* outcomes;  // Start Wanted, four zones, level, two percents, Vanish Arrest Kill Heal Release
  } states[] = {{{}, "FXXXXXXXXXXXXX"},
                {{0}, "XWXXXXXXXXXKXX"},
                {{0, 1}, "XX.......FAKXX"},
                {{0, 1, 10}, "X.XXXX.XX.X.XF"},
                {{0, 11}, "X.XXXX.XX..XFX"}};
  auto stateOf = [](M& m) {
    return m.ExplorationState.IsActive() ? 'F'
           : m.WantedState.IsActive()    ? 'W'
           : m.ArrestedState.IsActive()  ? 'A'
           : m.KilledState.IsActive()    ? 'K'
                                         : 'I';
  };
  for (auto& state : states) {
    std::string outcomes;
    for (auto& trigger : triggers) {
      M machine(_hub);
      for (int step : state.way) triggers[step](machine);
      char before = stateOf(machine);
      try {
        trigger(machine);
        char after = stateOf(machine);
        outcomes += after == before ? '.' : after;
      } catch (const engine::InvalidTransition&) {
        EXPECT_EQ(stateOf(machine), before);
        outcomes += 'X';
      }
    }
    EXPECT_EQ(outcomes, state.outcomes) << state.way.size();
  }
}

TEST_F(GameMachineTest, TheWantedLevelRisesInItsRangeAndIsReportedWhenLost) {
  GameMachine machine(_hub);
  std::vector<int> levels;
  int gotAway = 0;
  machine.WantedState.OnLevelUpdated.Add([&](int level) { levels.push_back(level); });
  machine.ExplorationState.OnVanishedEvent.Add([&] { ++gotAway; });
  machine.Start();
  machine.Wanted();
  for (int step : {-1, 3, 2, 1, 1, -2}) machine.IncrementWantedLevel(step);
  EXPECT_THAT(levels, ElementsAre(1, 4, 5, 3));
  machine.Vanish(false);
  EXPECT_THAT(levels, ElementsAre(1, 4, 5, 3, 0));
  EXPECT_EQ(machine.WantedState.LastLevel(), 3);
  EXPECT_EQ(gotAway, 1);

  machine.Wanted();
  machine.Kill();
  machine.Vanish(true);  // too late, but told
  machine.Heal();
  EXPECT_EQ(gotAway, 1);
  EXPECT_THAT(_vanished, ElementsAre(Pair(false, 3), Pair(true, 0)));
}

TEST_F(GameMachineTest, NobodyIsWantedWithoutPoliceOrBeforeARace) {
  GameMachine machine(_hub);
  machine.Start();
  machine.SetPoliceEnabled(false);
  machine.Wanted();
  machine.IncrementWantedLevel(1);
  machine.SetPoliceEnabled(true);
  _hub.FireRacePrepared();
  machine.Wanted();
  EXPECT_FALSE(machine.WantedState.IsActive());
  _hub.FireRacesExited();
  machine.Wanted();
  machine.IncrementWantedLevel(1);
  machine.SetPoliceEnabled(false);
  EXPECT_TRUE(machine.ExplorationState.IsActive());
  EXPECT_THAT(_vanished, ElementsAre(Pair(true, 2)));
}

TEST_F(GameMachineTest, AZoneCountsFromItsFirstEntry) {
  GameMachine machine(_hub);
  WantedState& wanted = machine.WantedState;
  std::vector<float> percents;
  int entered = 0, left = 0;
  wanted.OnArrestPercentUpdatedEvent.Add([&](float percent) { percents.push_back(percent); });
  wanted.OnEnterArrestZoneEvent.Add([&] { ++entered; });
  wanted.OnExitArrestZoneEvent.Add([&] { ++left; });
  machine.Start();
  machine.Wanted();
  machine.LeaveArrestZone();
  Pass(1);
  machine.EnterArrestZone();
  Pass(1);
  machine.EnterArrestZone();
  EXPECT_FLOAT_EQ(wanted.ArrestEnterTime(), 1);
  wanted.IncrementArrestEnterTime(0.5f);
  machine.UpdateArrestPercent(0.25f);
  EXPECT_EQ(wanted.ArrestPercent(), 0.25f);
  machine.LeaveArrestZone();
  EXPECT_FLOAT_EQ(wanted.ArrestEnterTime(), 1.5f);
  EXPECT_FALSE(wanted.IsArrestActive());
  EXPECT_THAT(percents, ElementsAre(0, 0.25f, 0));
  EXPECT_EQ(entered + left, 2);
}

// A listener that acts on what it hears must not tear the transition apart.
TEST_F(GameMachineTest, ATriggerFromWithinATransitionComesAfterIt) {
  GameMachine machine(_hub);
  std::string order;
  machine.ArrestedState.OnEnterStateEvent.Add([&] {
    machine.Release();
    order += "a";
  });
  machine.ExplorationState.OnEnterStateEvent.Add([&] { order += "e"; });
  machine.Start();
  machine.Wanted();
  machine.Arrest();
  EXPECT_EQ(order, "eae");
}

}  // namespace
}  // namespace state
