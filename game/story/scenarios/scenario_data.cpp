/*
 * Registers the two data assets and ties their fields to the names an archive stores them under,
 * so a changed name no longer finds the stored value.
 */
#include "game/story/scenarios/scenario_data.h"

#include "engine/data/archive.h"
#include "game/story/missions/abstract_mission_data.h"
#include "game/story/scenarios/timeline/storyline.h"

ENGINE_ASSET(story::IntroStoryScenarioData);
ENGINE_ASSET(story::OutroStoryScenarioData);

namespace story {

void IntroStoryScenarioData::Fields(engine::Archive& a) { a("StorylineTemplate", StorylineTemplate); }

void OutroStoryScenarioData::Fields(engine::Archive& a) {
  a("StorylineTemplate", StorylineTemplate)("FinalMission", FinalMission)("Hour", Hour);
}

}  // namespace story
