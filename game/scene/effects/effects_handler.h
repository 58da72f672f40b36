#pragma once
// Plays the short effects of the city by their names: sparks, explosions, doors. Whoever doesn't know the handler
// raises an EffectEvent on its channel.

#include <functional>
#include <map>
#include <vector>

#include "engine/scene/node.h"
#include "game/core/base/enums.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace engine {
class FeedbackPlayer;
}
namespace core {
struct EffectItem;
}

namespace scene {

class EffectsManagerData;
struct EffectEvent;

class EffectsHandler : public engine::Tracked, public IIdlePool {
 public:
  // The effects' objects are made below the container.
  EffectsHandler(engine::Node& container, const EffectsManagerData& data);
  // What the ground is made of at a place; None leaves that to the catalogue.
  using GroundMaterial = std::function<core::ImpactMaterial(engine::Vec3)>;
  void Init(GroundMaterial groundAt = nullptr);
  void AddListeners();
  void RemoveListeners();

  // Effects that have a direction throw their particles along the rotation's up.
  // The intensity is a share of its volume and particles.
  void PlayEffect(core::EffectName effectName, engine::Vec3 position, const engine::Quat& rotation = {},
                  float intensity = 1);
  void PlayEffect(const EffectEvent& effectEvent);
  // What is seen when one thing hits another. Each of the two is a node or a core::ImpactMaterial.
  template <class Taker, class Receiver>
  void PlayImpactEffect(const Taker& taker, const Receiver& receiver, engine::Vec3 position,
                        const engine::Quat& rotation = {}) {
    PlayEffect(ImpactOf(MaterialOf(taker, position), MaterialOf(receiver, position)), position, rotation);
  }

  void ObserveIdle(float now) override;
  int TrimUnused(float idleBefore) override;

 private:
  struct Instance {
    engine::Ref<engine::FeedbackPlayer> player;
    float IdleSince;  // unscaled seconds; infinite while it is busy
    bool Exists() const;
    bool IsBusy() const;
  };
  struct Effect {
    const core::EffectItem* EffectItem;
    std::vector<Instance> Effects;  // the oldest first
    int Index = 0;                  // the next of a fixed number
  };

  Instance* Choose(Effect& effect);
  Instance CreateEffect(const core::EffectItem& effectItem);
  static void Play(Instance& instance, engine::Vec3 position, const engine::Quat& rotation, float intensity);
  void OnEffect(const EffectEvent& effectEvent) { PlayEffect(effectEvent); }
  core::ImpactMaterial MaterialOf(const engine::Node& object, engine::Vec3 position) const;
  static core::ImpactMaterial MaterialOf(core::ImpactMaterial material, engine::Vec3) { return material; }
  core::EffectName ImpactOf(core::ImpactMaterial taker, core::ImpactMaterial receiver) const;

  engine::Ref<engine::Node> _container;
  const EffectsManagerData& _data;
  GroundMaterial _groundAt;
  std::map<core::EffectName, Effect> _collection;
};

}  // namespace scene
