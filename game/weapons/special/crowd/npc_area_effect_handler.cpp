#include "game/weapons/special/crowd/npc_area_effect_handler.h"

#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/damage_manager_data.h"
#include "game/scene/damage/destruction_settings.h"

namespace weapons {

using npc::HumanBotUnit;
using npc::UnitData;

namespace {
bool IsHuman(const UnitData& data) {
  return data.settings && data.settings->unitCategory == core::UnitCategory::Human;
}
}  // namespace

NpcAreaEffectHandler::NpcAreaEffectHandler(const SpecialLinks& links)
    : Data(links.data),
      _links(links),
      _detector(
          links.playerHandler, [](const engine::Collider&, const UnitData& data) { return IsHuman(data); },
          [this](const UnitData& data) {
            const HumanBotUnit* unit = PersonToAffect(data);
            return unit && !unit->IsControlledByEffect();
          }) {}

HumanBotUnit* NpcAreaEffectHandler::PersonToAffect(const UnitData& data) const {
  HumanBotUnit* unit =
      IsHuman(data) ? _links.spawnManager.Npc.GetInstanceById(data.GetNode().ObjectId()) : nullptr;
  return unit && !unit->IsDead() && !scene::DamageHandler::IsRelatedToImmortal(data) ? unit : nullptr;
}

void NpcAreaEffectHandler::Explode(engine::Vec3 position, float radius) {
  for (const UnitData* data : FindUnits(_links.playerHandler, position, radius)) {
    if (HumanBotUnit* unit = PersonToAffect(*data))
      engine::Guard("a fun weapon", [&] { ApplyEffect(*unit); });
  }
  _links.damageData.onEffect->OnRaised(scene::EffectEvent{ExplosionEffect(), position, {}});
}

void NpcAreaEffectHandler::ApplyEffect(HumanBotUnit& unit) {
  int id = unit.ID();
  EndEffect(id);  // it begins anew
  if (!unit.BeginEffectControl()) return;
  Running& running = _running[id];
  running.unit = unit;
  running.brain = unit.Brain();
  running.damageListener = running.brain->OnDamage.Add(this, [this, id, brain = running.brain](int) {
    if (CancelOnDamage() || brain->currentHealth < 1) EndEffect(id);
  });
  unit.OnReleaseEvent.Add(this, &NpcAreaEffectHandler::OnUnitReleased);
  engine::CancellationToken token = running.source.Token();
  EndInTime(this, id, token).Forget();
  StartEffect(unit, token);
}

engine::Task<> NpcAreaEffectHandler::EndInTime(engine::Ref<NpcAreaEffectHandler> self, int id,
                                               engine::CancellationToken token) {
  co_await engine::Delay(self->Duration(), engine::TimeKind::Scaled, token);
  if (self) self->EndEffect(id);
}

void NpcAreaEffectHandler::OnUnitReleased(HumanBotUnit& unit) { EndEffect(unit.ID()); }

// The record goes first: handing him back may raise events that lead here again.
void NpcAreaEffectHandler::EndEffect(int id) {
  auto entry = _running.extract(id);
  if (entry.empty()) return;
  Running& running = entry.mapped();
  running.source.Cancel();
  if (!running.unit) return;
  running.unit->OnReleaseEvent.Remove(this, &NpcAreaEffectHandler::OnUnitReleased);
  if (!running.brain) return;
  running.brain->OnDamage.Remove(running.damageListener);
  StopEffect(*running.unit);
  running.unit->EndEffectControl();
}

void NpcAreaEffectHandler::CancelAll() {
  while (!_running.empty()) EndEffect(_running.begin()->first);
}

}  // namespace weapons
