/*
 * Fades things by scaling the alpha of their meshes' tint. Hide sets a goal for this frame, and
 * Advance moves each opacity towards it and puts the goal back to 1. Whoever wants a thing hidden
 * must therefore ask in each frame; otherwise it returns and is forgotten once fully opaque.
 */
#include "game/scene/effects/fading.h"

#include <algorithm>

#include "engine/math/measures.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"

namespace scene {

using engine::Node;

Fading::Faded::Faded(Node& thing) : thing(thing) {
  auto add = [this](const Node& node) {
    for (auto* mesh : node.GetBelow<engine::MeshRenderer>(true)) meshes.emplace_back(mesh, mesh->tint.a);
  };
  add(thing);
  for (const auto* seat : thing.GetBelow<player::RigUniversal>(true)) {
    if (seat->Actor) add(seat->Actor->GetNode());
  }
}

void Fading::Faded::SetOpacity(float share) {
  opacity = share;
  for (const auto& [mesh, usual] : meshes) {
    // The usual alpha is the base, so repeated steps don't add up; a mesh that is gone is passed
    // over.
    if (mesh) mesh->tint.a = usual * share;
  }
}

void Fading::Hide(Node& thing, float opacity) {
  auto known = std::ranges::find_if(_faded, [&](const Faded& one) { return one.thing == &thing; });
  if (known == _faded.end()) known = _faded.insert(known, Faded(thing));
  known->goal = opacity;
}

bool Fading::Contains(const Node& thing) const {
  return std::ranges::any_of(_faded, [&](const Faded& one) { return one.thing == &thing; });
}

void Fading::Advance(float seconds) {
  constexpr float kFadeTime = 0.2f;  // s
  std::erase_if(_faded, [&](Faded& one) {
    // The whole range takes 0.2 s. In frames of 0.05 s a vehicle goes from 1 over 0.75, 0.5 and
    // 0.25 to 0.2.
    one.SetOpacity(engine::MoveTowards(one.opacity, std::exchange(one.goal, 1.0f), seconds / kFadeTime));
    return one.opacity == 1;
  });
}

void Fading::ShowAll() {
  for (Faded& one : _faded) one.SetOpacity(1);
  _faded.clear();
}

}  // namespace scene
