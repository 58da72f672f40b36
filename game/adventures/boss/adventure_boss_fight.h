#pragma once
// The fight in an island's arena: the boss waits, an attempt begins when the player walks in, and ends when one of them
// falls or the player leaves. boss_meal.h has his way to the mushrooms.

#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/adventures/boss/boss_meal.h"
#include "game/adventures/enemies/adventure_enemy_group.h"
#include "game/adventures/world/adventure_arrow.h"
#include "game/npc/spawning/loan.h"

namespace engine {
class AudioSource;
class Collider;
}  // namespace engine
namespace scene {
class PaycheckHandler;
}
namespace ui {
class WorldHealthBarView;
}
namespace vehicles {
class ManualSpawnerController;
}

namespace adventures {

class AdventureBoss;
class BiomeGate;

ENGINE_ENUM(AttemptEnd, Stopped, Won, Died, ExitBattle, LeftArena);

class AdventureBossFight : public engine::Tracked {
 public:
  static constexpr float LeaveArenaGraceSeconds = 3, CorpseFallSeconds = 2.5f;
  static constexpr float ArenaMargin = 1, BodyClearance = 1.2f, SlamHeight = 3, BarGap = 0.5f;  // metres

  AdventureBossFight(AdventureProvider& provider, player::PlayerHandler& playerHandler,
                     npc::UnitManager<npc::HumanBotUnit>& npcManager,
                     vehicles::ManualSpawnerController& garage, scene::EffectsHandler& effects,
                     scene::PaycheckHandler& paycheck);
  ~AdventureBossFight();

  engine::Event<> OnWonEvent, OnExitBattleEvent, OnAttemptStartedEvent;
  engine::Event<AttemptEnd, int> OnAttemptEndedEvent;  // and his health in percent

  bool IsAttempt() const { return _isAttempt; }
  npc::HumanBotUnit* Boss() const;
  BiomeRoot* Biome() const { return _context.Biome; }

  void Start(AdventureTaskContext context);  // by value: it may be the one that it holds
  void Stop();
  void Restart();
  void OnPlayerDied();
  void ExitBattle();
  void UpdateFrame();

 private:
  void SpawnBoss();
  static engine::Task<> SpawnAt(engine::Ref<AdventureBossFight> self, core::UnitSettings* unit,
                                engine::Pose pose, int spawn);
  void Welcome(npc::HumanBotUnit& unit, AdventureBoss& boss);
  void Unhook();
  void ReleaseBoss();

  void BeginAttempt();
  void EndAttempt();
  void UpdateAttempt(float arenaDistance);
  void ChooseAttack();
  bool IsPlayerFighting() const;
  bool IsPlayerAlive() const;
  bool IsSummonDue() const;
  bool CanDamageBoss(engine::Node* attacker) const;
  void Enrage();
  void Calm();

  void OnBossDied();
  void PayPrize();
  void LayToRest();
  void OnSlamImpact(engine::Vec3 center, float radius);
  void OnSummon();
  void KeepPlayerOutOfBody();
  engine::Vec3 GetBodyPush(engine::Vec3 point, const engine::Node& body) const;
  void PlayMusic();
  void StopMusic();
  void HoldSpawnBlock(bool hold);
  void ShowHealth();

  AdventureProvider& _provider;
  player::PlayerHandler& _playerHandler;
  npc::UnitManager<npc::HumanBotUnit>& _npcManager;
  vehicles::ManualSpawnerController& _garage;
  scene::EffectsHandler& _effects;
  scene::PaycheckHandler& _paycheck;
  BossMeal _meal;

  AdventureTaskContext _context;
  const BiomeBossSettings* _settings = nullptr;
  std::unique_ptr<AdventureEnemyGroup> _helpers;
  npc::Loan<npc::HumanBotUnit> _boss, _corpse;
  engine::Ref<AdventureBoss> _bossMind;
  AdventureArrow _arrow;
  engine::Ref<AdventureInteractable> _exit;
  engine::Ref<BiomeGate> _gate;
  engine::Ref<engine::AudioSource> _music;
  engine::Ref<ui::WorldHealthBarView> _healthBar;
  int _shownHealth = 0;
  int _spawn = 0;
  bool _isRunning = false, _isAttempt = false, _hasSummoned = false, _holdsSpawnBlock = false;
  std::optional<float> _outsideSince, _corpseRestsAt;  // game time
  float _nextSlam = 0;
  AttemptEnd _end = AttemptEnd::Stopped;
  // Of the body that he is kept out of.
  engine::Ref<engine::Node> _body;
  std::vector<engine::Ref<engine::Collider>> _bodyColliders;
};

}  // namespace adventures
