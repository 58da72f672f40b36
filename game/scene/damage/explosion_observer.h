#pragma once
// What a damaged vehicle or barrel looks like: smoke, then fire, and 1.2 seconds after its death it explodes
// and stays burnt until it is repaired. Sits beside the object's IDamage.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/catalogues/catalogues.h"

namespace engine {
class MeshRenderer;
class ParticleSystem;
}  // namespace engine
namespace scene {
class DamageHandler;
class PooledEffectSocket;
}  // namespace scene

namespace scene {

class IDamage;

class IExplosionObserver {
 public:
  virtual ~IExplosionObserver() = default;
  engine::Event<ExplosionParameters*, engine::Node* /*attacker*/> OnExplodedEvent;
};

class ExplosionObserver : public engine::Component, public IExplosionObserver {
 public:
  static constexpr float ExplosionDelay = 1.2f;  // seconds of game time
  static constexpr float MinSmokeHealth = 0.3f;  // share of its health from which on it smokes

  // All optional. Particles of its own, or sockets that borrow a pooled effect.
  engine::Ref<engine::ParticleSystem> smokeParticles, fireParticles;
  engine::Ref<PooledEffectSocket> smokeSocket, fireSocket;
  bool applyBurnedMaterial = false;
  core::MaterialPairsCatalog* burnedMaterialsMap = nullptr;  // from the intact coat to the burnt one
  std::vector<core::MaterialPair> customMaterialsMap;        // this object's own, after the catalogue's
  engine::Ref<engine::Node> bodyTransform;                   // what burns; empty: the object itself

  void OnCreated() override;
  void OnUpdate() override;

 private:
  struct Coat {
    engine::Ref<engine::MeshRenderer> renderer;
    const engine::Material* intact;
    const engine::Material* burned;
  };
  void OnDamaged();
  void OnDead();
  void OnReset();
  engine::Routine ExplodeLater();
  void Explode();
  void PlayDamageEffect(bool fire);
  void StopDamageEffects();
  void Burn();
  void Restore();
  const engine::Node* BurningPlace() const;

  engine::Ref<IDamage> _damage;
  DamageHandler* _damageHandler = nullptr;
  std::vector<engine::Ref<engine::MeshRenderer>> _renderers;
  std::vector<Coat> _coats;  // put on by the fire
  bool _isBurning = false;
};

}  // namespace scene
