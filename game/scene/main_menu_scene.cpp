// The scene of the main menu.

#include "engine/anim/timeline.h"
#include "engine/audio/audio.h"
#include "engine/audio/clip.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "game/scene/menu_handler.h"
#include "game/ui/menu_screen.h"

namespace scene {
namespace {

engine::Task<> BuildMainMenuScene(engine::Scene& scene, engine::SceneProgress) {
  engine::Node& root = engine::Node::Create("MainMenu", scene);
  auto& menu = root.AddComponent<MenuHandlerAndroid>();
  engine::Node& screen = engine::Node::Create("MenuScreen", &root);
  auto& view = screen.AddComponent<ui::MenuScreen>();
  view.Build();
  menu.menuScreen = view;

  auto* motion = engine::TheContent().Find<engine::Timeline>("timelines/headline");
  auto& headline = root.AddComponent<engine::TimelineDirector>(motion);
  headline.Bind("Headline", screen.FindBelow("Headline"));
  menu.headlineDirector = headline;

  menu.offersView = engine::Node::Create("Offers", &root);

  engine::Node& music = engine::Node::Create("Music", &root);
  auto* clip = engine::TheContent().Find<engine::AudioClip>("music/menu");
  auto& source = music.AddComponent<engine::AudioSource>(clip, true);
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/music");
  source.playOnEnabled = true;
  menu.trackSource = source;
  return engine::Task<>::Done();
}
ENGINE_SCENE("MainMenu", BuildMainMenuScene);

}  // namespace
}  // namespace scene
