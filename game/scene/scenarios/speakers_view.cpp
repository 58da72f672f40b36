#include "game/scene/scenarios/speakers_view.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_targets.h"

namespace scene {

using engine::Node;
using engine::Vec3;

namespace {

void SetOpacity(const Node& person, float opacity) {
  for (auto* mesh : person.GetBelow<engine::MeshRenderer>(true)) mesh->tint.a = opacity;
}

}  // namespace

bool SpeakersView::IsBefore(const Node& person) const {
  auto isHis = [&](const auto& head) { return head && head->IsBelow(person); };
  auto isHidden = [&](const auto& head) { return head && Hides(person, *head); };
  return _camera && std::ranges::none_of(_heads, isHis) && std::ranges::any_of(_heads, isHidden);
}

bool SpeakersView::Hides(const Node& person, const Node& head) const {
  constexpr float kWide = 0.45f, kTall = 2;  // metres: from his middle to an elbow, and over his head
  const Vec3 eye = _camera->Position(), way = head.Position() - eye, to = person.Position() - eye;
  const float share = Vec3::Dot(to.Flat(), way.Flat()) / std::max(way.Flat().SqrLength(), 0.01f);
  if (share < 0 || share * way.Flat().Length() > way.Flat().Length() - kWide) return false;
  const Vec3 gap = way * share - to;  // from his feet to the line of sight
  return gap.Flat().Length() < kWide * (1 + share) && gap.y > 0 && gap.y < kTall;
}

void SpeakersView::OnLateUpdate() {
  constexpr float kFadeTime = 0.2f;  // seconds
  for (const npc::NpcBrain* brain : npc::NpcTargets::Brains()) {
    Node& person = brain->GetNode();
    const bool isKnown = std::ranges::any_of(_faded, [&](const Faded& one) { return one.person == &person; });
    if (!isKnown && IsBefore(person)) _faded.push_back({person, 1});
  }
  std::erase_if(_faded, [&](Faded& one) {
    if (!one.person) return true;
    const float goal = IsBefore(*one.person) ? 0.0f : 1.0f;
    one.opacity = engine::MoveTowards(one.opacity, goal, engine::TheClock().DeltaTime() / kFadeTime);
    SetOpacity(*one.person, one.opacity);
    return one.opacity == 1;
  });
}

void SpeakersView::OnDisabled() {
  for (const Faded& one : _faded) {
    if (one.person) SetOpacity(*one.person, 1);
  }
  _faded.clear();
}

}  // namespace scene
