#include "game/scene/scenarios/speakers_view.h"

#include <algorithm>
#include <span>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_targets.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"

namespace scene {

using engine::Node;
using engine::Vec3;

SpeakersView::Faded::Faded(Node& thing) : thing(thing) {
  auto add = [this](const Node& node) {
    for (auto* mesh : node.GetBelow<engine::MeshRenderer>(true)) meshes.emplace_back(mesh, mesh->tint.a);
  };
  add(thing);
  for (const auto* seat : thing.GetBelow<player::RigUniversal>(true)) {
    if (seat->Actor) add(seat->Actor->GetNode());
  }
}

void SpeakersView::Faded::SetOpacity(float share) {
  opacity = share;
  for (const auto& [mesh, usual] : meshes) {
    if (mesh) mesh->tint.a = usual * share;
  }
}

bool SpeakersView::IsInTheWay(const Node& person) const {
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
  constexpr float kFadeTime = 0.2f;  // seconds
  constexpr float kPasses = 2;       // m/s: such a car is soon gone
  constexpr float kVehicle = 0.2f;   // opacity: its lamps and its shadow stay, so some of it has to
  auto add = [this](Node& thing) {
    if (std::ranges::none_of(_faded, [&](const Faded& one) { return one.thing == &thing; }))
      _faded.emplace_back(thing);
  };
  for (const npc::NpcBrain* brain : npc::NpcTargets::Brains()) {
    if (IsInTheWay(brain->GetNode())) add(brain->GetNode());
  }
  const std::vector<Node*> vehicles = FindVehiclesBefore();
  for (Node* vehicle : vehicles) {
    if (vehicle->Require<engine::RigidBody>().Velocity().Length() < kPasses) add(*vehicle);
  }
  std::erase_if(_faded, [&](Faded& one) {
    float goal = 1;
    if (one.thing && std::ranges::find(vehicles, one.thing.Get()) != vehicles.end()) {
      goal = kVehicle;
    } else if (one.thing && IsInTheWay(*one.thing)) {
      goal = 0;
    }
    one.SetOpacity(engine::MoveTowards(one.opacity, goal, engine::TheClock().DeltaTime() / kFadeTime));
    return one.opacity == 1;
  });
}

void SpeakersView::OnDisabled() {
  for (Faded& one : _faded) one.SetOpacity(1);
  _faded.clear();
}

}  // namespace scene
