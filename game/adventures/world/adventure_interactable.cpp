#include "game/adventures/world/adventure_interactable.h"

#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"

namespace adventures {

using engine::Vec3;

AdventureInteractable& AdventureInteractable::Create(engine::Node& point, std::string label,
                                                     std::function<void()> onInteract, float size) {
  AdventureInteractable* made = nullptr;
  engine::Node::Build("Interactable_" + point.name, &point, [&](engine::Node& node) {
    // The player's look meets this layer, and nothing bumps into it.
    node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerShowcase);
    node.SetLocalPosition({0, size / 2, 0});
    node.AddComponent<engine::BoxCollider>(Vec3::One() * size);
    made = &node.AddComponent<AdventureInteractable>(std::move(label), std::move(onInteract));
  });
  return *made;
}

void AdventureInteractable::Interact() {
  auto action = _onInteract;  // it may take this away
  if (action) action();
}

}  // namespace adventures
