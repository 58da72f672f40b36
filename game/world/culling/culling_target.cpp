/*
 * Decides when one world object is far enough away to be switched off, and passes that on to the
 * cullers it has borrowed. SetTarget takes the cullers from shared pools and fixes the two
 * distances; Evaluate only answers what ought to change, and Cull or UnCull carries it out. Reset
 * shows the object again and gives the cullers back, so that the same target can serve another
 * object.
 */
#include "game/world/culling/culling_target.h"

#include <algorithm>
#include <utility>

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"
#include "game/world/culling/culling_settings.h"

namespace world {

using core::CullerType;
using engine::Vec3;

template <class T>
bool CullingTarget::Take(CullerType type, CullerPool<T>& pool, std::unique_ptr<T>& culler) {
  if (!Has(_target->settings->cullerType, type)) return false;
  culler = pool.Get();
  culler->Attach(*_target);
  // The member owns the culler and this list only points at it. The order of the Take calls is the
  // order in which Cull and UnCull reach the cullers.
  _cullers.push_back(culler.get());
  return true;
}

void CullingTarget::SetTarget(CullingEntity& entity) {
  _cullers.clear();
  _target = entity;
  _volume = {};
  _unCullSqr = entity.settings->distance * entity.settings->distance;
  // Squares spare a root at each evaluation: a distance of 100 gives 10000 and 12100, so it goes
  // beyond 110 and comes back at 100.
  _cullSqr = _unCullSqr * CullDistanceMultiplier * CullDistanceMultiplier;
  _culled = false;

  Take(CullerType::Activation, _pools.Activation, _activation);
  Take(CullerType::Rigidbodies, _pools.Rigidbodies, _rigidbodies);
  Take(CullerType::NavMeshObstacles, _pools.Obstacles, _obstacles);
  Take(CullerType::Lights, _pools.Lights, _lights);
  if (Take(CullerType::Renderers, _pools.Renderers, _renderers)) {
    for (auto& renderer : entity.renderers) {
      if (renderer) _volume.Add(engine::WorldBounds(*renderer));
    }
  }
  if (Take(CullerType::Colliders, _pools.Colliders, _colliders)) {
    for (auto& collider : entity.colliders) {
      if (collider) _volume.Add(collider->GetBounds());
    }
  }
}

float CullingTarget::SqrDistanceTo(Vec3 position) const {
  // Without renderers or colliders to cull there is no box, and height counts too; with a box only
  // the way over the ground counts.
  if (_volume.IsEmpty()) return (_target->GetNode().Position() - position).SqrLength();
  return (_volume.ClosestPoint(position) - position).Flat().SqrLength();
}

CullingTransition CullingTarget::Evaluate(Vec3 position) const {
  if (_lockedByDayPeriod || IsDirty()) return CullingTransition::None;
  float sqrDistance = SqrDistanceTo(position);
  if (_culled) return sqrDistance <= _unCullSqr ? CullingTransition::UnCull : CullingTransition::None;
  // Between the two distances nothing changes, and a body still in motion holds the whole object
  // back.
  bool goes = sqrDistance > _cullSqr && !(_rigidbodies && _rigidbodies->HasMovingBodies());
  return goes ? CullingTransition::Cull : CullingTransition::None;
}

void CullingTarget::Cull() {
  if (std::exchange(_culled, true)) return;
  for (ICuller* culler : _cullers) culler->Cull();
}

void CullingTarget::UnCull() {
  if (!std::exchange(_culled, false)) return;
  for (ICuller* culler : _cullers) culler->UnCull();
}

void CullingTarget::ChangeDayPeriod(core::DayPeriod period) {
  const auto& periods = _target->settings->activeDayPeriods;
  if (periods.empty()) return;
  // Lifting the lock shows nothing by itself: the object waits for an evaluation that finds it
  // near enough.
  _lockedByDayPeriod = std::ranges::find(periods, period) == periods.end();
  if (_lockedByDayPeriod) Cull();
}

void CullingTarget::Reset() {
  // This must come before the cullers are returned, while the list still points at them.
  if (_target) UnCull();
  _pools.Activation.Return(std::move(_activation));
  _pools.Rigidbodies.Return(std::move(_rigidbodies));
  _pools.Obstacles.Return(std::move(_obstacles));
  _pools.Lights.Return(std::move(_lights));
  _pools.Renderers.Return(std::move(_renderers));
  _pools.Colliders.Return(std::move(_colliders));
  _cullers.clear();
  _target.Clear();
  _volume = {};
  _unCullSqr = _cullSqr = 0;
  _culled = _lockedByDayPeriod = _removed = false;
}

std::unique_ptr<CullingTarget> CullingTargetPool::Get() {
  if (_pool.empty()) return std::make_unique<CullingTarget>(_cullerPools);
  std::unique_ptr<CullingTarget> target = std::move(_pool.back());
  _pool.pop_back();
  return target;
}

void CullingTargetPool::Return(std::unique_ptr<CullingTarget> target) {
  target->Reset();
  _pool.push_back(std::move(target));
}

}  // namespace world
