#pragma once
// The guards of one zone. They warn a player who comes near, chase one who comes in or attacks them, and go back to
// their posts afterwards. Others who walk in are chased even when the player owns the zone.

#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "game/wanted/zones/zone_soldier.h"
#include "game/wanted/zones/zone_step.h"

namespace player {
class PlayerHandler;
}

namespace wanted {

class ZoneView;

class ZoneSoldiers : public engine::Tracked {
 public:
  using Bots = std::vector<engine::Node*>;  // the living people who go about by their own will

  ZoneSoldiers(ZoneView& view, const ZoneSoldiersSettings& settings,
               npc::UnitManager<npc::HumanBotUnit>& manager, player::PlayerHandler& player,
               std::function<bool()> isOwned, std::function<Bots()> getBots);
  void AddListeners();
  void RemoveListeners();  // the guards go
  void UpdateFrame();

  engine::Event<const ZoneStepData&> OnStepEvent;

  const std::vector<std::unique_ptr<ZoneSoldier>>& Soldiers() const { return _soldiers; }  // the towers' last

 private:
  // How things stand at one check.
  struct Situation {
    engine::Vec3 player;
    float playerDistance = 0;  // from the zone
    bool isOwned = false, isPlayerDown = false, isAttacked = false;
    Bots bots, intruders;
    std::vector<ZoneSoldier*> warning;
  };

  void AddPosts(const engine::Node* parent, bool areTowers, npc::UnitManager<npc::HumanBotUnit>& manager);
  void Check(engine::Vec3 player);
  Situation Look(engine::Vec3 player) const;
  std::vector<ZoneSoldier*> ChooseWarning(const Situation& now) const;
  void Process(ZoneSoldier& soldier, const Situation& now);
  void Command(ZoneSoldier& soldier, const Situation& now) const;
  bool ShouldChasePlayer(const ZoneSoldier& soldier, const Situation& now) const;
  engine::Node* PickIntruder(const ZoneSoldier& soldier, const Situation& now) const;
  void Report(const Situation& now);
  void ExtendAttack();
  void OnSoldierHurt(engine::Node* attacker);
  void OnSoldierKilled() { _killedInChase += _wasChasingPlayer; }
  void OnPlayerDead();
  void OnPlayerTeleported(engine::Vec3) { _isPlayerDown = false; }

  const engine::Ref<ZoneView> _view;
  const ZoneSoldiersSettings& _settings;
  player::PlayerHandler& _player;
  const std::function<bool()> _isOwned;
  const std::function<Bots()> _getBots;
  std::vector<std::unique_ptr<ZoneSoldier>> _soldiers;
  engine::CancellationSource _spawnToken;
  float _nextCheckTime = 0, _attackedUntilTime = -std::numeric_limits<float>::infinity();
  bool _isPlayerDown = false;
  // What was reported last.
  bool _wasWarning = false, _wasAlarm = false, _wasChasingPlayer = false;
  float _chaseStartTime = 0;
  int _killedInChase = 0;
};

}  // namespace wanted
