#pragma once
// Turns crimes into stars, and the time that the police are near or have lost the trail into an arrest or an escape.

#include <functional>

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace npc {
class IRoleVictim;
}
namespace player {
class PlayerHandler;
}
namespace scene {
class PaycheckHandler;
}
namespace state {
class GameMachine;
class WantedState;
}  // namespace state

namespace wanted {

class PolicePursuitController;
class PoliceResourceController;
class WantedRulesProvider;
struct WantedRemoteConfig;
struct WantedRuntimeState;

// What the police look away from.
struct LicensedViolence {
  std::function<bool()> hasHunterOrder;                       // he may hunt prisoners
  std::function<bool()> isRampage;                            // he may do anything
  std::function<bool(const npc::IRoleVictim&)> isStoryEnemy;  // a fight that the story asks for
};

class WantedProgressionController : public engine::Tracked {
 public:
  static constexpr int RestrictedAreaWantedLevelIncrement = 2;

  struct Links {
    const WantedSettings& settings;
    const WantedRemoteConfig& config;
    WantedRuntimeState& state;
    WantedRulesProvider& rules;
    PoliceResourceController& resources;
    PolicePursuitController& pursuit;
    state::GameMachine& gameMachine;
    player::PlayerHandler& player;
    scene::PaycheckHandler& paycheck;
    state::EventMachine& events;
    LicensedViolence licence;
  };
  explicit WantedProgressionController(Links links);

  void UpdateLevel(int level);
  void RefreshRules();
  void ProcessVictim(npc::IRoleVictim& victim);
  void EnterRestrictedArea();

  // `now` is the game time.
  void UpdateArrestPercent(float now);
  void UpdateVanishPercent(float now);

 private:
  bool CanBeBlamed() const;
  bool IsCrime(const npc::IRoleVictim& victim) const;
  void ProcessCounters(const npc::IRoleVictim& victim);
  void RememberWhereHeIs();

  const Links _links;
  WantedRuntimeState& _runtimeState;
  state::GameMachine& _gameMachine;
  state::WantedState& _wantedState;
  int _wantedKills = 0;      // that began a pursuit
  int _killsScore = 0;       // of kills in quick succession
  int _totalLevelScore = 0;  // of all kills at this level
  float _lastKillTime = 0;
  float _lastPauseTime = 0;  // since when the arrest stands still; 0 while it goes on
};

}  // namespace wanted
