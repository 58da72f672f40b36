// The parts of a lesson in fighting: enemies come in, turn on the player, and are counted.

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config_provider.h"
#include "game/npc/ai/npc_ai_world_extensions.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/story/missions/cast/remarks.h"
#include "game/story/tutorial/parts/branches.h"
#include "game/story/tutorial/parts/tutorial_enemy.h"
#include "game/story/tutorial/parts/tutorial_tracker.h"
#include "game/story/tutorial/tutorial_handler.h"

namespace story {
using engine::Archive;
using engine::Node;
using engine::Ref;
using scene::GamePlayHandler;
namespace {

// Put it below the place where he appears.
class TutorialEnemySpawnPoint : public TutorialPart {
 public:
  TutorialEnemy* Enemy() const { return _enemy.Get(); }
  void Assign(TutorialEnemy& enemy) { _enemy = enemy; }

 private:
  Ref<TutorialEnemy> _enemy;
};

class TutorialAction_SpawnEnemy : public TutorialAction {
 public:
  int MovingEnemiesCount() const { return int(_attackEnemies.size()); }

  engine::Task<> HandleStepStart(const TutorialStepData*) override {
    FireStart();
    SpawnEnemies();
    return Done();
  }
  engine::Task<> HandleStepEnd() override {
    for (const auto& enemy : std::exchange(_allEnemies, {})) {
      if (enemy) enemy->Unsubscribe();
    }
    _listening.Clear();
    return TutorialAction::HandleStepEnd();
  }
  void OnUpdate() override {
    if (engine::TheClock().Time() - _spawnTime < _sleep) return;
    std::erase_if(_attackEnemies, [this](const Ref<TutorialEnemy>& enemy) {
      if (!enemy || enemy->AI.IsDead()) return true;
      if (!HasArrived(enemy->AI) || !MayAttack()) return false;
      Attack(*enemy);
      return true;
    });
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("spawns", _spawns)("sleep", _sleep)("attackWhen", _attackWhen);
  }

 protected:
  virtual void SpawnEnemies() { SpawnFirst(_spawns.size()); }

  void SpawnFirst(size_t count) {
    for (const EnemySpawnData& data : std::span(_spawns).first(std::min(count, _spawns.size()))) {
      TutorialEnemySpawnPoint& point = *Ref(data.SpawnPoint.From(*this));
      TutorialEnemy& enemy = CreateEnemy(data, point.GetNode());
      point.Assign(enemy);
      const Node* destination = data.DestinationPoint.From(*this);
      if (!destination) continue;
      StartCoroutine(Send(enemy, destination->Position()));
      if (!data.AttackPlayerOnDestinationReached) continue;
      _attackEnemies.emplace_back(enemy);
      enemy.Subscribe();
      _listening.Add(enemy.OnReachedDestinationEvent, [this](TutorialEnemy& one) {
        if (MayAttack()) Attack(one);
      });
      _listening.Add(enemy.OnDeadEvent, &ReportDeath);
    }
  }

 private:
  static constexpr float kStoppingDistance = 0.2f, kArrivalDistance = 0.4f;  // metres

  struct EnemySpawnData {
    Named<TutorialEnemySpawnPoint> SpawnPoint;
    core::UnitSettings* EnemyTemplate = nullptr;
    Named<Node> DestinationPoint;  // without one he stays where he is
    bool AttackPlayerOnDestinationReached = false;
    bool AttacksAtOnce = false, IsStationary = false;  // the second: from where he stands

    void Fields(Archive& a) {
      a("SpawnPoint", SpawnPoint)("EnemyTemplate", EnemyTemplate)("DestinationPoint", DestinationPoint);
      a("AttackPlayerOnDestinationReached", AttackPlayerOnDestinationReached);
      a("AttacksAtOnce", AttacksAtOnce)("IsStationary", IsStationary);
    }
  };

  TutorialEnemy& CreateEnemy(const EnemySpawnData& data, Node& parent) {
    const auto& source =
        engine::TheContent().Require<engine::Template>(Ref(data.EnemyTemplate)->unitTemplate.key);
    Node& root = GamePlayHandler::Instance->InstantiateTemplate(source, &parent);
    root.AddComponent<npc::UnitData>(data.EnemyTemplate);
    auto& puppet = *root.GetFirstBelow<npc::Puppet>(true);
    auto& enemy = root.AddComponent<TutorialEnemy>(*root.GetFirstBelow<npc::NpcBrain>(true), puppet);
    enemy.Template = source.Key();
    _allEnemies.emplace_back(enemy);
    GiveRemarks(enemy.AI, data.EnemyTemplate);
    if (data.AttacksAtOnce) enemy.AI.GetNode().AddComponent<NpcAiAttackPlayerExtension>(data.IsStationary);
    // The limbs of a kinematic puppet neither move by themselves nor touch each other.
    puppet.SetBehaviour(npc::PuppetBehaviour::Normal);
    puppet.SetState(npc::PuppetState::Alive);
    puppet.SetSolverIterations(0);
    puppet.SwitchToKinematicMode();
    _spawnTime = engine::TheClock().Time();
    return enemy;
  }

