#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/npc/people/people_fixture.h"
#include "game/wanted/police/police_pursuit_controller.h"
#include "game/wanted/wanted_rules_provider.h"

namespace wanted {
namespace {

using core::UnitType;
using engine::Vec3;

struct WantedRulesTest : testing::Test, npc::test::Yard {
  WantedSettings& settings = *engine::TheContent().Find<WantedSettings>("settings/wanted_rules");
  WantedRemoteConfig config = WantedRemoteConfig::Create(settings);
};

TEST_F(WantedRulesTest, TheConfigurationAnswersAndTheSettingsWhereItIsEmpty) {
  config.rules[1].arrestTime = 77;
  config.scores = {{int(UnitType::Police), 9}};
  WantedRulesProvider rules(settings, config);
  EXPECT_EQ(rules.GetRule(1).arrestTime, 77);
  EXPECT_EQ(rules.GetRule(5).vehiclesList.back().units, settings.rules[5].vehiclesList.back().units);
  EXPECT_EQ(&rules.GetRule(6), &WantedSettings::DefaultRule);
  EXPECT_EQ(rules.GetScore(UnitType::Police), 9);
  EXPECT_EQ(rules.GetScore(UnitType::Zombie), 1);

  config = {};
  rules.Refresh();
  EXPECT_EQ(&rules.GetRule(1), &settings.rules[1]);
  EXPECT_EQ(rules.GetScore(UnitType::Zombie), 0);
}

TEST_F(WantedRulesTest, AUnitThatNoCatalogueHasIsReportedAndItsResourceSkipped) {
  settings.rules[4].npcList[1].units = {engine::TheContent().Find<core::UnitSettings>("units/granny")};
  config = WantedRemoteConfig::Create(settings);
  EXPECT_EQ(WantedRulesProvider(settings, config).GetRule(4).npcList.size(), 1u);

  std::vector<std::string> problems;
  settings.Check([&](std::string problem) { problems.push_back(problem); });
  EXPECT_THAT(problems, testing::ElementsAre(testing::HasSubstr("units/granny")));
}

TEST_F(WantedRulesTest, ThePoliceSeeWhatIsNearAheadAndNotHidden) {
  AddBox({-10, 2, 10}, {4, 4, 4});
  engine.Frames(2);
  const PoliceView officer{{0, 1.6f, 0}, Vec3::Forward()}, boat{{0, 1.6f, 0}, Vec3::Forward(), 360, 1.5f};
  const struct {
    Vec3 target;
    bool byOfficer, byBoat;
  } cases[] = {{{0, 1.6f, 39}, true, true},  {{0, 1.6f, 40}, false, true}, {{17, 9, 10}, true, true},
               {{18, 1, 10}, false, true},   {{0, 1, -5}, false, true},    {{-20, 1, 20}, false, false},
               {{0, 1.6f, 60}, false, false}};
  for (const auto& c : cases) {
    EXPECT_EQ(officer.Sees(c.target, 40), c.byOfficer) << c.target.x << " " << c.target.z;
    EXPECT_EQ(boat.Sees(c.target, 40), c.byBoat) << c.target.x << " " << c.target.z;
  }
  EXPECT_FALSE(officer.Sees({0, 1.6f, 1}, 0));
}

}  // namespace
}  // namespace wanted
