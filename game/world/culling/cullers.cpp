/*
 * Takes parts of an entity out of the running scene and later puts them back. Attach collects
 * references from the entity, Cull switches the parts off and UnCull restores them. Renderers and
 * bodies have their state saved at each Cull, the whole object and the lights at Attach, while
 * colliders and obstacles have none saved. Lights don't switch at once: a tween drives their
 * strength, and they go off when it reaches zero.
 */
#include "game/world/culling/cullers.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace world {

// --- the whole object ---

void ActivationCuller::Attach(const CullingEntity& entity) {
  _object = entity.GetNode();
  _startingState = _currentState = _object->IsActiveSelf();
}

void ActivationCuller::Cull() {
  // The exchange lets only the first of several calls through, and none for an object that was
  // inactive at Attach.
  if (_object && std::exchange(_currentState, false)) _object->SetActive(false);
}

void ActivationCuller::UnCull() {
  // Gives back the state from Attach, so an object that was inactive then isn't woken by coming
  // near.
  if (_object && !std::exchange(_currentState, true)) _object->SetActive(_startingState);
}

// --- colliders and obstacles ---

void SwitchCuller::Switch(bool on) {
  for (auto& part : _parts) {
    if (part) part->SetEnabled(on);
  }
}

void CollidersCuller::Attach(const CullingEntity& entity) {
  for (auto& collider : entity.colliders) _parts.emplace_back(collider.Get());
}

void ObstaclesCuller::Attach(const CullingEntity& entity) {
  for (auto& obstacle : entity.obstacles) _parts.emplace_back(obstacle.Get());
}

// --- renderers ---

void RenderersCuller::Attach(const CullingEntity& entity) {
  for (auto& renderer : entity.renderers) _states.push_back({renderer});
}

void RenderersCuller::Cull() {
  for (RendererState& state : _states) {
    if (!state.Renderer) continue;
    // Saved at every call, so Cull and UnCull must alternate: a second Cull in a row would save
    // "off", and UnCull would then leave the renderer dark.
    state.Enabled = state.Renderer->IsEnabled();
    state.Renderer->SetEnabled(false);
  }
}

void RenderersCuller::UnCull() {
  for (RendererState& state : _states) {
    if (state.Renderer) state.Renderer->SetEnabled(state.Enabled);
  }
}

// --- bodies ---

void RigidbodiesCuller::Attach(const CullingEntity& entity) {
  for (auto& body : entity.bodies) _states.push_back({body});
}

bool RigidbodiesCuller::HasMovingBodies() const {
  return std::ranges::any_of(_states, [](const BodyState& state) {
    return state.Body && !state.Body->IsKinematic() && !state.Body->IsSleeping();
  });
}

void RigidbodiesCuller::Cull() {
  // A second call would save the culled state over the real one, and every body would come back
  // kinematic.
  if (std::exchange(_culled, true)) return;
  for (BodyState& state : _states) {
    if (!state.Body) continue;
    engine::RigidBody& body = *state.Body;
    // All three are read before the first change, since sleeping and turning kinematic would
    // falsify them.
    state.IsKinematic = body.IsKinematic();
    state.DetectCollisions = body.DetectsCollisions();
    state.IsSleeping = body.IsSleeping();
    body.SetDetectsCollisions(false);
    if (state.IsKinematic) continue;
    body.Sleep();
    body.SetKinematic(true);
  }
}

void RigidbodiesCuller::UnCull() {
  if (!std::exchange(_culled, false)) return;
  for (BodyState& state : _states) {
    if (!state.Body) continue;
    // Kinematic goes back first, so that the body is dynamic again when it is put to sleep or
    // woken below.
    state.Body->SetKinematic(state.IsKinematic);
    state.Body->SetDetectsCollisions(state.DetectCollisions);
    if (!state.IsKinematic) state.IsSleeping ? state.Body->Sleep() : state.Body->WakeUp();
  }
}

void RigidbodiesCuller::Reset() {
  _states.clear();
  _culled = false;
}

// --- lights ---

void LightsCuller::Attach(const CullingEntity& entity) {
  _lights = entity.lights;
  // A destroyed light still gets an entry, because Step finds strengths and lights by the same
  // index.
  for (const CulledLight& one : _lights) _intensities.push_back(one.light ? *one.intensity : 0);
}

void LightsCuller::UnCull() {
  for (CulledLight& one : _lights) {
    // A light caught while fading out is still enabled and keeps its present strength; one that is
    // off starts from 0.
    if (!one.light || one.light->IsEnabled()) continue;
    *one.intensity = 0;
    one.light->SetEnabled(true);
  }
  Fade(true);
}

void LightsCuller::Fade(bool in) {
  // Two fades running at once would both write the same strengths.
  _changing.Stop();
  _changing = engine::TheTweens().Run(this, [this, in](float share) { Step(in, share); },
                                      {.duration = ChangingDuration, .ease = engine::ease::Linear});
}

void LightsCuller::Step(bool in, float share) {
  for (size_t i = 0; i < _lights.size(); ++i) {
    auto& [light, intensity] = _lights[i];
    if (!light) continue;
    // With a full strength of 0.8, a light turned round at 0.5 on its way out waits until share
    // passes 0.625, where the target exceeds 0.5, and rises from there.
    float target = (in ? share : 1 - share) * _intensities[i];
    *intensity = in ? std::max(*intensity, target) : std::min(*intensity, target);
    if (!in && target <= 0) light->SetEnabled(false);
  }
}

void LightsCuller::Reset() {
  // A fade left running would go on with the lights of the next entity this culler gets.
  _changing.Stop();
  _lights.clear();
  _intensities.clear();
}

}  // namespace world
