// The scene of the main menu.

#include "engine/content/content.h"
#include "engine/scene/scene.h"

namespace scene {
namespace {

engine::Task<> BuildMainMenuScene(engine::Scene& scene, engine::SceneProgress) {
  engine::Node::Create("MainMenu", scene);
  return engine::Task<>::Done();
}
ENGINE_SCENE("MainMenu", BuildMainMenuScene);

}  // namespace
}  // namespace scene