  // A brain takes no orders before it has woken.
  static engine::Routine Send(Ref<TutorialEnemy> enemy, engine::Vec3 destination) {
    co_yield engine::Wait::Until([enemy] { return !enemy || enemy->AI.IsInitialized(); });
    if (!enemy) co_return;
    enemy->AI.Activate();
    enemy->AI.walk.SetDestination(destination);
  }

  static bool HasArrived(npc::NpcBrain& brain) {
    engine::NavAgent& agent = brain.Agent();
    if (!brain.IsInitialized() || !agent.IsOnMesh()) return false;
    agent.stoppingDistance = kStoppingDistance;
    return brain.walk.reachedDestination || agent.RemainingDistance() <= kArrivalDistance;
  }

  bool MayAttack() const {
    const auto* sign = _attackWhen.From(*this);
    return !sign || sign->Value();
  }

  static void Attack(TutorialEnemy& enemy) {
    npc::NpcBrain& brain = enemy.AI;
    brain.walk.reachedDestination = true;
    brain.Agent().SetDestination(brain.GetNode().Position());
    brain.ChangeBehaviour(npc::Behaviour::Tutorial_Active_01);
    brain.OverrideCombatTarget(GamePlayHandler::Instance->PlayerHandler->GetAttacker());
    if (auto* doors = brain.GetNode().GetComponent<npc::NpcAiInteractionExtension>())
      doors->SetEnabled(false);
  }

  static void ReportDeath(TutorialEnemy& enemy) {
    const auto* unit = enemy.GetNode().GetComponent<npc::UnitData>();
    const GamePlayHandler* game = GamePlayHandler::Instance;
    if (!unit || !game || !game->TutorialHandler) return;
    game->TutorialHandler->FireEnemyKilled(enemy.Template, core::UnitType::Tutorial,
                                           unit->Settings()->UnitCategory());
  }

  std::vector<EnemySpawnData> _spawns;
  std::vector<Ref<TutorialEnemy>> _attackEnemies,
      _allEnemies;                               // the first: those that are still on their way
  Named<TrackerDataProvider<bool>> _attackWhen;  // if given, they wait where they are until it is true
  float _sleep = 0.5f;                           // seconds after a spawn in which nobody arrives
  float _spawnTime = 0;
  core::Subscriptions _listening;
};

class TutorialAction_SpawnEnemyRemote : public TutorialAction_SpawnEnemy {
 public:
  void Fields(Archive& a) override {
    TutorialAction_SpawnEnemy::Fields(a);
    a("enemiesCountKey", _enemiesCountKey);
  }

 private:
  void SpawnEnemies() override {
    SpawnFirst(size_t(std::max(core::ConfigProvider::Config->TutorialConfig.GetInt(_enemiesCountKey, 3), 0)));
  }

  std::string _enemiesCountKey = "tutorialName_name";
};

class AllEnemiesReachedPointStatement : public BranchTreeStatement {
 public:
  bool State() const override {
    const auto* spawner = _spawnEnemyAction.From(*this);
    return spawner && spawner->MovingEnemiesCount() == 0;
  }
  void Fields(Archive& a) override { a("spawnEnemyAction", _spawnEnemyAction); }

 private:
  Named<TutorialAction_SpawnEnemy> _spawnEnemyAction;
};

// A point that has got nobody does not hold it up.
class EnemyDeadTracker : public TutorialTracker {
 public:
  void Fields(Archive& a) override { a("spawnPoints", _spawnPoints); }

 private:
  void Tick() override {
    auto isClear = [this](const Named<TutorialEnemySpawnPoint>& named) {
      const auto* point = named.From(*this);
      return !point || !point->Enemy() || point->Enemy()->AI.IsDead();
    };
    if (std::ranges::all_of(_spawnPoints, isClear)) Complete();
  }

  std::vector<Named<TutorialEnemySpawnPoint>> _spawnPoints;
};

const PartKind<TutorialEnemySpawnPoint> spawnPoint("TutorialEnemySpawnPoint");
const PartKind<TutorialAction_SpawnEnemy> spawn("SpawnEnemy");
const PartKind<TutorialAction_SpawnEnemyRemote> spawnRemote("SpawnEnemyRemote");
const PartKind<AllEnemiesReachedPointStatement> allArrived("AllEnemiesReachedPointStatement");
const PartKind<EnemyDeadTracker> allDead("EnemyDeadTracker");

}  // namespace
}  // namespace story
