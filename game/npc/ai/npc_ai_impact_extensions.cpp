#include "game/npc/ai/npc_ai_impact_extensions.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace npc {

namespace {

scene::DamageHandler* FindDamageHandler() {
  auto* game = scene::GamePlayHandler::Instance;
  return game ? game->DamageHandler : nullptr;
}

bool CanBeHit(const NpcBrain& brain) { return !brain.IsDead() && brain.IsInitialized(); }

}  // namespace

bool HitTimes::TryHit(int bodyId) {
  float now = engine::TheClock().Time();
  std::erase_if(_times, [&](const auto& entry) { return now - entry.second >= HitDelay; });
  return _times.emplace(bodyId, now).second;
}

void NpcAiLocationBasedDamageExtension::OnCreated() {
  scene::DamageHandler* handler = FindDamageHandler();
  if (!handler) return;
  for (const auto& area : _areas.areas)
    area->GetNode().AddComponent<NpcAiDamageAreaExtension>(*handler, *this, _ai);
}

void NpcAiDamageAreaExtension::OnContactEnter(const engine::Contact& contact) {
  if (!CanBeHit(_ai) || !contact.other.body) return;
  if (_damageExtension.CheckHitPossibility(contact.other.body->ObjectId())) {
    _damageHandler.TryDamageByPhysics(contact, GetNode());
  }
}

void NpcAiRigidbodyHitExtension::OnCreated() {
  _ai.OnEnabledEvent.Add(this, &NpcAiRigidbodyHitExtension::Arm);
}

engine::Routine NpcAiRigidbodyHitExtension::ArmNextFrame() {
  co_yield engine::Wait::Frame();
  Arm();
}

void NpcAiRigidbodyHitExtension::Arm() {
  _hitTimes.Clear();
  for (engine::Collider* collider : _hitColliders) collider->SetEnabled(true);
}

void NpcAiRigidbodyHitExtension::OnTriggerEnter(engine::Collider& other) {
  engine::RigidBody* body = other.AttachedBody();
  scene::DamageHandler* handler = FindDamageHandler();
  if (!body || !CanBeHit(_ai) || !handler || !_hitTimes.TryHit(body->ObjectId())) return;
  handler->TryDamageByRigidbody(*body, other.ClosestPoint(_ai.GetNode().Position()), _ai, _damage);
}

}  // namespace npc
