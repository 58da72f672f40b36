#pragma once
// What the police's controllers use of the scene, and the names by which they hand units to each other.

#include <memory>

#include "game/npc/roles/police_roles.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/traffic/path_handler.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene

namespace wanted {

using Officer = std::shared_ptr<npc::PolicePedestrian>;
using Rider = std::shared_ptr<npc::PoliceRider>;
using npc::PoliceTargetMode;

struct PoliceWorld {
  core::ICoroutineHandler& coroutines;
  player::PlayerHandler& player;
  npc::PathHandler& paths;
  npc::UnitManager<npc::HumanBotUnit>& officers;
  npc::UnitManager<npc::HumanActorUnit>& actors;
  npc::UnitManager<npc::CarUnit>& cars;
  scene::DamageHandler& damage;
  scene::EffectsHandler& effects;

  engine::Vec3 PlayerPosition() const;  // his own, or his vehicle's
};

// For the radar, once the unit is shown there. A unit keeps its first icon, also in the pool.
void GiveMapIcon(engine::Node& unit, const char* icon = "map/icons/police");

// How the police keep to their lane.
npc::WaypointSettings LaneOf(const WantedSettings& settings);

// Where somebody who came from `from` and finds nobody at `lastSeen` guesses that the player has gone: on, or aside.
engine::Vec3 GuessWhereHeWent(engine::Vec3 from, engine::Vec3 forward, engine::Vec3 lastSeen);

inline bool IsSamePlace(engine::Vec3 a, engine::Vec3 b) { return (a - b).SqrLength() < 1e-10f; }

// True about once in `period`, for a caller that passes the time since its last call.
class Every {
 public:
  bool IsDue(float period, float delta) {
    const bool isDue = _left <= 0;
    _left = isDue ? period : _left - delta;
    return isDue;
  }

 private:
  float _left = 0;
};

}  // namespace wanted
