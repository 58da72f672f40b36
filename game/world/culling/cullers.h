/*
 * Holds the cullers and the pools that lend them out. One is taken with Get, bound to an entity by
 * Attach, switched with Cull and UnCull as often as needed, and handed back with Return, which
 * resets it for the next entity. Cullers keep references to the parts and what they need to
 * restore them; they don't own the parts.
 */
#pragma once
// Each switches one kind of an entity's parts off and on. What has been destroyed meanwhile is skipped.

#include <memory>
#include <vector>

#include "engine/anim/tween.h"
#include "game/world/culling/culling_entity.h"

namespace world {

// Attach isn't part of the interface, so binding an entity takes the concrete type; after that the
// base is enough.
class ICuller {
 public:
  virtual ~ICuller() = default;
  virtual void Cull() = 0;
  virtual void UnCull() = 0;
  virtual void Reset() = 0;  // forgets its entity
};

class ActivationCuller : public ICuller {
 public:
  void Attach(const CullingEntity& entity);
  void Cull() override;
  void UnCull() override;
  // Assigning a fresh culler clears the reference and both flags together.
  void Reset() override { *this = {}; }

 private:
  engine::Ref<engine::Node> _object;
  bool _startingState = false, _currentState = false;
};

// For colliders and obstacles, which all come back switched on.
class SwitchCuller : public ICuller {
 public:
  void Cull() override { Switch(false); }
  void UnCull() override { Switch(true); }
  void Reset() override { _parts.clear(); }

 protected:
  // Kept as plain components, so that one Switch serves both derived classes.
  std::vector<engine::Ref<engine::Component>> _parts;

 private:
  void Switch(bool on);
};
class CollidersCuller : public SwitchCuller {
 public:
  void Attach(const CullingEntity& entity);
};
class ObstaclesCuller : public SwitchCuller {
 public:
  void Attach(const CullingEntity& entity);
};

// Remembers for each renderer whether it was enabled, so that one switched off by something else
// stays off after UnCull.
class RenderersCuller : public ICuller {
 public:
  void Attach(const CullingEntity& entity);
  void Cull() override;
  void UnCull() override;
  void Reset() override { _states.clear(); }

 private:
  struct RendererState {
    engine::Ref<engine::MeshRenderer> Renderer;
    bool Enabled = true;
  };
  std::vector<RendererState> _states;
};

// Freezes bodies by making them kinematic and asleep without collisions. HasMovingBodies lets a
// caller find out first whether something is still in motion.
class RigidbodiesCuller : public ICuller {
 public:
  void Attach(const CullingEntity& entity);
  bool HasMovingBodies() const;
  void Cull() override;
  void UnCull() override;
  void Reset() override;

 private:
  struct BodyState {
    engine::Ref<engine::RigidBody> Body;
    bool IsKinematic = false, DetectCollisions = true, IsSleeping = false;
  };
  std::vector<BodyState> _states;
  // True between Cull and UnCull, which makes repeated calls of either harmless to the saved
  // states.
  bool _culled = false;
};

// Fades. Turned round halfway, a light waits at its strength until the new fade has caught up with it.
class LightsCuller : public ICuller, public engine::Tracked {
 public:
  static constexpr float ChangingDuration = 0.5f;  // seconds

  void Attach(const CullingEntity& entity);
  void Cull() override { Fade(false); }
  void UnCull() override;
  void Reset() override;

 private:
  void Fade(bool in);
  void Step(bool in, float share);

  std::vector<CulledLight> _lights;
  // Full strengths as read at Attach, by the same index as _lights.
  std::vector<float> _intensities;
  engine::Tween _changing;
};

// Idle cullers of one kind.
template <class T>
class CullerPool {
 public:
  std::unique_ptr<T> Get() {
    // The pool makes a new culler only when none is idle, so it never holds more than were out at
    // one time.
    if (_pool.empty()) return std::make_unique<T>();
    std::unique_ptr<T> culler = std::move(_pool.back());
    _pool.pop_back();
    return culler;
  }
  void Return(std::unique_ptr<T> culler) {
    // Null is accepted, so an owner can hand back a culler it never took.
    if (!culler) return;
    // Most Attach methods append to their lists, so without this the next entity would also switch
    // the parts of the last one.
    culler->Reset();
    _pool.push_back(std::move(culler));
  }

 private:
  std::vector<std::unique_ptr<T>> _pool;
};

struct CullerPools {
  CullerPool<ActivationCuller> Activation;
  CullerPool<RigidbodiesCuller> Rigidbodies;
  CullerPool<ObstaclesCuller> Obstacles;
  CullerPool<LightsCuller> Lights;
  CullerPool<CollidersCuller> Colliders;
  CullerPool<RenderersCuller> Renderers;
};

}  // namespace world
