#pragma once
// For tests of the map in the running game.

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/mini_map_module.h"
#include "game/map/radar/radar_icon_view.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/story/story_player.h"
#include "game/testing/walker.h"

namespace map {

struct MapTest : testing::Test {
  explicit MapTest(int width = 1280, int height = 720)
      : game([=](engine::EngineOptions& options) { options.width = width, options.height = height; }) {}
  static MiniMapModule& Map() { return *scene::GamePlayHandler::Instance->MiniMapModule; }
  static RadarMapController& Radar() { return *scene::GameObjects::GetSceneObject<RadarMapController>(); }
  static NavigationLineRenderer& Line() {
    return *scene::GameObjects::GetSceneObject<NavigationLineRenderer>();
  }
  static std::vector<RadarIconView*> IconsOf(const std::string& id) {
    std::vector<RadarIconView*> views = scene::GameObjects::GetSceneObjects<RadarIconView>();
    std::erase_if(views,
                  [&](RadarIconView* view) { return !view->Target() || view->Target()->Icon()->Id != id; });
    return views;
  }
  // Units from the middle of the mini map.
  static engine::Vec2 OnMiniMap(RadarIconView& icon) {
    return Map().MiniMapRect()->FromScreen(icon.Rect->ToScreen({})) -
           Map().MiniMapRect()->LocalRect().Center();
  }
  void Press(engine::Key key) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    game.Seconds(0.1);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
    game.Seconds(0.1);
  }
  const std::vector<engine::Vec3>& RouteTo(engine::Vec3 place) {
    Map().SetGpsDestination(place);
    game.engine.RunUntil([] { return !Line().Path().empty(); }, 0.3);
    return Line().Path();
  }

  engine::test::GameRun game;
  ::game::test::WithoutStory withoutStory;
  game::test::Walker walker{game};
};

}  // namespace map
