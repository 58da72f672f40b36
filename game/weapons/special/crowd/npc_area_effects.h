#pragma once
// What the harmless weapons make people do.

#include <array>

#include "game/weapons/special/crowd/npc_area_effect_handler.h"
#include "game/weapons/special/fun_guns_manager_data.h"

namespace weapons {

// One who is hurt stops dancing.
class DancingWeaponsHandler : public NpcAreaEffectHandler {
 public:
  static constexpr std::array<int, 6> DancingEmoteIDs = {10, 11, 12, 13, 14, 15};

  using NpcAreaEffectHandler::NpcAreaEffectHandler;
  void DancingExplode(engine::Vec3 position, float radius) { Explode(position, radius); }
  float GetDancingDuration() const { return Data.DancingGrenadeDuration; }
  float GetDancingGrenadeFiredScale() const { return Data.DancingGrenadeFiredScale; }

 protected:
  float Duration() const override { return GetDancingDuration(); }
  core::EffectName ExplosionEffect() const override { return Data.DancingExplosionEffect; }
  bool CancelOnDamage() const override { return true; }
  void StartEffect(npc::HumanBotUnit& unit, engine::CancellationToken token) override;
  void StopEffect(npc::HumanBotUnit& unit) override;
};

class FartWeaponsHandler : public NpcAreaEffectHandler {
 public:
  using NpcAreaEffectHandler::NpcAreaEffectHandler;
  void FartExplode(engine::Vec3 position) { Explode(position, Data.FartMineExplosionRadius); }
  float GetFartMineFiredScale() const { return Data.FartMineFiredScale; }

 protected:
  float Duration() const override { return Data.FartMineDuration; }
  core::EffectName ExplosionEffect() const override { return Data.FartExplosionEffect; }
  void StartEffect(npc::HumanBotUnit& unit, engine::CancellationToken) override;
  void StopEffect(npc::HumanBotUnit& unit) override;
};

class VomitWeaponsHandler : public NpcAreaEffectHandler {
 public:
  using NpcAreaEffectHandler::NpcAreaEffectHandler;
  void VomitExplode(engine::Vec3 position) { Explode(position, Data.VomitMineExplosionRadius); }
  float GetVomitMineFiredScale() const { return Data.VomitMineFiredScale; }

 protected:
  float Duration() const override { return Data.VomitMineDuration; }
  core::EffectName ExplosionEffect() const override { return Data.VomitExplosionEffect; }
  void StartEffect(npc::HumanBotUnit& unit, engine::CancellationToken) override;
  void StopEffect(npc::HumanBotUnit& unit) override;
};

}  // namespace weapons
