/*
 * Checks that a hidden place with a trigger radius is reported as a target until the step's
 * objects include it.
 */
#include "game/story/missions/abstract_mission_data.h"

#include <gmock/gmock.h>

#include "game/story/missions/places/story_place.h"

namespace story {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(AbstractMissionDataTest, AThingThatStaysHiddenIsAMistake) {
  StoryPlace tin;
  tin.isHidden = true;
  tin.triggerRadius = 1.8f;
  AbstractMissionData step;
  // A missing id would be reported too, and ElementsAre accepts no mistake beyond the one it
  // lists.
  step.id = "tins";
  step.targets = {&tin};
  auto mistakes = [&] {
    std::vector<std::string> found;
    step.Check([&](std::string what) { found.push_back(std::move(what)); });
    return found;
  };
  EXPECT_THAT(mistakes(), ElementsAre(HasSubstr("missing in objects")));
  step.objects = {&tin};
  EXPECT_THAT(mistakes(), ElementsAre());
}

}  // namespace
}  // namespace story
