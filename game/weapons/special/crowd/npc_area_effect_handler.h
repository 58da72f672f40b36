#pragma once
// What the harmless weapons have in common: they take over the people around for a while, and hand them back when
// the time is up, or when one of them dies or leaves the world.

#include <map>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "game/core/base/enums.h"
#include "game/weapons/special/mines/proximity_detector.h"
#include "game/weapons/special/special_links.h"

namespace npc {
class HumanBotUnit;
class NpcBrain;
}  // namespace npc

namespace weapons {

class NpcAreaEffectHandler : public engine::Tracked {
 public:
  explicit NpcAreaEffectHandler(const SpecialLinks& links);
  virtual ~NpcAreaEffectHandler() = default;

  void Explode(engine::Vec3 position, float radius);
  // Whether somebody is there who is under no effect yet.
  bool DetectCollisions(engine::Vec3 position, float radius) { return _detector.Detect(position, radius); }
  void CancelAll();

 protected:
  virtual float Duration() const = 0;  // seconds
  virtual core::EffectName ExplosionEffect() const = 0;
  virtual bool CancelOnDamage() const { return false; }
  virtual void StartEffect(npc::HumanBotUnit& unit, engine::CancellationToken token) = 0;
  virtual void StopEffect(npc::HumanBotUnit& unit) = 0;

  const FunGunsManagerData& Data;

 private:
  struct Running {
    engine::Ref<npc::HumanBotUnit> unit;
    engine::Ref<npc::NpcBrain> brain;
    engine::CancellationSource source;
    int damageListener = 0;
  };

  npc::HumanBotUnit* PersonToAffect(const npc::UnitData& data) const;
  void ApplyEffect(npc::HumanBotUnit& unit);
  static engine::Task<> EndInTime(engine::Ref<NpcAreaEffectHandler> self, int id,
                                  engine::CancellationToken token);
  void EndEffect(int id);
  void OnUnitReleased(npc::HumanBotUnit& unit);

  SpecialLinks _links;
  ProximityDetector _detector;
  std::map<int, Running> _running;  // by the units' ids
};

}  // namespace weapons
