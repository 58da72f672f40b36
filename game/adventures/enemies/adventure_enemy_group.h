#pragma once
// Hostile people who come together: a task's enemies, the guards of a part, a boss's helpers. Whoever the pool takes back
// counts as dead. Released, it can be filled again; those who arrive late for an earlier filling are sent back.

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "game/adventures/tasks/adventure_task.h"
#include "game/adventures/world/adventure_arrow.h"

namespace engine {
class Camera;
class Node;
}  // namespace engine

namespace adventures {

class AdventureEnemyGroup : public engine::Tracked {
 public:
  static constexpr int HiddenTries = 8;       // for each of the two radiuses
  static constexpr float SampleDistance = 3;  // metres to the navigation mesh
  static constexpr float RetryDelay = 5;      // seconds, when the pool had nobody of a list
  static constexpr float StuckTime = 4, StuckProgress = 1, StuckRange = 3;  // s, m, m beyond his reach

  // Those who target the player go for him at once, and come back when they are stuck.
  AdventureEnemyGroup(const AdventureTaskContext& context, bool withArrows, bool targetPlayer);
  ~AdventureEnemyGroup();

  void Spawn(const std::vector<EnemySpawn>& spawns);
  void Release();

  int Total() const { return _total; }
  int Dead() const;
  bool AllDead() const { return _pending == 0 && Dead() == _total; }
  bool IsPending() const { return _pending > 0; }
  bool TryGetNearestAlive(engine::Vec3 from, engine::Vec3& position) const;
  std::vector<npc::HumanBotUnit*> Units() const;  // those that have come and not gone

  void UpdateArrows();
  void UpdateStuck();

 private:
  struct Member {
    engine::Ref<npc::HumanBotUnit> unit;
    engine::Ref<engine::Node> point;
    AdventureArrow arrow;
    bool hasArrow = false, hasProgress = false;
    engine::Vec3 progressAt;
    float progressTime = 0;
  };

  // Those who were called together.
  struct List {
    std::vector<EnemySpawn> spawns;
    size_t awaited;
    bool hasCome = false, hasFailed = false;  // somebody has come; the pool had none for somebody
  };

  static engine::Task<> SpawnOne(engine::Ref<AdventureEnemyGroup> self, AdventureTaskContext context,
                                 EnemySpawn spawn, std::shared_ptr<List> list, int attempt);
  static engine::Task<> Retry(engine::Ref<AdventureEnemyGroup> self, std::shared_ptr<List> list, int attempt);
  void Add(npc::HumanBotUnit& unit, engine::Node& point);
  void ApplyHealth(npc::HumanBotUnit& unit) const;
  void HideSpawn(npc::HumanBotUnit& unit, const engine::Node& point) const;
  bool TryFindHiddenSpot(npc::HumanBotUnit& unit, engine::Vec3 point, const engine::Camera* camera,
                         engine::Vec3& spot) const;
  void Place(npc::HumanBotUnit& unit, engine::Vec3 position, const engine::Node& point) const;
  static bool IsReachable(npc::HumanBotUnit& unit, engine::Vec3 from, engine::Vec3 to);
  void TargetPlayer(npc::HumanBotUnit& unit) const;
  void SetProgress(Member& member) const;
  void RecoverStuck(Member& member);
  void OnReleased(npc::HumanBotUnit& unit);

  const AdventureTaskContext _context;
  const bool _withArrows, _targetPlayer;
  std::vector<Member> _members;
  int _attempt = 0, _pending = 0, _released = 0, _total = 0;
};

}  // namespace adventures
