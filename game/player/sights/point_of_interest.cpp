/*
 * Builds the scene's points of interest and words the line shown for one of them. The scene part
 * puts all points below one container, first the tiled wide sights and then the single places of
 * the city, with their data taken from content assets. The formatter later reads that data to
 * choose between the distance alone, a fixed word and the title of a mission's pickup.
 */
#include "game/player/sights/point_of_interest.h"

#include <algorithm>
#include <cmath>

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/interactables/pickups/mission_pickup.h"

namespace player {

using core::Ln;

void PointOfInterestData::Fields(engine::Archive& a) {
  a("TemplateText", TemplateText)("ShowDistance", ShowDistance)("Type", Type)("Word", Word);
}

std::vector<PointOfInterest*> PointsOfInterestContainer::Items() const {
  return GetNode().GetBelow<PointOfInterest>(true);
}

std::string PointsOfInterestFormatter::Format(const PointOfInterestArgs& args) {
  const PointOfInterestData& data = args.Point->Data;
  // One metre comes off before rounding, and the result never goes below 0: 1.4 m reads as 0, 3.6
  // m as 3.
  int distance = int(std::lround(std::max(args.Distance - 1, 0.0f)));  // an arm's length is no way to go
  if (data.Type == PointOfInterestType::Default) return Ln::Get(data.TemplateText, distance);
  // Whatever is neither Default nor Word is treated as a mission, so such a point needs a
  // MissionPickup on its own node.
  core::WordIDs name = data.Type == PointOfInterestType::Word
                           ? data.Word
                           : args.Point->GetNode().Require<world::MissionPickup>().PickupTitle();
  // Distance 0 means nearer than 1.5 m. Only the sight_line template has a wording for being
  // there; other templates keep theirs and show the 0.
  const bool isThere = distance == 0 && data.TemplateText == core::WordIDs::sight_line;
  return Ln::Get(isThere ? core::WordIDs::sight_here : data.TemplateText, distance, Ln::Get(name));
}

namespace {

// Sights that one can stand in: there the display says their name alone, and around them how far away they begin.
class WideSights : public engine::Asset {
 public:
  struct Sight {
    const PointOfInterestData *inside = nullptr, *nearby = nullptr;
    world::Area area;
    void Fields(engine::Archive& a) { a("inside", inside)("nearby", nearby)("area", area, engine::Needed); }
  };
  std::vector<Sight> sights;
  void Fields(engine::Archive& a) override { a("sights", sights); }
};

// The component keeps a reference to the data, not a copy, so the data must outlive the node; here
// it comes from loaded assets.
void AddPoint(engine::Node& sights, const std::string& name, engine::Vec3 at,
              const PointOfInterestData& data) {
  engine::Node& node = engine::Node::Create(name, &sights);
  node.SetPosition(at);
  node.AddComponent<PointOfInterest>(data);
}

// Divides it into tiles with two points each, at the same spot, of which the first one counts as long as it is shown.
void AddTiles(engine::Node& sights, const world::City& city, const WideSights::Sight& sight) {
  const float tile = sight.inside->ShowDistance * 1.05f;  // leaves some height for its corners
  const world::Area& area = sight.area;
  // Rounding up makes the tiles fit the area exactly and never wider than the limit. With a
  // ShowDistance of 40 the limit is 42 m, so a width of 100 m gives 3 columns of 33.3 m, with
  // centres at 16.7, 50 and 83.3 m.
  const int columns = int(std::ceil(area.Width() / tile)), rows = int(std::ceil(area.Depth() / tile));
  for (int i = 0; i < columns * rows; ++i) {
    const engine::Vec2 at(area.x0 + area.Width() * (float(i % columns) + 0.5f) / float(columns),
                          area.z0 + area.Depth() * (float(i / columns) + 0.5f) / float(rows));
    const engine::Vec3 point(at.x, std::max(city.GroundHeight(at), 0.0f), at.y);  // piers stand in the sea
    // Inside has to be added before Nearby: both are equally far away, and the observer replaces
    // its best point only by one that is strictly closer.
    AddPoint(sights, "Inside", point, *sight.inside);
    AddPoint(sights, "Nearby", point, *sight.nearby);
  }
}

const scene::ScenePart part("Sights", [](scene::SceneBuild& build) {
  engine::Node& sights = build.Add("Sights");
  sights.AddComponent<PointsOfInterestContainer>();
  auto& wide = engine::TheContent().Require<WideSights>("settings/wide_sights");
  for (const WideSights::Sight& sight : wide.sights) {
    // The tile size is derived from the inside ShowDistance and then divided by, so zero or less
    // must be refused before any tiles are made.
    if (!sight.inside || !sight.nearby || sight.inside->ShowDistance <= 0)
      throw engine::ContentError(
          "Each of \"settings/wide_sights\" needs \"nearby\", and \"inside\" with a ShowDistance.");
    AddTiles(sights, build.city, sight);
  }
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::PointOfInterest)) {
    auto* data = engine::TheContent().Find<PointOfInterestData>("sights/" + place->what);
    if (!data)
      throw engine::ContentError("The place \"" + place->name + "\" needs an asset \"sights/" + place->what +
                                 "\".");
    // An asset that serves as the nearby part of a wide sight already has its tiles, so a place
    // using it gets no further point.
    if (std::ranges::find(wide.sights, data, &WideSights::Sight::nearby) != wide.sights.end()) continue;
    AddPoint(sights, place->name, place->position, *data);
  }
});

}  // namespace

}  // namespace player

ENGINE_ASSET(player::PointOfInterestData);
ENGINE_ASSET(player::WideSights);
