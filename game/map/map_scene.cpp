// What the map puts into the gameplay scene, and its row there.

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/screens/display_slots.h"
#include "game/core/start/provider_container.h"
#include "game/map/guides/guide_looks.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/guides/navigation_compass.h"
#include "game/map/mini_map_module.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/radar/radar_screen.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace map {
namespace {

class NavigationGuides : public engine::Asset {
 public:
  NavigationLineSettings line;
  HighlightProfile* highlight = nullptr;
  void Fields(engine::Archive& a) override { a("line", line)("highlight", highlight); }
};
ENGINE_ASSET(NavigationGuides);

// The screen groups switch the node "Map", and with it all that leads the player.
const scene::ScenePart part("Map", [](scene::SceneBuild& build) {
  auto& guides = engine::TheContent().Require<NavigationGuides>("map/guides");
  std::shared_ptr<const world::City> city = build.city.shared_from_this();
  engine::Node& node = build.Add("Map");
  build.game.Bind(MiniMapBindings{
      .arrow = BuildArrow(node),
      .line = BuildLine(node, guides.line, [city](engine::Vec2 place) { return city->GroundHeight(place); }),
      .radar = BuildRadarScreen(node, city),
      .activeTargetHighlight = guides.highlight,
      .compass = BuildCompass(node),
      .templates = {"map/search_zone", "map/search_zone_icon", "map/mission_icon"}});
});

void Init(scene::GamePlayHandler& game, MiniMapModule& self) {
  engine::Node& slot = *scene::GameObjects::GetSceneObject<core::DisplaySlots>()->radar;
  game.Bindings<MiniMapBindings>().radar->miniMap->GetNode().SetParent(&slot, false);
  slot.SetActive(true);
  core::ProviderContainer& services = *game.ProviderContainer;
  self.Init(*game.PlayerMachine, *game.PlayerHandler, *game.Find<npc::PathHandler>(),
            *services.AdvertsProvider, services.ProfileLevelingProvider);
}

const scene::SceneObject<MiniMapModule> row(
    "MiniMapModule",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<MiniMapModule>(game, game.Bindings<MiniMapBindings>(),
                                             *game.Data->miniMapManagerData);
    },
    Init, &scene::GamePlayHandler::MiniMapModule);

}  // namespace

}  // namespace map
