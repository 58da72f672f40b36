// The scene of the main menu: its screen before a piece of the promenade.

#include "engine/anim/timeline.h"
#include "engine/audio/audio.h"
#include "engine/audio/clip.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/menu/menu_handler.h"
#include "game/scene/menu/menu_stage.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_dresser.h"
#include "game/ui/menu_screen.h"

namespace scene {
namespace {

engine::Task<> BuildMainMenuScene(engine::Scene& scene, engine::SceneProgress) {
  engine::TheContent().Require<GameManagerData>("GameManagerData");  // no game could begin without it
  auto& data = engine::TheContent().Require<MenuStageData>("menu/stage");
  engine::Node& place = engine::Node::Create("Stage", scene);
  auto& stage = place.AddComponent<MenuStage>(data);
  engine::Node& eye = engine::Node::Create("Camera", &place);
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>();
  stage.camera = eye;
  engine::Node& character = engine::Node::Create("Character", &place);
  auto& skin = character.AddComponent<skins::SkinConfiguration>();
  character.AddComponent<skins::SkinDresser>();
  stage.character = character;
  engine::Task<> furnishing = MenuStage::Furnish(stage);

  engine::Node& root = engine::Node::Create("MainMenu", scene);
  auto& menu = root.AddComponent<MenuHandlerAndroid>();
  menu.skinConfiguration = skin;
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
  return furnishing;
}
ENGINE_SCENE("MainMenu", BuildMainMenuScene);

}  // namespace
}  // namespace scene
