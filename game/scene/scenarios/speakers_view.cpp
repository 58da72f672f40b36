/*
 * Each late update works out afresh who stands between the camera and the listed heads, and names
 * them to _fading. People are measured against the line of sight to each head, while vehicles are
 * found by sweeping a small sphere along it. _fading is advanced last, once all requests of the
 * frame are in.
 */
#include "game/scene/scenarios/speakers_view.h"

#include <algorithm>
#include <span>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_targets.h"

namespace scene {

using engine::Node;
using engine::Vec3;

bool SpeakersView::IsInTheWay(const Node& person) const {
  // Whoever owns one of the heads is exempt, even where he covers another speaker. The camera is
  // tested first below because Hides uses it unchecked.
  auto isHis = [&](const auto& head) { return head && head->IsBelow(person); };
  auto isHidden = [&](const auto& head) {
    return head &&
           (engine::FlatDistance(head->Position(), person.Position()) < _room || Hides(person, *head));
  };
  return _camera && std::ranges::none_of(_heads, isHis) && std::ranges::any_of(_heads, isHidden);
}

bool SpeakersView::Hides(const Node& person, const Node& head) const {
  constexpr float kWide = 0.45f, kTall = 2;  // metres: from his middle to an elbow, and over his head
  const Vec3 eye = _camera->Position(), way = head.Position() - eye, to = person.Position() - eye;
  // The part of the flat way to the head at which he stands: 2 m towards a head 4 m off gives 0.5,
  // and he may then be 0.45 * 1.5 = 0.675 m aside. The 0.01 avoids a division by zero when the
  // camera is right above the head.
  const float share = Vec3::Dot(to.Flat(), way.Flat()) / std::max(way.Flat().SqrLength(), 0.01f);
  if (share < 0 || share * way.Flat().Length() > way.Flat().Length() - kWide) return false;
  const Vec3 gap = way * share - to;  // from his feet to the line of sight
  return gap.Flat().Length() < kWide * (1 + share) && gap.y > 0 && gap.y < kTall;
}

std::vector<Node*> SpeakersView::FindVehiclesBefore() const {
  constexpr float kFace = 0.2f;  // metres
  std::vector<Node*> vehicles;
  for (const auto& head : _heads) {
    if (!head || !_camera) continue;
    const Vec3 eye = _camera->Position(), way = head->Position() - eye;
    engine::Hit hits[16];
    const int count = engine::ThePhysics().SphereCastAll(
        eye, kFace, way, way.Length(), engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), hits);
    for (const engine::Hit& hit : std::span(hits, size_t(count))) {
      if (hit.body) vehicles.push_back(&hit.body->GetNode());
    }
  }
  return vehicles;
}

void SpeakersView::OnLateUpdate() {
  constexpr float kPasses = 2;  // m/s: such a car is soon gone
  for (const npc::NpcBrain* brain : npc::NpcTargets::Brains()) {
    if (IsInTheWay(brain->GetNode())) _fading.Hide(brain->GetNode(), 0);
  }
  for (Node* vehicle : FindVehiclesBefore()) {
    // A car that is already fading stays in at any speed, so one that creeps along at about 2 m/s
    // does not flicker.
    if (_fading.Contains(*vehicle) || vehicle->Require<engine::RigidBody>().Velocity().Length() < kPasses)
      _fading.Hide(*vehicle, Fading::VehicleOpacity);
  }
  _fading.Advance(engine::TheClock().DeltaTime());
}

void SpeakersView::OnDisabled() { _fading.ShowAll(); }

}  // namespace scene
