#include "game/scene/damage/explosion_observer.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/effects/pooled_effect_socket.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_level.h"

namespace scene {

void ExplosionObserver::OnCreated() {
  if (bodyTransform.IsEmpty()) bodyTransform = GetNode();
  for (auto* renderer : bodyTransform->GetBelow<engine::MeshRenderer>(true)) _renderers.push_back(renderer);
  if (auto* damage = GetNode().GetComponent<IDamage>()) {
    _damage = damage;
    damage->OnDamaged.Add(this, &ExplosionObserver::OnDamaged);
    damage->OnDead.Add(this, &ExplosionObserver::OnDead);
    damage->OnReset.Add(this, &ExplosionObserver::OnReset);
  }
  if (auto* game = GamePlayHandler::Instance) _damageHandler = game->DamageHandler;
}

void ExplosionObserver::OnDamaged() {
  float health = _damage->GetHealthPercent();
  if (health > MinSmokeHealth) {
    StopDamageEffects();
  } else if (health > 0) {
    PlayDamageEffect(false);
  }
}

void ExplosionObserver::OnDead() {
  PlayDamageEffect(true);
  StartCoroutine(ExplodeLater());
}

void ExplosionObserver::OnReset() {
  StopAllCoroutines();
  StopDamageEffects();
  Restore();
}

engine::Routine ExplosionObserver::ExplodeLater() {
  co_yield engine::Wait::Seconds(ExplosionDelay);
  Explode();
  Burn();
}

void ExplosionObserver::Explode() {
  if (!_damageHandler) return;
  engine::Node* attacker = _damage->GetLastAttacker();
  OnExplodedEvent(_damageHandler->GetBigExplosionParameters(), attacker);
  _damageHandler->TryDamageByBigExplosion(bodyTransform->Position(), attacker);
}

// --- smoke and fire ----------------------------------------------------------------------------------------

void ExplosionObserver::PlayDamageEffect(bool fire) {
  auto& particles = fire ? fireParticles : smokeParticles;
  auto& socket = fire ? fireSocket : smokeSocket;
  auto& otherParticles = fire ? smokeParticles : fireParticles;
  auto& otherSocket = fire ? smokeSocket : fireSocket;
  if (particles && !particles->IsEmitting()) particles->Play();
  if (socket) socket->Play();
  if (otherParticles) otherParticles->StopEmitting();
  if (otherSocket) otherSocket->Stop();
  _isBurning = particles || socket;
}

void ExplosionObserver::StopDamageEffects() {
  for (auto* particles : {&smokeParticles, &fireParticles}) {
    if (*particles) (*particles)->StopEmitting();
  }
  for (auto* socket : {&smokeSocket, &fireSocket}) {
    if (*socket) (*socket)->Stop();
  }
  _isBurning = false;
}

const engine::Node* ExplosionObserver::BurningPlace() const {
  if (fireParticles) return &fireParticles->GetNode();
  if (fireSocket) return &fireSocket->GetNode();
  if (smokeParticles) return &smokeParticles->GetNode();
  return smokeSocket ? &smokeSocket->GetNode() : nullptr;
}

// Water puts it out.
void ExplosionObserver::OnUpdate() {
  if (!_isBurning || !WaterLevel::IsKnown()) return;
  const engine::Node* place = BurningPlace();
  if (place && place->Position().y < WaterLevel::Height()) StopDamageEffects();
}

// --- the burnt look ----------------------------------------------------------------------------------------

void ExplosionObserver::Burn() {
  if (!applyBurnedMaterial) return;
  for (auto& renderer : _renderers) {
    if (!renderer || (renderer->material && renderer->material->pattern))
      continue;  // a skin has soot of its own
    core::MaterialReference worn{renderer->material ? renderer->material->Key() : "", {}}, burned = worn;
    if (burnedMaterialsMap) {
      core::MaterialReference partner = burnedMaterialsMap->GetSecondaryMaterial(worn);
      if (partner.IsValid()) burned = partner;
    }
    for (const core::MaterialPair& pair : customMaterialsMap) {
      if (pair.primary != burned) continue;
      burned = pair.secondary;
      break;
    }
    if (burned == worn) continue;
    auto* material = engine::TheContent().Find<engine::Material>(burned.key);
    _coats.push_back({renderer, renderer->material, material});
    renderer->material = material;
  }
}

void ExplosionObserver::Restore() {
  for (Coat& coat : std::exchange(_coats, {})) {
    if (coat.renderer && coat.renderer->material == coat.burned) coat.renderer->material = coat.intact;
  }
}

}  // namespace scene
