#pragma once
// A wounded boss walks to a mushroom of his arena, eats it and is healed.

#include "engine/math/vec.h"
#include "engine/scene/node.h"
#include "game/adventures/boss/adventure_boss.h"

namespace npc {
class HumanBotUnit;
}

namespace adventures {

class BiomeRoot;
class BossMushroom;

class BossMeal : public engine::Tracked {
 public:
  static constexpr float MushroomReach = 2.5f, MushroomNavMeshRadius = 3;  // metres
  static constexpr float StuckSpeedSqr = 0.04f;                            // m²/s²
  static constexpr float StuckSeconds = 3, HealRetryDelay = 8;

  enum class HealPhase { None, Walking, Eating };

  // For one attempt.
  void Begin(BiomeRoot& biome, npc::HumanBotUnit& boss, AdventureBoss& mind);
  void End();

  engine::Event<> OnStarted;   // he leaves the fight
  engine::Event<> OnFinished;  // and comes back to it

  bool IsActive() const { return _phase != HealPhase::None; }
  bool IsDue(float healthShare) const;
  void Start();
  void UpdateWalk();
  void HealOverTime();

 private:
  BossMushroom* Pick(const BossMushroom* except, engine::Vec3& place) const;
  bool TryWalkToMushroom(const BossMushroom* except);
  void OnMushroomEaten();
  void OnHealFinished();
  void Finish(bool hasEaten);
  void PlayEffect() const;
  void RestoreMushrooms() const;

  engine::Ref<BiomeRoot> _biome;
  engine::Ref<npc::HumanBotUnit> _boss;
  engine::Ref<AdventureBoss> _mind;
  HealPhase _phase = HealPhase::None;
  engine::Ref<BossMushroom> _mushroom;
  int _healsLeft = 0;
  float _retryAt = 0, _walkStart = 0, _lastMoved = 0;  // game time
  float _pendingHeal = 0, _healFraction = 0;           // points of health
  bool _hasRepicked = false;
};

}  // namespace adventures
