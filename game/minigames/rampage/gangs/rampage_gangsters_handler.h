#pragma once
// The gangsters and their boss: puts them into the street, keeps them at the player, adds up what he does to them, and
// notices when he has run away.

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/minigames/states/rampage_state.h"
#include "game/npc/roles/scripted/rampage_gangster.h"

namespace core {
class ICoroutineHandler;
}
namespace npc {
class PathHandler;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}

namespace minigames {

class MiniGameMachine;
class RampageLevelHandler;
class RampageTriggerView;

class RampageGangstersHandler : public engine::Tracked, public npc::IGangsterIcons {
 public:
  static constexpr float UnitRealizeDelay = 5;  // seconds for which a body lies there
  static constexpr float MaxErrorDistance = 5;  // metres from a drawn point to the walkable one
  static constexpr float SpawnInterval = 1, AttackInterval = 3;  // seconds
  static constexpr float IconHeadOffset = 1;                     // metres
  static constexpr int MaxFindPositionTries = 5;

  struct Links {
    core::ICoroutineHandler& coroutines;
    RampageLevelHandler& levels;
    const RampageSettings& settings;
    MiniGameMachine& miniGames;
    player::PlayerHandler& player;
    npc::UnitManager<npc::HumanBotUnit>& units;
    const npc::PathHandler& paths;
    std::function<int()> triggerId;  // of the fight; -1: none
  };
  using Gangster = npc::RampageGangster;
  using Views = std::vector<engine::Ref<RampageTriggerView>>;

  explicit RampageGangstersHandler(Links links);
  ~RampageGangstersHandler() override;

  engine::Event<int /*trigger id*/> OnStateTriggered;  // the player has hurt one who stands in a glow
  engine::Event<> OnNobodyLeft;                        // in a fight, and nobody is on his way
  engine::Event<> OnBossCame;

  void Init(Views triggers);
  void SpawnUnitsOnStartMiniGame(RampageTriggerView* trigger);
  void SpawnGangster(RampageTriggerView* trigger);
  void SpawnBoss(RampageTriggerView* trigger);
  void AttackTargetAllGangsters(engine::Node* target);
  void ReleaseUnitsExceptTrigger(int triggerId);
  void ReleaseAllUnitsExceptBoss();
  void ReleaseAllUnits();
  engine::Routine CheckDistance(float interval);
  void UpdateFrame();  // lets bodies go
  void ClearData();
  void SetUnitsCount(int count) { _unitDeathData.CurrentUnitsCount = count; }
  void Dispose();

  Gangster* Boss() const { return _boss; }
  engine::Vec3 BossPosition() const { return _bossPosition; }
  // The nearest place that one can walk to from the street: neither a roof nor the water.
  std::optional<engine::Vec3> FindGround(engine::Vec3 position, float reach) const;
  bool HasDiedBoss() const { return _hasBossDied; }

  scene::PooledItem<scene::Follower>* CreateIcon(engine::Node* head) override;
  void RemoveIcon(scene::PooledItem<scene::Follower>& icon) override { icon.Release(); }

 private:
  struct Request {
    core::UnitSettings* unit;
    engine::Ref<engine::Node> target;
    float radius;
    int health, triggerId;
    void (RampageGangstersHandler::*onSpawned)(Gangster&, engine::Vec3);
  };

  RampageTriggerView* FindView(int triggerId) const;
  bool CanSpawnInTrigger(int triggerId) const;
  bool IsCurrent(const Request& request, int version) const;
  bool StartSpawnGangster(const Request& request);
  void StopSpawning();
  engine::Routine ProcessSpawnQueue(int version);
  engine::Routine SpawnAroundTarget(Request request, int version);
  engine::Vec3 OpenGround(const Request& request) const;
  engine::Task<> CompleteSpawn(Request request, engine::Vec3 position, int version);
  Gangster& GetOrCreateGangster(npc::HumanBotUnit& unit, const Request& request);

  void SpawnInitialGangsters(RampageTriggerView& trigger);
  void OnAuraGangsterSpawned(Gangster& gangster, engine::Vec3 aura);
  void OnGangsterSpawned(Gangster& gangster, engine::Vec3);
  void OnBossSpawned(Gangster& gangster, engine::Vec3);
  void Track(Gangster& gangster);
  void AttackTarget(Gangster& gangster, engine::Node* target);
  engine::Routine KeepAttacking();
  void LookAfterTheLost();
  engine::Node* PlayerTarget() const;

  void OnGangsterDamaged(Gangster& gangster, int damage, int triggerId);
  void OnGangsterDied(Gangster& gangster, int triggerId);
  void OnBossDied(Gangster& gangster, int triggerId);
  void StopTracking(Gangster& gangster);
  void ReleaseUnit(Gangster& gangster);
  void ReleaseWhere(const std::function<bool(const Gangster&)>& isIncluded);
  std::optional<float> ClosestGangsterDistance(engine::Vec3 position) const;
  void ShowRadarMarker(Gangster& gangster, const map::RadarPlaceIconData* icon);
  static void HideRadarMarker(npc::HumanBotUnit& unit);

  const Links _links;
  RampageState& _state;
  std::vector<std::unique_ptr<Gangster>> _gangsters;  // all roles; those not in use are free
  std::vector<Gangster*> _free, _active;
  std::map<Gangster*, float> _dead;  // when each died, in game time
  scene::PoolHandler<scene::Follower> _icons;
  RampageUnitDeathData _unitDeathData;
  std::deque<Request> _spawnQueue;
  engine::RoutineHandle _processJob, _spawnJob, _attackJob;
  int _version = 0;
  bool _isPlacing = false;

  Gangster* _boss = nullptr;
  engine::Vec3 _bossPosition;
  bool _isBossWanted = false, _hasBossDied = false;
  Views _triggers;
  core::Subscriptions _listeningToViews;
  int _currentUnitsCount = 0, _diedGangsters = 0, _damageTotal = 0;
  bool _isDisposed = false;
};

}  // namespace minigames
