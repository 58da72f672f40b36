// Who falls on an island chooses: on from the camp, or away.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/boss/adventure_boss_fight.h"
#include "game/adventures/guide/adventure_defeat_screen.h"
#include "game/core/text/ln.h"
#include "game/player/player_handler.h"
#include "game/state/modes/player_machine.h"

namespace adventures {

using core::Ln;
using engine::Node;
using engine::Vec3;

// Takes the death over only when he fell inside a running adventure that is not yet won; on false
// it is left to the caller. On true the defeat screen is up, and the respawn waits until one of
// its choices calls RespawnAt.
bool AdventureHandler::TryHandleDeath() {
  if (!_active || GetStage(*_active) == AdventureStage::Won || !_active->Contains(PlayerPosition()))
    return false;
  _bossFight->OnPlayerDied();
  bool isAtBoss = GetStage(*_active) == AdventureStage::Boss;
  // Both choices keep this reference of their own, as _active may have changed by the time one is
  // made.
  engine::Ref<BiomeRoot> biome = _active;
  _links.defeatScreen.Show(
      Ln::Get(_config.DefeatTitle), Ln::Get(isAtBoss ? _config.RetryBossButton : _config.ContinueButton),
      Ln::Get(_config.ExitBiomeButton), [this, biome] { RespawnAt(FindContinuePoint(*biome), false); },
      [this, biome] { RespawnAt(biome->GetPoint(BiomePoints::WorldExit), true); });
  return true;
}

void AdventureHandler::CompleteDefeat() { _links.defeatScreen.ChooseDefault(); }

// The running task's point comes first, or the boss's once the tasks are done. An empty id or a
// point the biome lacks falls back to the nearest open camp.
Node* AdventureHandler::FindContinuePoint(BiomeRoot& biome) const {
  std::string id;
  if (_active == &biome) {
    if (_task)
      id = _task->Settings().RespawnPointId;
    else if (GetStage(biome) == AdventureStage::Boss)
      id = biome.Settings->Boss.respawnPointId;
  }
  Node* point = id.empty() ? nullptr : biome.GetPoint(id);
  return point ? point : FindOpenCamp(biome);
}

Node* AdventureHandler::FindOpenCamp(const BiomeRoot& biome) const {
  Node* nearest = nullptr;
  float least = 0;
  for (const BiomeCampSettings& camp : biome.Settings->Camps) {
    bool isOpen = camp.openedByTaskId.empty() ||
                  _links.provider.IsTaskCompleted(biome.Settings->Id, camp.openedByTaskId);
    Node* point = isOpen ? biome.GetPoint(camp.pointId) : nullptr;
    float distance = point ? Vec3::Distance(point->Position(), PlayerPosition()) : 0;
    // With open camps at 40, 25 and 25 metres the second is kept, as an equal distance does not
    // replace it.
    if (point && (!nearest || distance < least)) nearest = point, least = distance;
  }
  return nearest ? nearest : biome.GetPoint(BiomePoints::WorldExit);
}

// A point that is missing leaves him where he is.
void AdventureHandler::RespawnAt(Node* point, bool exits) {
  _respawnPoint = point ? point : _links.playerHandler.GetMovingTransform();
  _exitAfterRespawn = exits;
  _links.playerHandler.EnableRespawn();
  _links.playerMachine.KilledRespawn(state::LeaveState::Payment);
}

void AdventureHandler::CompleteRespawn() {
  // The point is cleared as it is taken, so IsRespawning is already false when Exit or the restart
  // runs.
  if (engine::Ref<Node> point = std::exchange(_respawnPoint, {})) TeleportTo(*point);
  if (_exitAfterRespawn) return Exit(AdventureExitReason::Defeat);
  RestartTask();
  _links.playerHandler.SetImmortal(true);
  _protectionUntil = engine::TheClock().Time() + _config.RespawnProtectionSeconds;
}

void AdventureHandler::EndProtection() {
  // Both the clock and his first shot lead here; the exchange lets only the first of them lift the
  // immortality.
  if (std::exchange(_protectionUntil, 0.0f) > 0) _links.playerHandler.SetImmortal(false);
}

void AdventureHandler::TeleportTo(const Node& point) {
  Vec3 position = point.Position();
  // His place is the middle of his body.
  const Node* player = _links.playerHandler.GetMovingTransform();
  // A capsule 2 high at scale 1 with a skin of 0.08 is set 1 + 0.08 + 0.1 = 1.18 metres above the
  // point.
  if (const auto* body = player->GetComponent<engine::CharacterCapsule>())
    position.y += body->Height() / 2 * player->Scale().y + body->skinWidth + TeleportClearance;
  _links.playerHandler.PlayerTeleport(position, point.Rotation());
}

}  // namespace adventures
