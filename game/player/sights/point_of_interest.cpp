#include "game/player/sights/point_of_interest.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/interactables/pickups/mission_pickup.h"

ENGINE_ASSET(player::PointOfInterestData);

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
  int distance = int(std::lround(std::max(args.Distance - 1, 0.0f)));  // an arm's length is no way to go
  if (data.Type == PointOfInterestType::Default) return Ln::Get(data.TemplateText, distance);
  core::WordIDs name = data.Type == PointOfInterestType::Word
                           ? data.Word
                           : args.Point->GetNode().Require<world::MissionPickup>().PickupTitle();
  return Ln::Get(data.TemplateText, distance, Ln::Get(name));
}

static const scene::ScenePart part("Sights", [](scene::SceneBuild& build) {
  engine::Node& sights = build.Add("Sights");
  sights.AddComponent<PointsOfInterestContainer>();
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::PointOfInterest)) {
    auto* data = engine::TheContent().Find<PointOfInterestData>("sights/" + place->what);
    if (!data)
      throw engine::ContentError("The place \"" + place->name + "\" needs an asset \"sights/" + place->what +
                                 "\".");
    engine::Node& node = engine::Node::Create(place->name, &sights);
    node.SetPosition(place->position);
    node.AddComponent<PointOfInterest>(*data);
  }
});

}  // namespace player
