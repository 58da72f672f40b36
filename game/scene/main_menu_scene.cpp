// The scene of the main menu.

#include "engine/content/content.h"
#include "engine/scene/scene.h"
#include "engine/ui/make.h"
#include "game/core/title_picture.h"

namespace scene {
namespace {

// Not built yet: the buttons.
engine::Task<> BuildMainMenuScene(engine::Scene& scene, engine::SceneProgress) {
  namespace make = engine::make;
  engine::Node& root = engine::Node::Create("MainMenu", scene);
  make::Screen("Menu")
      .With(make::Layer("Picture").Component<core::TitlePicture>(),
            make::Title("Zelvorin", "banner").FontSize(150).At(engine::Place::Top, 0, 150))
      .Build(root);
  return engine::Task<>::Done();
}
ENGINE_SCENE("MainMenu", BuildMainMenuScene);

}  // namespace
}  // namespace scene
