#pragma once
// What the culling knows of one entity: whether it is shown, and from how far.

#include "game/core/base/enums.h"
#include "game/world/culling/cullers.h"

namespace world {

enum class CullingTransition { None, Cull, UnCull };

class CullingTarget {
 public:
  // It goes this much farther away than where it comes back, so that it doesn't flicker at the edge.
  static constexpr float CullDistanceMultiplier = 1.1f;

  explicit CullingTarget(CullerPools& pools) : _pools(pools) {}

  void SetTarget(CullingEntity& entity);
  CullingEntity* GetTarget() const { return _target.Get(); }
  CullingTransition Evaluate(engine::Vec3 position) const;
  void Cull();
  void UnCull();
  // At the wrong time of day it goes at once and stays away; an evaluation brings it back.
  void ChangeDayPeriod(core::DayPeriod period);

  bool IsDirty() const { return !_target; }  // its object is gone
  void Remove() { _removed = true; }
  bool IsRemoved() const { return _removed; }
  void Reset();

 private:
  template <class T>
  bool Take(core::CullerType type, CullerPool<T>& pool, std::unique_ptr<T>& culler);
  float SqrDistanceTo(engine::Vec3 position) const;

  CullerPools& _pools;
  std::unique_ptr<ActivationCuller> _activation;
  std::unique_ptr<RigidbodiesCuller> _rigidbodies;
  std::unique_ptr<ObstaclesCuller> _obstacles;
  std::unique_ptr<LightsCuller> _lights;
  std::unique_ptr<RenderersCuller> _renderers;
  std::unique_ptr<CollidersCuller> _colliders;
  std::vector<ICuller*> _cullers;  // those that it has, in this order

  engine::Ref<CullingEntity> _target;
  engine::Bounds _volume;  // where it stood when it was attached; empty: its node is asked
  float _unCullSqr = 0, _cullSqr = 0;
  bool _culled = false, _lockedByDayPeriod = false, _removed = false;
};

class CullingTargetPool {
 public:
  std::unique_ptr<CullingTarget> Get();
  void Return(std::unique_ptr<CullingTarget> target);

 private:
  CullerPools _cullerPools;
  std::vector<std::unique_ptr<CullingTarget>> _pool;
};

}  // namespace world
