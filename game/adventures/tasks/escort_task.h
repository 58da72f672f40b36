#pragma once
// Somebody waits for help among his guards. Freed, he follows the player to the camp, on foot or in his car.

#include <memory>

#include "game/adventures/enemies/adventure_enemy_group.h"

namespace adventures {

class EscortRide;

class EscortTask : public AdventureTask {
 public:
  static constexpr float ArrivalDistance = 8, BringSearchRadius = 4;    // metres
  static constexpr float BringBehindWalker = 2, BringBehindDriver = 5;  // metres
  static constexpr float LagTime = 3;                                   // seconds

  EscortTask(const EscortTaskSettings& settings, const AdventureTaskContext& context);
  ~EscortTask() override;

  const EscortTaskSettings& EscortSettings() const { return _settings; }
  bool IsFollowing() const { return _isFollowing; }
  npc::HumanBotUnit* Npc() const { return _npc.Get(); }
  std::string TargetPointId() const override {
    return _isFollowing ? _settings.CampPointId : _settings.TargetPointId;
  }
  void Start() override;
  void Stop() override;
  void UpdateFrame() override;
  // He lives on when the task stops. Null when he is gone.
  npc::HumanBotUnit* TakeNpc();

 private:
  void SpawnNpc();
  static engine::Task<> Spawn(engine::Ref<EscortTask> self, AdventureTaskContext context, int attempt);
  void Welcome(npc::HumanBotUnit& npc);
  void CreateArrow();
  void SetArrowShown(bool shown);
  void RemoveArrow();
  void TellOfGuards();
  void UpdateWaiting();
  void StartFollowing();
  void UpdateFollowing();
  void UpdateOnFoot();
  bool IsOnScreen() const;
  void BringToPlayer();
  void OnLeftVehicle();
  void Finish();

  const EscortTaskSettings& _settings;
  AdventureEnemyGroup _guards;
  engine::Ref<npc::HumanBotUnit> _npc;
  engine::Ref<engine::Node> _camp, _arrowHolder;
  std::unique_ptr<EscortRide> _ride;
  bool _isGuarded = false, _isFollowing = false, _isArrivedByVehicle = false, _isSpawning = false;
  int _attempt = 0;
  float _lagTime = 0;  // seconds
};

}  // namespace adventures
