#pragma once
// Fights. They count as started, and their countdown begins, once every enemy is there.

#include "game/story/missions/abstract_mission.h"
#include "game/story/missions/places/mission_item_pools.h"

namespace story {

class MissionCharacter;

class MissionKillingData : public AbstractMissionData {
 public:
  std::vector<BotSpawnSettings> killingTargets;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

class MissionHostageData : public AbstractMissionData {
 public:
  core::WordIDs rescueTitle = core::kEmptyWord;  // once the guards are down
  MissionCharacterId hostageCharacter = MissionCharacterId::Trainer;
  float hostageFollowDistance = 10;  // metres from the player at which he begins to follow
  float hostageRescueDistance = 15;  // metres from the destination at which he is safe
  int startEmotionId = 0, destinationEmotionId = 0;
  core::WorldId* hostageStartPointId = nullptr;
  core::WorldId* hostageDestinationPointId = nullptr;
  std::vector<BotSpawnSettings> hostageGuards;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Brings enemies with a skull over their heads, and counts the dead.
class MissionFight : public MissionBase {
 protected:
  virtual const std::vector<BotSpawnSettings>& Enemies() const = 0;
  virtual void OnAllSpawned() {}
  virtual void OnEnemyDead() = 0;
  virtual bool IsOverWithThem() const = 0;  // nothing is left to do once they are dead
  bool AreAllDead() const { return _deadCount == int(Enemies().size()); }
  void CleanUp() override;

  int _deadCount = 0;

 private:
  bool HasAsyncStart() const final { return true; }
  void StartMission() final { FailIfLost(Load(this)); }
  static engine::Task<> Load(engine::Ref<MissionFight> self);
};

// Defeat them all.
class MissionKilling : public AbstractMission<MissionKillingData, MissionFight> {
  std::string GetTitle() const override { return GetTitleWithCounter(_deadCount, Enemies().size()); }
  const std::vector<BotSpawnSettings>& Enemies() const override { return Data().killingTargets; }
  bool IsOverWithThem() const override { return true; }
  void OnEnemyDead() override;
};

// Defeat the guards, fetch the hostage, and bring him home on foot or in a car.
class MissionHostage : public AbstractMission<MissionHostageData, MissionFight> {
  enum class Phase { None, Guarded, Waiting, Following };

  std::string GetTitle() const override;
  const std::vector<BotSpawnSettings>& Enemies() const override { return Data().hostageGuards; }
  bool IsOverWithThem() const override { return false; }
  void OnAllSpawned() override;
  void OnEnemyDead() override;
  void CleanUp() override;
  void Tick();
  void TryBoard();
  MissionCharacter& Hostage() const;

  Phase _phase = Phase::None;
  bool _isRescue = false;  // the guards are down
  engine::Ref<MissionItemPools::Particle> _checkpoint;
};

}  // namespace story
