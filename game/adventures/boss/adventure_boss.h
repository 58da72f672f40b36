#pragma once
// What an island's boss does beyond his brain's blows: the slam that warns, the call for help, and his mushrooms. The
// fight (adventure_boss_fight.h) decides when; his motions' marks "SlamTell" and "SummonCall" tell the moments.

#include <optional>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/adventures/boss/adventure_boss_settings.h"

namespace npc {
class NpcAiAttackTellExtension;
class NpcBrain;
}  // namespace npc

namespace adventures {

class BossSlamMarker;

class AdventureBoss : public engine::Component {
 public:
  // Among the brain's melee attacks.
  static constexpr int SwipeAttack = 0, SlamAttack = 1, SummonAttack = 2;
  static constexpr float AttackStartWindow = 0.5f;  // seconds

  AdventureBoss(npc::NpcBrain& brain, const AdventureBossSettings& settings)
      : _brain(brain), _settings(settings) {}

  engine::Event<engine::Vec3, float> OnSlamImpactEvent;  // its middle and radius
  engine::Event<> OnSummonEvent, OnMushroomEatenEvent, OnHealFinishedEvent;

  npc::NpcBrain& Brain() const { return _brain; }
  const SlamSettings& Slam() const { return _settings.slam; }
  const HealSettings& Heal() const { return _settings.heal; }
  float SummonHealthPercent() const { return _settings.summonHealthPercent; }
  bool IsSlamming() const { return _slamStart.has_value(); }
  bool IsRecovering() const;
  bool IsEating() const { return _isEating; }
  bool IsBusy() const;

  void SlamTell();
  void StartSummon();
  void SummonCall();
  void Sound(const char* clip) const;
  void StartEat(engine::Node& mushroom);
  void CancelEat();
  void Cancel();

  void OnCreated() override;
  void OnUpdate() override;
  void OnDisabled() override { Cancel(); }
  void OnDestroyed() override;

 private:
  void OnMark(std::string_view mark, float weight);
  void HoldStill();
  void Resume();
  void UpdateSlam();
  void UpdateEating();
  void FlyToMouth();
  void FinishEating();

  npc::NpcBrain& _brain;
  const AdventureBossSettings& _settings;
  engine::Ref<npc::NpcAiAttackTellExtension> _tell;
  engine::Ref<engine::Node> _mouth;
  engine::Ref<BossSlamMarker> _marker;
  engine::Vec3 _slamCenter;
  // Game times.
  std::optional<float> _slamStart, _recoveryEnd, _summonStart, _mealStart;
  engine::Ref<engine::Node> _meal;
  engine::Vec3 _mealFrom, _mealScale;
  float _eatingEnd = 0;
  bool _isEating = false;
};

}  // namespace adventures
