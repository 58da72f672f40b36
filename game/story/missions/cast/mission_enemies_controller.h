#pragma once
// The people whom missions put in the player's way. They are kept by their mission's id, call each other for help,
// and go back to the pool once they are dead or no longer needed, and unseen.

#include <map>

#include "game/core/screens/subscriptions.h"
#include "game/core/time/coroutine_handler.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/story/missions/cast/mission_stage.h"

namespace scene {
class DynamicWorldUIHandler;
}

namespace story {

class MissionEnemiesController : public engine::Tracked {
 public:
  using Enemy = std::shared_ptr<npc::MissionEnemy>;

  MissionEnemiesController(const MissionStage& stage, core::ICoroutineHandler& coroutines,
                           npc::UnitManager<npc::HumanBotUnit>& npcManager,
                           scene::DynamicWorldUIHandler& worldUI);
  void AddListeners();
  void RemoveListeners();

  // Null when the mission was cancelled meanwhile, or the place is gone. He never appears before the player's eyes.
  engine::Task<Enemy> SpawnEnemyAsync(std::string missionId, const BotSpawnSettings& settings) {
    return Spawn(this, std::move(missionId), settings);
  }
  void CancelEnemies(const std::string& missionId);
  void AttackAlert(engine::Vec3 position, engine::Node* attacker);
  void SetSkullIcon(npc::MissionEnemy& enemy);
  std::vector<Enemy> GetEnemies() const;  // of all missions, until they are back in the pool
  // Needed by a running mission, whose step is not over with his death.
  bool IsFairGame(int unitId) const;

 private:
  static engine::Task<Enemy> Spawn(engine::Ref<MissionEnemiesController> self, std::string missionId,
                                   BotSpawnSettings settings);
  MissionSpawnData FindSpawnPose(const engine::Node& point) const;
  Enemy Enlist(const std::string& missionId, npc::HumanBotUnit& unit, const BotSpawnSettings& settings);
  static engine::Routine SendToPlace(Enemy enemy, engine::Ref<engine::Node> point, BotSpawnSettings settings);
  void ReleaseUnseen();
  void LeaveEvents(npc::MissionEnemy& enemy);
  void OnDamaged(npc::MissionEnemy& enemy);
  void Alert(engine::Vec3 position, engine::Node* attacker, const npc::MissionEnemy* but);

  const MissionStage& _stage;
  core::ICoroutineHandler& _coroutines;
  npc::UnitManager<npc::HumanBotUnit>& _npcManager;
  scene::DynamicWorldUIHandler& _worldUIHandler;
  npc::Releaser<npc::MissionEnemy> _releaser;
  std::map<std::string, npc::RoleList<npc::MissionEnemy>> _enemies;
  std::map<std::string, int> _spawnVersions;  // one more with each cancel
  core::Subscriptions _listening;
  bool _disposed = false;
};

}  // namespace story
