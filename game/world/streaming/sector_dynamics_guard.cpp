#include "game/world/streaming/sector_dynamics_guard.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/interactables/lift.h"
#include "game/world/interactables/mechanisms/shuttles.h"

namespace world {

using engine::RigidBody;

void SectorDynamicsGuard::OnCreated() {
  _instance = this;
  for (const auto& body : bodies) {
    if (!body) continue;
    _states.push_back({.Body = body, .IsKinematic = body->IsKinematic()});
    body->SetKinematic(true);
  }
}

void SectorDynamicsGuard::OnDestroyed() {
  if (_instance == this) _instance = nullptr;
}

bool SectorDynamicsGuard::IsManaged(const RigidBody& body) {
  return _instance &&
         std::ranges::any_of(_instance->_states, [&](const BodyState& state) { return state.Body == &body; });
}

void SectorDynamicsGuard::Release(const BoundsModel& bounds) {
  if (!_instance) return;
  for (BodyState& state : _instance->_states) {
    if (state.IsReleased || state.Suspensions > 0 || !state.Body) continue;
    if (!WorldGeometry::PointInBounds(bounds, state.Body->Position())) continue;
    state.IsReleased = true;
    state.Body->SetKinematic(state.IsKinematic);
    if (!state.IsKinematic) state.Body->WakeUp();
  }
}

void SectorDynamicsGuard::Suspend(const BoundsModel& bounds) {
  if (!_instance || _instance->_suspensions.contains(&bounds)) return;
  std::vector<BodyState*>& frozen = _instance->_suspensions[&bounds];
  for (BodyState& state : _instance->_states) {
    if (!state.Body || !state.IsReleased || !WorldGeometry::PointInBounds(bounds, state.Body->Position()))
      continue;
    frozen.push_back(&state);
    if (state.Suspensions++ > 0) continue;
    RigidBody& body = *state.Body;
    state.IsKinematic = body.IsKinematic(), state.WasSleeping = body.IsSleeping();
    if (state.IsKinematic) continue;
    state.Velocity = body.Velocity(), state.AngularVelocity = body.AngularVelocity();
    body.SetKinematic(true);
  }
}

void SectorDynamicsGuard::Resume(const BoundsModel& bounds) {
  if (!_instance) return;
  auto suspension = _instance->_suspensions.extract(&bounds);
  if (!suspension) return;
  for (BodyState* state : suspension.mapped()) {
    if (--state->Suspensions > 0 || !state->Body) continue;
    RigidBody& body = *state->Body;
    body.SetKinematic(state->IsKinematic);
    if (state->IsKinematic) continue;
    body.SetVelocity(state->Velocity);
    body.SetAngularVelocity(state->AngularVelocity);
    state->WasSleeping ? body.Sleep() : body.WakeUp();
  }
}

// Built after the lifts, which stand in the scene for good.
static const scene::ScenePart part("SectorDynamicsGuard", [](scene::SceneBuild& build) {
  std::vector<engine::Ref<RigidBody>> bodies;
  for (const auto& root : build.scene.Roots()) {
    for (auto* lift : root->GetBelow<InteractiveLift>(true))
      bodies.emplace_back(lift->GetNode().Require<RigidBody>());
    if (!root->GetComponent<Lift>()) continue;
    for (RigidBody* body : root->GetBelow<RigidBody>(true)) bodies.emplace_back(body);
  }
  build.Add("SectorDynamicsGuard").AddComponent<SectorDynamicsGuard>().Setup(std::move(bodies));
});

}  // namespace world
