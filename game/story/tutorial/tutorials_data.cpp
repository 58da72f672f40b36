#include "game/story/tutorial/tutorials_data.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/story/tutorial/tutorial_data.h"

ENGINE_ASSET(story::TutorialsData);
ENGINE_ASSET(story::TutorialData);
ENGINE_ASSET(story::TutorialStepData);

namespace story {

void FloatPair::Fields(engine::Archive& a) { a("Key", Key)("Value", Value); }
void IntPair::Fields(engine::Archive& a) { a("Key", Key)("Value", Value); }
void TutorialRemoteConfig::Fields(engine::Archive& a) { a("intValues", intValues); }

float TutorialRemoteConfig::GetFloat(const std::string& key, float otherwise) const {
  auto found = std::ranges::find(floatValues, key, &FloatPair::Key);
  return found == floatValues.end() ? otherwise : found->Value;
}

int TutorialRemoteConfig::GetInt(const std::string& key, int otherwise) const {
  auto found = std::ranges::find(intValues, key, &IntPair::Key);
  return found == intValues.end() ? otherwise : found->Value;
}

void TutorialsData::Fields(engine::Archive& a) {
  a("Tutorials", Tutorials)("WelcomeTutorial", WelcomeTutorial);
}

void TutorialData::Fields(engine::Archive& a) {
  a("Id", Id)("Steps", Steps);
  a("OverridePlayerSpawnPoint", OverridePlayerSpawnPoint)("PlayerSpawnPoint", PlayerSpawnPoint);
}

void TutorialData::Check(const std::function<void(std::string)>& report) const {
  if (Id.empty()) report("has no Id");
  if (Steps.empty()) report("has no steps");
}

}  // namespace story
