#pragma once
// What a daily quest may ask for. QuestTrackerFactory has a tracker for each kind, which counts the deeds.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace passes {

class BaseQuestRule : public engine::Asset {
 public:
  core::WordIDs title = core::kEmptyWord;  // {0} is the target
  core::WordIDs description = core::kEmptyWord;
  core::SpriteReference icon;
  std::string ruleId;                   // stays: saves hold it
  std::vector<int> overrideVariations;  // targets, in place of those of its kind
  core::QuestDifficulty difficulty = core::QuestDifficulty::Easy;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class QuestDistanceRule : public BaseQuestRule {};
class QuestEarnTokenRule : public BaseQuestRule {};
class QuestEnterGameRule : public BaseQuestRule {};
class QuestEventActionRule : public BaseQuestRule {};
class QuestHealthUpRule : public BaseQuestRule {};
class QuestLootBoxRule : public BaseQuestRule {};
class QuestMasterRule : public BaseQuestRule {};
class QuestMemeRule : public BaseQuestRule {};
class QuestMissionCountRule : public BaseQuestRule {};
class QuestPumpkinRule : public BaseQuestRule {};
class QuestSpendCashRule : public BaseQuestRule {};
class QuestStuntCountRule : public BaseQuestRule {};
class QuestStuntScoreRule : public BaseQuestRule {};
class QuestWatchAdRule : public BaseQuestRule {};

class QuestCashRule : public BaseQuestRule {
 public:
  core::MiniGameType miniGame = core::MiniGameType::None;  // earned by this job
  bool onStunt = false, onDrop = false;
  bool HasMiniGameCondition() const { return miniGame != core::MiniGameType::None; }
  void Fields(engine::Archive& a) override;
};

class QuestDestroyRule : public BaseQuestRule {
 public:
  std::string destructibleTag;  // a kind of prop
  bool useVehicle = false;
  state::ItemObject* weapon = nullptr;
  bool HasWeaponCondition() const { return weapon; }
  void Fields(engine::Archive& a) override;
};

ENGINE_ENUM(QuestGameState, Arrested, Killed);
class QuestGetStateRule : public BaseQuestRule {
 public:
  QuestGameState gameState = QuestGameState::Arrested;
  void Fields(engine::Archive& a) override;
};

class QuestKillerRule : public BaseQuestRule {
 public:
  core::UnitType unitType = core::UnitType::Civilian;
  bool useUnitType = false;
  core::UnitCategory unitCategory = core::UnitCategory::Human;
  bool useUnitCategory = false;
  bool useVehicle = false;
  state::ItemObject* weapon = nullptr;
  std::vector<state::ItemObject*> extraWeapons;  // count like it
  core::WorldId* group = nullptr;                // a gang that waits at its place
  core::WeaponCategory weaponCategory = core::WeaponCategory::None;
  bool HasWeaponCondition() const { return weapon; }
  bool HasWeaponCategoryCondition() const { return weaponCategory != core::WeaponCategory::None; }
  bool HasGroup() const { return group; }
  void Fields(engine::Archive& a) override;
};

class QuestMiniGameOrderRule : public BaseQuestRule {
 public:
  core::MiniGameType miniGame = core::MiniGameType::Kitchen;  // Any: every job
  void Fields(engine::Archive& a) override;
};

ENGINE_ENUM(GameActivity, Any, Wanted, Taxi, Hunter, Kitchen, Ambulance);
class QuestPlayTimeRule : public BaseQuestRule {
 public:
  GameActivity gameState = GameActivity::Any;
  core::SpriteReference iconExtra;
  core::MiniGameType GetMiniGameType() const;
  void Fields(engine::Archive& a) override;
};

class QuestPositionRule : public BaseQuestRule {
 public:
  int height = 0;  // metres
  void Fields(engine::Archive& a) override;
};

class QuestStarsRule : public BaseQuestRule {
 public:
  int stars = 0;
  void Fields(engine::Archive& a) override;
};
class QuestWantedAchieveStarsRule : public QuestStarsRule {};
class QuestWantedStarsRule : public QuestStarsRule {};

}  // namespace passes
