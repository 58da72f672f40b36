#include "game/state/modes/player_machine.h"

#include <gmock/gmock.h>

#include "game/state/modes/property_overview_rig.h"
#include "game/state/storage/fixture.h"

namespace state {
namespace {

using testing::ElementsAre;

using PlayerMachineTest = StateFixture;
using M = PlayerMachine;

// X: refused, a dot: nothing changes, else the letter of the state that follows.
TEST_F(PlayerMachineTest, EveryTriggerDoesInEveryStateWhatItShould) {
  constexpr char letters[] = "IEPHCTR";
  PropertyOverviewRig rig;
  struct {
    const char* name;
    std::function<void(M&)> fire;
    const char* outcomes;  // in Init, Exploration, Prison, Hospital, CutScene, Tutorial, Ragdoll
  } triggers[] = {
      {"Start", [](M& m) { m.Start(); }, "EXXXXXX"},
      {"Walk", [](M& m) { m.Walk(); }, "X.XXXXE"},
      {"Drive", [](M& m) { m.Drive(); }, "X.XXXXX"},
      {"Pause", [](M& m) { m.Pause(PlayerPauseType::Shop); }, "......."},
      {"UnPause", [](M& m) { m.UnPause(); }, "......."},
      {"TryEnterVehicle", [](M& m) { m.TryEnterVehicle(nullptr); }, "......."},
      {"TryLeaveVehicle", [](M& m) { m.TryLeaveVehicle(VehicleExitReason::Sunk); }, "X.XXXXX"},
      {"Arrest", [](M& m) { m.Arrest(); }, "XPXXPPP"},
      {"EnterCage", [](M& m) { m.EnterCage(); }, "XX.XXXX"},
      {"LeaveCage", [](M& m) { m.LeaveCage(LeaveState::Escape); }, "X..XXXX"},
      {"ArrestedRespawn", [](M& m) { m.ArrestedRespawn(LeaveState::Escape); }, "XX.XXXX"},
      {"Release", [](M& m) { m.Release(); }, "X.EXXXX"},
      {"Kill", [](M& m) { m.Kill(); }, "XHXXHHH"},
      {"EnterBed", [](M& m) { m.EnterBed(); }, "XXX.XXX"},
      {"LeaveBed", [](M& m) { m.LeaveBed(LeaveState::Escape); }, "X.X.XXX"},
      {"KilledRespawn", [](M& m) { m.KilledRespawn(LeaveState::Escape); }, "XXX.XXX"},
      {"Heal", [](M& m) { m.Heal(); }, "X.XEXXX"},
      {"StartPresentProperty", [](M& m) { m.StartPresentProperty(nullptr); }, "XCXXXXX"},
      {"FinishPresentProperty", [](M& m) { m.FinishPresentProperty(); }, "XXXXEXX"},
      {"StartOverviewProperty", [&rig](M& m) { m.StartOverviewProperty(&rig); }, "XCXXXXX"},
      {"FinishOverviewProperty", [](M& m) { m.FinishOverviewProperty(); }, "XXXXEXX"},
      {"NextOverviewPropertyCamera", [](M& m) { m.NextOverviewPropertyCamera(); }, "XXXX.XX"},
      {"StartDialogueCutScene", [](M& m) { m.StartDialogueCutScene(nullptr); }, "XC..XXX"},
      {"ContinueDialogue", [](M& m) { m.ContinueDialogue(nullptr); }, "XX...XX"},
      {"ProgressDialogue", [](M& m) { m.ProgressDialogue(0.5f); }, "XX...XX"},
      {"FinishDialogueCutScene", [](M& m) { m.FinishDialogueCutScene(); }, "XXXXEXX"},
      {"StartCinematic", [](M& m) { m.StartCinematic(core::Cinematic::Sleep); }, "XC..XXX"},
      {"FinishCinematic", [](M& m) { m.FinishCinematic(); }, "..XXEXX"},
      {"StartTutorial", [](M& m) { m.StartTutorial(); }, "XTXXXXX"},
      {"EndTutorial", [](M& m) { m.EndTutorial(); }, "XXXXXEX"},
      {"StartRagdoll", [](M& m) { m.StartRagdoll(); }, "XRXXXXX"},
  };
  const std::function<void(M&)> reach[] = {
      [](M&) {},
      [](M& m) { m.Start(); },
      [](M& m) { m.Start(), m.Arrest(); },
      [](M& m) { m.Start(), m.Kill(); },
      [](M& m) { m.Start(), m.StartCinematic(core::Cinematic::Intro); },
      [](M& m) { m.Start(), m.StartTutorial(); },
      [](M& m) { m.Start(), m.StartRagdoll(); },
  };
  for (auto& trigger : triggers) {
    std::string outcomes;
    for (int state = 0; state < 7; ++state) {
      M machine;
      reach[state](machine);
      ASSERT_EQ(int(machine.GetCurrentState()), state);
      try {
        trigger.fire(machine);
        int after = int(machine.GetCurrentState());
        outcomes += after == state ? '.' : letters[after];
      } catch (const engine::InvalidTransition&) {
        EXPECT_EQ(int(machine.GetCurrentState()), state);
        outcomes += 'X';
      }
    }
    EXPECT_EQ(outcomes, trigger.outcomes) << trigger.name;
  }
}

TEST_F(PlayerMachineTest, WalkingFollowsThePlayer) {
  M machine;
  std::string order;
  machine.AddListeners();
  machine.ExplorationState.OnEnterStateEvent.Add([&] { order += "e"; });
  machine.ExplorationState.OnWalkingEvent.Add([&] { order += "w"; });
  machine.ExplorationState.OnDrivingEvent.Add([&] { order += "d"; });
  auto walking = [&] {
    return machine.WalkingNormalState.IsActive()      ? 'N'
           : machine.WalkingSelfieState.IsActive()    ? 'S'
           : machine.WalkingMakePhotoState.IsActive() ? 'P'
                                                      : '-';
  };
  struct {
    std::function<void()> step;
    char walking;
  } steps[] = {{[&] { machine.Start(); }, 'N'},
               {[&] { machine.MakePhotoWalking(); }, 'N'},
               {[&] { machine.SelfieWalking(); }, 'S'},
               {[&] { machine.SelfieWalking(); }, 'S'},
               {[&] { machine.MakePhotoWalking(); }, 'P'},
               {[&] { machine.SelfieWalking(); }, 'S'},
               {[&] { machine.NormalWalking(); }, 'N'},
               {[&] { machine.Walk(); }, 'N'},
               {[&] { machine.Drive(); }, '-'},
               {[&] { machine.Walk(); }, 'N'},
               {[&] { machine.Kill(); }, '-'},
               {[&] { machine.Heal(); }, 'N'}};
  for (auto& step : steps) {
    step.step();
    EXPECT_EQ(walking(), step.walking) << &step - steps;
  }
  EXPECT_EQ(order, "ewdwew");
  machine.Drive();
  EXPECT_THROW(machine.MakePhotoWalking(), engine::InvalidTransition);
}

TEST_F(PlayerMachineTest, PausesDoNotNestAndLeaveNothingBehind) {
  M machine;
  std::string order;
  machine.ExplorationState.OnPauseEvent.Add(
      [&](PlayerPauseType type) { order += type == PlayerPauseType::Shop ? "P" : "?"; });
  machine.ExplorationState.OnUnPauseEvent.Add([&] { order += "U"; });
  machine.Start();
  machine.Pause(PlayerPauseType::Shop);
  machine.Pause(PlayerPauseType::Collections);
  machine.UnPause();
  machine.UnPause();
  EXPECT_EQ(order, "PU");

  // The screen closes while something else is going on.
  const std::pair<std::function<void()>, std::function<void()>> elsewhere[] = {
      {[&] { machine.StartCinematic(core::Cinematic::Shop); }, [&] { machine.FinishCinematic(); }},
      {[&] { machine.StartTutorial(); }, [&] { machine.EndTutorial(); }},
      {[&] { machine.StartRagdoll(); }, [&] { machine.Walk(); }},
      {[&] { machine.Kill(); }, [&] { machine.Heal(); }},
      {[&] { machine.Arrest(); }, [&] { machine.Release(); }},
  };
  for (auto& [leave, comeBack] : elsewhere) {
    order.clear();
    machine.Pause(PlayerPauseType::Shop);
    leave();
    machine.UnPause();
    EXPECT_EQ(order, "P");
    comeBack();
    EXPECT_EQ(order, "PU");
    EXPECT_FALSE(machine.ExplorationState.IsPause());
  }
  // One that stays open keeps its pause.
  machine.Pause(PlayerPauseType::Shop);
  machine.StartRagdoll();
  machine.Walk();
  EXPECT_TRUE(machine.ExplorationState.IsPause());
}

TEST_F(PlayerMachineTest, DurationsLeaveOutPauses) {
  M machine;
  machine.Start();
  Pass(10);
  machine.Pause(PlayerPauseType::Shop);
  Pass(30);
  machine.UnPause();
  Pass(5);
  EXPECT_FLOAT_EQ(machine.ExplorationState.GetWalkingDuration(), 15);
  EXPECT_EQ(machine.ExplorationState.GetDrivingDuration(), 0);

  // Of a pause that began before the drive only the common part is left out.
  machine.Pause(PlayerPauseType::Shop);
  Pass(10);
  machine.Drive();
  Pass(1);
  machine.UnPause();
  Pass(2);
  EXPECT_FLOAT_EQ(machine.ExplorationState.GetDrivingDuration(), 2);
}

TEST_F(PlayerMachineTest, DeathInATutorialStepLeadsToTheHospital) {
  M machine;
  machine.Start();
  machine.StartTutorial();
  machine.Kill();
  EXPECT_EQ(machine.GetCurrentState(), PlayerState::Hospital);
  machine.EndTutorial();  // the step notices later
  EXPECT_EQ(machine.GetCurrentState(), PlayerState::Hospital);
  machine.Heal();
  EXPECT_THROW(machine.EndTutorial(), engine::InvalidTransition);
}

TEST_F(PlayerMachineTest, TheTourOfAPropertyGoesRoundAndEndsWithTheCutScene) {
  OverviewCameraRig cameras[3];
  PropertyOverviewRig rig;
  for (auto& camera : cameras) rig.cameras.emplace_back(&camera);
  M machine;
  std::vector<long> shown;
  std::string order;
  machine.CutSceneState.OnOverviewCameraChangedEvent.Add(
      [&](OverviewCameraRig* camera) { shown.push_back(camera - cameras); });
  machine.CutSceneState.OnOverviewPropertyExitEvent.Add([&] { order += "o"; });
  machine.CutSceneState.OnDialogueExitEvent.Add([&] { order += "d"; });
  machine.CutSceneState.OnExitPrepareStateEvent.Add([&] { order += "x"; });
  machine.Start();
  machine.StartOverviewProperty(&rig);
  machine.PreviousOverviewPropertyCamera();
  for (int i = 0; i < 3; ++i) machine.NextOverviewPropertyCamera();
  EXPECT_THAT(shown, ElementsAre(0, 2, 0, 1, 2));
  machine.Arrest();
  EXPECT_EQ(order, "ox");
  machine.Release();
  machine.StartDialogueCutScene(nullptr);
  machine.Kill();
  EXPECT_EQ(order, "oxdx");
}

}  // namespace
}  // namespace state
