// The city's places get their icons by their kind, as content/map/places.json says. They stand in the lasting scene,
// so that none comes and goes with its piece of the city.

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace map {
namespace {

struct PlaceRule {
  world::PlaceKind kind = world::PlaceKind::PointOfInterest;
  std::string name, what;  // only the places whose name begins so, or that are this; empty: all of the kind
  RadarPlaceIconData* icon = nullptr;

  bool Fits(const world::Place& place) const {
    return place.kind == kind && place.name.starts_with(name) && (what.empty() || place.what == what);
  }
  void Fields(engine::Archive& a) { a("kind", kind)("name", name)("what", what)("icon", icon); }
};

class RadarPlaceRules : public engine::Asset {
 public:
  std::vector<PlaceRule> rules;  // the first that fits counts
  void Fields(engine::Archive& a) override { a("rules", rules); }
};
ENGINE_ASSET(RadarPlaceRules);

const scene::ScenePart part("MapPlaces", [](scene::SceneBuild& build) {
  auto& table = engine::TheContent().Require<RadarPlaceRules>("map/places");
  engine::Node& parent = build.Add("MapPlaces");
  for (const world::Place& place : build.city.Plan().places) {
    auto rule = std::ranges::find_if(table.rules, [&](const PlaceRule& one) { return one.Fits(place); });
    if (rule == table.rules.end()) continue;
    engine::Node& node = engine::Node::Create(place.name, &parent);
    node.SetPosition(place.position);
    node.AddComponent<RadarPlace>(rule->icon);
  }
});

}  // namespace

}  // namespace map
