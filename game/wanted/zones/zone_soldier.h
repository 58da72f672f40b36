#pragma once
// One post of a guarded zone and the guard who mans it. ZoneSoldiers decides what he does; he knows how.
//
//   at his post -> warning -> at his post
//   at his post -> (climbs down) -> chasing -> returning -> (climbs up) -> at his post

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/npc/spawning/unit_manager.h"

namespace npc {
class HumanBotUnit;
}

namespace wanted {

struct ZoneSoldiersSettings;

class ZoneSoldier : public engine::Tracked {
 public:
  ZoneSoldier(engine::Node& post, bool isOnTower, const ZoneSoldiersSettings& settings,
              npc::UnitManager<npc::HumanBotUnit>& manager);

  engine::Event<engine::Node*> OnHurt;  // by whom; also by the blow that kills him
  engine::Event<> OnKilled;

  npc::HumanBotUnit* Unit() const { return _unit.Get(); }  // null while the post is empty
  engine::Vec3 Post() const;
  engine::Vec3 Home() const;  // on the ground
  engine::Node* Intruder() const { return _now.intruder.Get(); }
  bool IsSpawning() const { return _isSpawning; }
  bool IsAlive() const;
  bool IsClimbing() const { return _now.isClimbing; }
  bool IsWarning() const { return _now.isWarning; }
  bool IsChasing() const { return _now.isChasing; }
  bool IsChasingPlayer() const { return _now.isChasing && _now.intruder.IsEmpty(); }
  bool IsReturning() const { return _now.isReturning; }
  bool IsRunningHome() const { return _now.isRunningHome; }
  bool RaisesAlarm() const { return IsChasing() && !_now.wasKnockedOff && IsAlive(); }
  bool CanWarn() const;

  engine::Task<> Spawn(engine::CancellationToken cancellation);
  void Release();
  void UpdateFrame(float delta);

  // Orders, given again at every check.
  void ChasePlayer(engine::Node* player) { Chase(player, nullptr); }
  void ChaseIntruder(engine::Node& intruder) { Chase(&intruder, &intruder); }
  void Warn(engine::Node* player);
  void StopWarning();
  void ReturnHome(bool runs);
  void TryFinishReturning();

 private:
  struct Doing {
    bool isAtPost = false;  // held on his tower
    bool isWarning = false, isChasing = false, isReturning = false, isRunningHome = false;
    bool isClimbing = false, isClimbingDown = false, wasKnockedOff = false;
    engine::Ref<engine::Node> target, intruder;
    float climbProgress = 0;                         // 0 to 1
    float unreachableTime = 0, returnStillTime = 0;  // s
    engine::Vec3 returnLastPosition;
  };

  void Take(npc::HumanBotUnit& unit);
  void Forget();
  void OnReleased(npc::HumanBotUnit&) { Forget(); }
  void OnDamaged(int);
  void OnDied();
  void Chase(engine::Node* target, engine::Node* intruder);
  void CheckReach();
  void StartClimbing(bool down);
  void Climb(float delta);
  bool HasGotUpOnHisTower() const;
  void RegainPost();
  void TurnToTarget(float delta) const;
  void KeepWalkingHome();
  void Calm() const;

  const engine::Ref<engine::Node> _point;
  const bool _isOnTower;
  const ZoneSoldiersSettings& _settings;
  const engine::Ref<npc::UnitManager<npc::HumanBotUnit>> _manager;
  engine::Ref<npc::HumanBotUnit> _unit;
  engine::Vec3 _groundPoint;
  bool _isSpawning = false;
  Doing _now;
};

}  // namespace wanted
