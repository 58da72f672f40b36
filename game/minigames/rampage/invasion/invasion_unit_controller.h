#pragma once
// Puts the invading giant into the city and runs it: its states, its special attack, the coins and tokens that fly when
// it is hurt, and its body afterwards. InvasionHandler decides when one comes.

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/rampage/invasion/invasion_data.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/objects/updatable.h"

namespace npc {
class HumanBotUnit;
class MonsterInvader;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace scene {
class CoinsHandler;
class DamageHandler;
class EffectsHandler;
}  // namespace scene

namespace minigames {

class InvasionUnitController;
class SpecialAttackProvider;

// What the giant fires is its own.
class KaijuAttackerProvider : public engine::Tracked, public scene::IAttackerProvider {
 public:
  explicit KaijuAttackerProvider(const InvasionUnitController& giant) : _giant(giant) {}
  engine::Node* GetAttacker() const override;
  bool IsAttacker(const engine::Node* node) const override;

 private:
  const InvasionUnitController& _giant;
};

class InvasionUnitController : public engine::Tracked, public scene::IUpdatable {
 public:
  static constexpr float MaxChunkOffset = 1.5f, RewardSpawnOffset = 3, ExplosionRadiusOffset = 1,
                         ExplosionHeightOffset = 2.99f, LowestChunk = 1;  // m
  static constexpr float UnitReleaseDelay = 3;                            // s after its death

  struct Links {
    player::PlayerHandler& playerHandler;
    npc::UnitManager<npc::HumanBotUnit>& units;
    scene::DamageHandler& damageHandler;
    scene::EffectsHandler* effectsHandler;
    scene::CoinsHandler& coinsHandler;
  };
  explicit InvasionUnitController(const Links& links);
  ~InvasionUnitController() override;

  engine::Event<engine::Vec3> OnUnitDiedEvent;  // where
  engine::Event<int> OnUnitHealthChangedEvent;  // by one hit

  void SetInvasionSettings(const InvasionsSettings& settings) { _settings = &settings; }
  void Spawn(const Invasion& invasion, int currentHealth, int maxHealth);
  void SpawnHitReward(int chunks);
  engine::Vec3 GetTargetPosition() const;  // of the living one, or where it died
  engine::Node* GetAttacker() const;
  bool IsMonsterDamageable(const engine::Node* target) const { return target && target == GetAttacker(); }
  const npc::HumanBotUnit* Unit() const { return _unit.Get(); }

  void UpdateFrame() override;
  void RemoveListeners();
  void Dispose();

 private:
  static engine::Task<> SpawnAsync(engine::Ref<InvasionUnitController> self, int currentHealth,
                                   int maxHealth);
  void SetUp(int currentHealth, int maxHealth);
  std::unique_ptr<SpecialAttackProvider> MakeSpecialAttack();
  void AddListeners();
  void OnDied(engine::Vec3 position);
  void OnStep(std::string_view mark);

  const Links _links;
  KaijuAttackerProvider _attackerProvider{*this};
  const InvasionsSettings* _settings = nullptr;
  std::unique_ptr<npc::MonsterInvader> _monster;
  std::unique_ptr<SpecialAttackProvider> _specialAttack;
  engine::Ref<npc::HumanBotUnit> _unit;
  Invasion _invasion;
  engine::Vec3 _deathPosition;
  float _releaseTimer = 0;
  core::Subscriptions _listening;
  engine::CancellationSource _life;
};

}  // namespace minigames
