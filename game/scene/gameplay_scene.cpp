// The scene in which the city is played.

#include "engine/base/errors.h"
#include "engine/content/content.h"

namespace scene {
namespace {

// Not built yet: the city cannot be entered; whoever asks for it is told.
engine::Task<> BuildGameplayScene(engine::Scene&, engine::SceneProgress) {
  throw engine::ContentError("The city cannot be entered yet.");
}
ENGINE_SCENE("Gameplay", BuildGameplayScene);

}  // namespace
}  // namespace scene
