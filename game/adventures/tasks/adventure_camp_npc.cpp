#include "game/adventures/tasks/adventure_camp_npc.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/world/biome_root.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"

namespace adventures {

using engine::Vec3;
using npc::HumanBotUnit;

void AdventureCampNpc::Prepare(HumanBotUnit& unit) {
  unit.SetBehaviour(npc::Behaviour::Passive);
  unit.SetPlayerRelation(npc::Relation::Friendly);
  unit.SetWanderStationary();
  unit.SetInvulnerable(true);
  unit.SetOptimizationLocked(true);
  unit.DeactivateOptimization();
}

void AdventureCampNpc::Restore(HumanBotUnit& unit) {
  unit.SetInvulnerable(false);
  unit.SetOptimizationLocked(false);
}

engine::Node* AdventureCampNpc::Camp() const { return _context.Biome->GetPoint(_settings.CampPointId); }

void AdventureCampNpc::Adopt(HumanBotUnit* unit) {
  if (!unit) return Spawn();
  if (!unit->IsSpawned() || !unit->IsValid()) {
    Restore(*unit);
    return Spawn();
  }
  Release();
  Watch(*unit);
  const engine::Node* camp = Camp();
  if (!camp || Vec3::Distance(camp->Position(), unit->Position()) <= ArriveDistance) return Settle();
  _isWalking = true, _isOrdered = false;
  _walkUntil = engine::TheClock().Time() + WalkTimeout;
  _nextOrder = 0;
}

void AdventureCampNpc::Spawn() {
  Release();
  const engine::Node* camp = Camp();
  if (!camp || !_settings.Npc) return;
  npc::SpawnTasks::Observe(
      SpawnAt(this, _context, _settings.Npc, {camp->Position(), camp->Rotation()}, _attempt));
}

engine::Task<> AdventureCampNpc::SpawnAt(engine::Ref<AdventureCampNpc> self, AdventureTaskContext context,
                                         core::UnitSettings* unit, engine::Pose pose, int attempt) {
  HumanBotUnit* npc = co_await context.NpcManager->PoolAsync(unit, pose.position, pose.rotation);
  if (!self || self->_attempt != attempt) {
    context.NpcManager->Release(npc);
    co_return;
  }
  Prepare(*npc);
  self->Watch(*npc);
}

void AdventureCampNpc::Watch(HumanBotUnit& unit) {
  _npc = unit;
  unit.OnReleaseEvent.Add(this, &AdventureCampNpc::OnReleased);
}

void AdventureCampNpc::OnReleased(HumanBotUnit& unit) {
  unit.OnReleaseEvent.Remove(this, &AdventureCampNpc::OnReleased);
  _isWalking = false;
  Restore(unit);
  if (_npc == &unit) _npc.Clear();
}

void AdventureCampNpc::Release() {
  _isWalking = false;
  ++_attempt;
  engine::Ref<HumanBotUnit> npc = std::exchange(_npc, {});
  if (!npc) return;
  npc->OnReleaseEvent.Remove(this, &AdventureCampNpc::OnReleased);
  Restore(*npc);
  _context.NpcManager->Release(npc.Get());
}

void AdventureCampNpc::UpdateFrame() {
  if (!_isWalking || !_npc || !_npc->IsSpawned()) return;
  float now = engine::TheClock().Time();
  const engine::Node* camp = Camp();
  bool isThere = !camp || Vec3::Distance(camp->Position(), _npc->Position()) <= ArriveDistance ||
                 (_isOrdered && _npc->HasReachedDestination());
  if (isThere || now >= _walkUntil) return Settle();
  if (now < _nextOrder) return;
  _nextOrder = now + OrderInterval;
  if (!_npc->IsWalkingTo(camp->Position(), ArriveDistance) &&
      _npc->WalkTo(camp->Position(), StoppingDistance))
    _isOrdered = true;
}

void AdventureCampNpc::Settle() {
  _isWalking = false;
  _npc->ResetStoppingDistance();
  _npc->SetWanderStationary();
  if (const engine::Node* camp = Camp()) _npc->RotateTowards(_npc->Position() + camp->Forward(), 1);
}

}  // namespace adventures
