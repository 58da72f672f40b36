#include "game/adventures/world/adventure_arrow.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/world_bounds.h"
#include "game/adventures/adventures_config.h"
#include "game/core/assets/instantiate.h"
#include "game/player/finder/detector_views.h"
#include "game/scene/characters/follower.h"

namespace adventures {

using engine::Node;
using engine::Vec3;

AdventureArrow AdventureArrow::Create(const AdventureArrowSettings* settings, Node* parent, Node* target) {
  AdventureArrow arrow;
  auto* looks = settings && settings->prefab.IsValid()
                    ? engine::TheContent().Find<engine::Template>(settings->prefab.key)
                    : nullptr;
  if (!looks || !target) return arrow;
  float height = HeightOf(*target) + settings->margin;
  arrow._holder = Node::Build("AdventureArrow", parent, [&](Node& holder) {
    holder.SetPosition(target->Position() + Vec3::Up() * height);
    auto& follower = holder.AddComponent<scene::Follower>();
    follower.SetTarget(target);
    follower.SetOffset(height);
    Node& shown = core::Instantiate(*looks, {.parent = &holder});
    // Only its looks stay: a hint would show itself when it likes.
    if (auto* hint = shown.GetComponent<player::Hint>()) shown.RemoveComponent(*hint);
  });
  return arrow;
}

float AdventureArrow::HeightOf(const Node& target) {
  engine::Bounds bounds = engine::WorldBoundsBelow(target);
  return bounds.IsEmpty() ? 0 : std::max(0.0f, bounds.max.y - target.Position().y);
}

void AdventureArrow::SetVisible(bool visible) {
  if (_holder && _holder->IsActiveSelf() != visible) _holder->SetActive(visible);
}

void AdventureArrow::Release() {
  if (_holder) _holder->Destroy();
  _holder.Clear();
}

}  // namespace adventures
