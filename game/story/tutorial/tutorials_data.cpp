#include "game/story/tutorial/tutorials_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(story::TutorialsData);

namespace story {

void FloatPair::Fields(engine::Archive& a) { a("Key", Key)("Value", Value); }
void IntPair::Fields(engine::Archive& a) { a("Key", Key)("Value", Value); }
void TutorialRemoteConfig::Fields(engine::Archive& a) { a("intValues", intValues); }
void TutorialsData::Fields(engine::Archive&) {}

}  // namespace story
