#pragma once

#include "engine/audio/audio.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/city_solids.h"
#include "game/world/interactables/entries/fast_travel_interaction.h"

namespace story {

// What belongs to the missions in the scene.
struct MissionsBindings {
  engine::Ref<engine::AudioSource> audioSource;  // the voice of whoever talks
  engine::Ref<engine::Node> meetingPointsContainer;
  engine::Ref<world::CitySolids> solids;  // none: there is ground everywhere
  engine::Ref<world::FastTravelInteraction> fastTravel;
};

}  // namespace story
