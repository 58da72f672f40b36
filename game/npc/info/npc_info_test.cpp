#include <gtest/gtest.h>

#include <set>

#include "engine/ui/text/label.h"
#include "game/npc/info/npc_info_handler.h"
#include "game/npc/people/people_fixture.h"
#include "game/npc/proactive/npc_service_data.h"
#include "game/ui/widgets/animated_slider.h"

namespace npc::test {
namespace {

struct NpcInfoTest : ::testing::Test, Yard {
  NpcInfoTest() {
    handler.Init(people, config, onConfigUpdated);
    handler.AddListeners();
  }
  void ShowStandard(bool shown) { config.showHeadInfoStandard = shown, onConfigUpdated(); }
  static NpcInfoView* PanelOf(const HumanBotUnit& unit) { return unit.Model()->GetFirstBelow<NpcInfoView>(); }

  NpcRemoteConfig config;
  engine::Event<> onConfigUpdated;
  NpcInfoProvider provider{engine::TheContent().Find<NpcInfoServiceData>("settings/npc_names")};
  NpcInfoHandler handler{provider};
};

TEST_F(NpcInfoTest, TenFlagsAreDrawnOnceTheyAreLoaded) {
  EXPECT_EQ(provider.GetNpcInfoData().CountryName, "Unitedkingdom");
  engine::Task<> loading = provider.Initialize();
  ASSERT_TRUE(engine.RunUntil([&] { return loading.IsDone(); }));
  std::set<const engine::Sprite*> flags;
  for (int i = 0; i < 300; ++i) flags.insert(provider.GetNpcInfoData().CountryIcon);
  EXPECT_EQ(flags.size(), 10u);
  EXPECT_FALSE(flags.contains(nullptr));
}

TEST_F(NpcInfoTest, CiviliansHaveAPanelWhileTheSwitchIsOnAndTheyAreNotLocked) {
  HumanBotUnit &worker = Spawn("worker"), &officer = Spawn("officer", {5, 0, 0});
  EXPECT_FALSE(PanelOf(worker));
  ShowStandard(true);
  EXPECT_FALSE(PanelOf(officer));
  ASSERT_TRUE(PanelOf(worker));
  EXPECT_FALSE(PanelOf(worker)->nicknameText->Text().empty());
  EXPECT_EQ(PanelOf(worker)->GetNode().LocalPosition(), Vec3(0, 2.5f, 0));

  worker.Damage()->DoDamage(40, officer.Model(), false);
  engine.Seconds(0.5);
  EXPECT_NEAR(PanelOf(worker)->healthSlider->Value(), 0.6f, 0.01f);
  worker.RestoreHealth();
  EXPECT_EQ(PanelOf(worker)->healthSlider->Value(), 1);

  worker.LockRelease();
  worker.UnlockRelease();
  EXPECT_FALSE(PanelOf(worker));
  people.Release(&worker);
  EXPECT_TRUE(PanelOf(Spawn("worker")));
  ShowStandard(false);
  EXPECT_FALSE(PanelOf(worker));
}

}  // namespace
}  // namespace npc::test
