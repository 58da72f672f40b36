#include "game/map/radar/radar_screen.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/ui/make.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/word_ids.h"
#include "game/map/places/radar_places_tab_view.h"
#include "game/map/radar/map_tiles.h"
#include "game/map/radar/radar_map_controller.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/radar/radar_path_graphic.h"
#include "game/scene/objects/pool_handler.h"
#include "game/ui/widgets/fitters.h"
#include "game/world/city/city.h"

namespace map {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::ScreenPlan;
using core::WordIDs;
using engine::Color;
using engine::Node;
using engine::Place;

constexpr Color kFrame = Color::Hex(0x14203A), kRoute = Color::Hex(0xFFB400),
                kPaleRoute = Color::Hex(0xF2D58A);
constexpr float kFrameWidth = 6;

// The sea behind the map, which also takes the touches, and the table that the content is laid on.
make::Element Window(engine::Ref<RadarMapView>& view, float inset) {
  return make::Layer("Viewport")
      .Fill(inset)
      .With(make::Element("Table").Size(0, 0).Center())
      .Do([&view](Node& node) {
        node.AddComponent<engine::Mask>();
        view->Background = node.AddComponent<engine::Image>();
        view->Viewport = node.Require<engine::Box>();
        view->Root = node.Find("Table")->Require<engine::Box>();
      });
}

make::Element View(const char* name, engine::Ref<RadarMapView>& view) {
  return make::Element(name).First([&view](Node& node) { view = node.AddComponent<RadarMapView>(); });
}

make::Element MiniMap(RadarMapController& radar) {
  auto frame = make::Layer("Frame").Do([](Node& node) {
    auto& image = node.AddComponent<engine::Image>();
    image.color = kFrame.WithAlpha(0);
    image.borderColor = kFrame;
    image.border = kFrameWidth + 2;
    image.radius = 16;
    image.blocksTouches = false;
  });
  return View("MiniMap", radar.miniMap)
      .Size(ScreenPlan::kRadarSize, ScreenPlan::kRadarSize)
      .At(Place::LeftTop)
      .With(Window(radar.miniMap, kFrameWidth), frame, pieces::KeyHint("M").At(Place::RightBottom, -24, -6));
}

make::Element Content(RadarMapController::MapBindings& map) {
  auto route = make::Layer("Route").Component<RadarPathGraphic>().Keep(map.path).Do(
      [](Node& node) { node.Require<RadarPathGraphic>().color = kRoute; });
  return make::Element("Content").Size(1, 1).Center().Keep(map.root).With(
      make::Layer("Tiles").Keep(map.picturesRoot), route, make::Layer("Icons").Keep(map.iconsRoot));
}

make::Element Buttons(RadarMapController::GpsControls& gps) {
  return make::Column()
      .Named("Buttons")
      .Across(engine::LayoutGroup::Align::End)
      .At(Place::RightBottom, ScreenPlan::kMargin, ScreenPlan::kMargin)
      .With(make::IconButton("ShowTarget", "pin").Keep(gps.showTargetButton),
            make::IconButton("ShowPlayer", "map/locate").Keep(gps.showPlayerButton),
            pieces::WordButton("SetDestination", WordIDs::map_set_destination, "primary", "pin")
                .Keep(gps.setButton),
            pieces::WordButton("CancelDestination", WordIDs::map_cancel_destination, "danger", "close")
                .Keep(gps.cancelButton));
}

make::Element FullMap(RadarMapController& radar) {
  // Buttons and list keep clear of a notch; the map itself reaches the screen's edges.
  auto controls = make::Screen("MapControls", core::CanvasOrder::kWindows + 1)
                      .Do([](Node& node) { node.Require<engine::Canvas>().safeArea = false; })
                      .With(make::Layer("Safe").Component<ui::SafeAreaFitter>().With(
                          PlacesTab().Keep(radar.placesTab), Buttons(radar.gps),
                          ScreenPlan::kPause(make::IconButton("CloseMap", "close", "danger")
                                                 .Keep(radar.gps.closeButton)
                                                 .With(pieces::KeyHint("Esc").At(Place::Top, 0, -28)))));
  return View("FullMap", radar.fullMap)
      .Fill()
      .Component<core::FreesCursor>()
      .Component<core::TakesMenuKey>()
      .Hidden()
      .With(Window(radar.fullMap, 0),
            make::Icon("map/cursor", 120).Named("Cursor").Tint(kFrame).Center().Keep(radar.gps.cursor),
            controls);
}

}  // namespace

RadarMapController& BuildRadarScreen(Node& node, std::shared_ptr<const world::City> city) {
  auto& radar = node.AddComponent<RadarMapController>();
  radar.data = engine::TheContent().Find<RadarMapData>("map/radar");
  radar.playerIcon = &RadarPlaceIconData::Get("map/icons/player");
  radar.map.iconTemplate = &scene::ObjectPool::TemplateOf("map/badge");
  radar.map.paleRoute = kPaleRoute;
  radar.groundHeight = [city](engine::Vec2 place) { return city->GroundHeight(place); };
  if (radar.data) {
    engine::Ref<MapTiles> tiles = node.AddComponent<MapTiles>(city, *radar.data);
    if (engine::TheRenderer().IsDrawing())
      radar.tiles = [tiles](int column, int row) { return tiles->Load(column, row); };
  }
  make::Screen("MapScreen", core::CanvasOrder::kWindows)
      .Do([](Node& screen) { screen.Require<engine::Canvas>().safeArea = false; })
      .With(MiniMap(radar), FullMap(radar), Content(radar.map))
      .Build(node);
  return radar;
}

}  // namespace map
