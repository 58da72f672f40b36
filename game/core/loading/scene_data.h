#pragma once
// Which scenes the game consists of, and the screen that covers their loading.

#include "engine/content/content.h"
#include "engine/data/archive.h"

namespace core {

class SceneData : public engine::Asset {
 public:
  engine::Template* loader = nullptr;                      // the LoaderScreen
  engine::ContentReference<engine::Scene> bootstrapScene;  // the first one
  engine::ContentReference<engine::Scene> menuSceneReferenceIos, menuSceneReferenceAndroid,
      gameplaySceneReference;

  const engine::ContentReference<engine::Scene>& MenuSceneReference() const {
    return menuSceneReferenceAndroid;
  }
  void Fields(engine::Archive& a) override {
    a("loader", loader)("bootstrapScene", bootstrapScene)("menuSceneReferenceIos", menuSceneReferenceIos,
                                                          engine::MayBeMissing)(
        "menuSceneReferenceAndroid", menuSceneReferenceAndroid)("gameplaySceneReference",
                                                                gameplaySceneReference);
  }
};

}  // namespace core
