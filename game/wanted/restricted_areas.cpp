// The yards that nobody may enter: the city's places of the kind Restricted.

#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/player/player_trigger.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/wanted/wanted_handler.h"
#include "game/world/city/city.h"

namespace wanted {
namespace {

constexpr float kHeight = 6;  // m; he may fly over them

const scene::ScenePart kPart("RestrictedAreas", [](scene::SceneBuild& build) {
  WantedBindings bindings;
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::Restricted)) {
    engine::Node& node = build.Add(place->name);
    node.layer = core::TagsLayers::LayerIndex("Ignore Raycast");
    node.SetPosition(place->position + engine::Vec3::Up() * (kHeight / 2));
    node.AddComponent<engine::BoxCollider>(engine::Vec3(place->size.x, kHeight, place->size.y))
        .SetTrigger(true);
    bindings.restrictedAreas.emplace_back(node.AddComponent<player::PlayerTrigger>());
  }
  build.game.Bind(std::move(bindings));
});

}  // namespace
}  // namespace wanted
