#include "game/story/missions/cast/mission_enemies_controller.h"

#include "game/core/base/tags_layers.h"
#include "game/map/targets/map_entity.h"
#include "game/npc/ai/npc_ai_bones.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/markers/view.h"
#include "game/scene/screens/dynamic_world_ui_handler.h"
#include "game/story/missions/cast/remarks.h"
#include "game/story/missions/missions_service_data.h"

namespace story {

using Controller = MissionEnemiesController;
using engine::Node;
using engine::Ref;
using engine::Vec3;
using npc::HumanBotUnit;
using npc::MissionEnemy;

Controller::MissionEnemiesController(const MissionStage& stage, core::ICoroutineHandler& coroutines,
                                     npc::UnitManager<HumanBotUnit>& npcManager,
                                     scene::DynamicWorldUIHandler& worldUI)
    : _stage(stage),
      _coroutines(coroutines),
      _npcManager(npcManager),
      _worldUIHandler(worldUI),
      _releaser(stage.data.enemiesReleaseSettings) {}

void Controller::AddListeners() {
  _disposed = false;
  _listening.Add(_stage.updateLoop, this, &Controller::ReleaseUnseen);
}

void Controller::RemoveListeners() {
  _disposed = true;
  _listening.Clear();
}

// --- coming ---

engine::Task<Controller::Enemy> Controller::Spawn(Ref<Controller> self, std::string missionId,
                                                  BotSpawnSettings settings) {
  if (self->_disposed) co_return nullptr;
  int version = self->_spawnVersions[missionId];
  Ref<Node> point = self->_stage.points.GetPoint(settings.placeId);
  if (!point) co_return nullptr;
  MissionSpawnData pose = self->FindSpawnPose(*point);
  HumanBotUnit* unit = co_await self->_npcManager.PoolAsync(settings.npc, pose.Position, pose.Rotation);
  if (!self) co_return nullptr;
  if (self->_disposed || !point || version != self->_spawnVersions[missionId]) {
    self->_npcManager.Release(unit);
    co_return nullptr;
  }
  Enemy enemy = self->Enlist(missionId, *unit, settings);
  self->_coroutines.StartCoroutine(SendToPlace(enemy, point, settings));
  co_return enemy;
}

MissionSpawnData Controller::FindSpawnPose(const Node& point) const {
  MissionSpawnData there{point.Position(), point.Rotation()};
  const Node& camera = *_stage.player.GetCameraTransform();
  float back = _stage.data.minPlayerBackDistance;
  // At the height of his chest: a line to his feet would end in the ground and count as blocked.
  bool isSeen = scene::View::IsTargetInView(camera.Position(), camera.Forward(), there.Position,
                                            _stage.data.minPlayerFrontDistance, back) &&
                !scene::View::IsViewBlocked(camera.Position(), there.Position + Vec3::Up(),
                                            core::TagsLayers::GetEyeContactObstaclesLayers());
  return isSeen ? _stage.FindPoseBehindPlayer(back, back * 0.2f, there.Position).value_or(there) : there;
}

Controller::Enemy Controller::Enlist(const std::string& missionId, HumanBotUnit& unit,
                                     const BotSpawnSettings& settings) {
  auto& enemies = _enemies[missionId];
  unit.LockRelease();
  unit.SetStartingHealth(settings.health);
  auto enemy = std::make_shared<MissionEnemy>(int(enemies.size()), unit, &_worldUIHandler.PoolHealthSlider());
  enemy->SetBehavior(settings.behavior);
  enemy->SetConfidence(settings.confidence);
  npc::NpcAiBones::GetHead(unit.Brain()->Animator(), [role = Ref<MissionEnemy>(*enemy)](Node& head) {
    if (role) role->SetBotHead(&head);
  });
  GiveRemarks(*unit.Brain(), settings.npc);
  enemies.push_back(enemy);
  enemy->AddListeners();
  enemy->OnDeadEvent.Add(this, &Controller::LeaveEvents);
  enemy->OnDamagedEvent.Add(this, &Controller::OnDamaged);
  return enemy;
}

engine::Routine Controller::SendToPlace(Enemy enemy, Ref<Node> point, BotSpawnSettings settings) {
  Ref<HumanBotUnit> unit = enemy->ConcreteUnit();
  while (unit && unit->Model() && unit->IsSpawned() && !unit->IsInitialized()) co_yield engine::Wait::Frame();
  if (point && unit && unit->Model() && unit->IsSpawned() && !enemy->CanRelease()) {
    enemy->Init(*point, settings.wanderType, settings.waypointType);
  }
}

// Also on the map: the last one may stand behind a house.
void Controller::SetSkullIcon(MissionEnemy& enemy) {
  enemy.SetIcon(_stage.items.PoolIcon(MissionIconType::Skull), _stage.data.headEnemyOffset);
  Node& body = *enemy.ConcreteUnit()->Model();
  if (!body.GetComponent<map::MapEntityVisibility>()) map::AddMapEntity(body, "map/icons/enemy");
  enemy.ShowOnMap();
}

std::vector<Controller::Enemy> Controller::GetEnemies() const {
  std::vector<Enemy> all;
  for (const auto& [missionId, enemies] : _enemies) all.insert(all.end(), enemies.begin(), enemies.end());
  return all;
}

bool Controller::IsFairGame(int unitId) const {
  bool isNeeded = false, endsFight = false, areOthersLeft = false;
  for (const Enemy& enemy : GetEnemies()) {
    if (enemy->GetUnitID() != unitId) {
      areOthersLeft |= enemy->EndsFight && !enemy->CanRelease();
    } else if (enemy->GetState() == npc::MissionEnemyState::Active) {
      isNeeded = true;
      endsFight = enemy->EndsFight;
    }
  }
  return isNeeded && (!endsFight || areOthersLeft);
}

// --- going ---

void Controller::CancelEnemies(const std::string& missionId) {
  ++_spawnVersions[missionId];
  auto found = _enemies.find(missionId);
  if (found == _enemies.end()) return;
  for (const Enemy& enemy : found->second) {
    if (enemy->CanRelease()) continue;
    enemy->ConcreteUnit()->SetWanderDynamic();
    enemy->SetState(npc::MissionEnemyState::Unused);
    enemy->UnsetIcon();  // or he would pass for a target of the next try
    enemy->HideOnMap();
  }
}

void Controller::ReleaseUnseen() {
  for (auto& [missionId, enemies] : _enemies) {
    _releaser.TryRelease(enemies, _stage.player.GetCameraTransform(), [this](MissionEnemy& enemy) {
      LeaveEvents(enemy);
      if (HumanBotUnit* unit = enemy.ConcreteUnit()) {
        unit->UnlockRelease();
        _npcManager.Release(unit);
      }
    });
  }
  std::erase_if(_enemies, [](const auto& entry) { return entry.second.empty(); });
}

void Controller::LeaveEvents(MissionEnemy& enemy) {
  if (enemy.ConcreteUnit()) enemy.HideOnMap();
  enemy.RemoveListeners();
  enemy.OnDeadEvent.Remove(this, &Controller::LeaveEvents);
  enemy.OnDamagedEvent.Remove(this, &Controller::OnDamaged);
}

// --- alarm ---

void Controller::OnDamaged(MissionEnemy& enemy) {
  Alert(enemy.GetPosition(), enemy.ConcreteUnit()->Brain()->LastAttacker(), &enemy);
}

void Controller::AttackAlert(Vec3 position, Node* attacker) { Alert(position, attacker, nullptr); }

void Controller::Alert(Vec3 position, Node* attacker, const MissionEnemy* but) {
  if (!attacker) return;
  for (const Enemy& enemy : GetEnemies()) {
    HumanBotUnit* unit = enemy->ConcreteUnit();
    if (enemy.get() == but || !unit || !unit->IsActive() || unit->CurrentTarget()) continue;
    if (Vec3::Distance(unit->Position(), position) > _stage.data.enemiesAlertDistance) continue;
    if (unit->Brain()->confidence == npc::Confidence::Coward) {
      unit->FleeFromTarget(attacker);
    } else {
      unit->SetBehaviour(npc::Behaviour::Aggressive);
      unit->OverrideCombatTarget(attacker);
    }
  }
}

}  // namespace story
