// The four peaks tell when the player has come up.

#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_trigger.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/events/event_machine.h"
#include "game/world/city/city.h"

namespace profile {
namespace {

const scene::ScenePart part("MountainVisits", [](scene::SceneBuild& build) {
  // Each place becomes a trigger sphere of its own position and radius, with no body to bump into.
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::MountainVisit)) {
    engine::Node& peak = build.Add(place->name);
    peak.layer = core::TagsLayers::LayerIndex("Ignore Raycast");
    peak.SetPosition(place->position);
    peak.AddComponent<engine::SphereCollider>(place->radius).SetTrigger(true);
    auto& trigger = peak.AddComponent<player::PlayerTrigger>();
    // The name is copied into the handler, which runs long after the build. The tracker uses it as
    // the key that counts a peak once, so a renamed place would count anew.
    trigger.onTriggerEnter.Add(&trigger, [name = place->name] {
      core::ProviderContainer::Instance->EventMachine->OnMountainVisit(name);
    });
  }
});

}  // namespace
}  // namespace profile
