#pragma once
// The services of the scene that missions work with. The handler makes one, and it outlives every mission.

#include "game/core/base/forward.h"

namespace core {
struct MissionsConfig;
}
namespace map {
class MissionArrowModule;
}
namespace minigames {
class MiniGameMachine;
}
namespace player {
class PlayerHandler;
}
namespace profile {
class MemesProvider;
}
namespace scene {
class EffectsHandler;
class GamePlayHandler;
}  // namespace scene
namespace state {
class EventMachine;
class GameMachine;
class InventoryObject;
class PlayerMachine;
}  // namespace state

namespace story {

class MissionCharacterController;
class MissionEnemiesController;
class MissionFactory;
class MissionInventoryController;
class MissionItemPools;
class MissionVehiclesController;
class MissionsHandler;
class MissionsPoints;

struct MissionContext {
  scene::GamePlayHandler& GameManager;
  state::GameMachine& GameCore;
  state::PlayerMachine& PlayerCore;
  state::EventMachine& EventCore;
  minigames::MiniGameMachine* MiniGameCore;  // null in a scene without jobs
  MissionsHandler& MissionsManager;
  const ::story::MissionFactory& MissionFactory;
  state::InventoryObject& InventoryObject;
  const MissionsPoints& MapPoints;
  MissionCharacterController& CharacterController;
  MissionEnemiesController& EnemiesController;
  MissionVehiclesController& VehiclesController;
  ::story::MissionInventoryController& MissionInventoryController;
  profile::MemesProvider& MemesService;
  MissionItemPools& ItemsPool;
  map::MissionArrowModule& ArrowManager;
  scene::EffectsHandler& EffectsManager;
  player::PlayerHandler& PlayerManager;
  const core::MissionsConfig& Config;
};

}  // namespace story
