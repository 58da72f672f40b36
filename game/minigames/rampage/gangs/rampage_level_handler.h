#pragma once
// The level that is fought now: which gangsters, how strong, when the boss comes and what he leaves. Levels are listed
// once and played round after round, each round with more of them.

#include <vector>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/minigames/rampage/rampage_storage.h"
#include "game/state/storage/storage.h"

namespace skins {
struct SkinStorage;
}

namespace minigames {

// Totals of the current level.
struct RampageEnterData {
  int TotalUnitsCount = 0;     // with the boss
  int TotalUnitsHealths = 0;   // the whole bar
  int BossTriggerHealths = 0;  // the boss comes when so much damage is done
};

class RampageLevelHandler : public engine::Tracked {
 public:
  static constexpr int CountBossInLevel = 1, MaxMoney = 1000, MaxUnits = 20;

  RampageLevelHandler(const RampageSettings& settings, state::Storage<RampageStorage>& storage,
                      const state::Storage<skins::SkinStorage>& skins);

  RampageLevel CurrentLevel;
  int CurrentLevelNumber = 0;

  // From the stored level and the rules of now. False: switched off, or a name is wrong.
  bool TryInitCurrentLevel();
  const RampageEnterData& GetEnterData();
  void ClearData();
  void RaiseLevel();          // he has won; the storage is written
  int64_t LevelUnlockTime();  // Unix seconds

  // What the boss of a level leaves: null when he owns the outfit.
  shop::GiftPickupItem* GetGift(int levelNumber) const;
  shop::GiftPickupItem* GetFallbackMoneyGift(int levelNumber) const;
  int GetMoneyTotal(int levelNumber) const;  // without a limit
  bool HasLevelsLooped() const;
  std::vector<core::UnitSettings*> GetBossesSettings() const;
  bool CheckIsRampageSkin(const shop::GiftDayItem& gift) const {
    return _settings.SkinsCatalog->Contains(&gift);
  }

  const std::vector<RampageUnit>& StartUnits() const { return _startUnits; }
  int TotalUnitsCount() const { return _totals.TotalUnitsCount; }
  int TotalHealths() const { return _totals.TotalUnitsHealths; }
  int BossTriggerHealths() const { return _totals.BossTriggerHealths; }
  int LevelStartIntervalSeconds() const;
  bool IsFirstLevel() const { return CurrentLevelNumber == 1; }
  float BotDamageMultiplier() const { return IsFirstLevel() ? FirstLevelOverride().damageMultiplier : 1; }
  RampageFirstLevelData FirstLevelOverride() const;

  void SetProgress(int damage) { _currentProgress = damage; }
  int GetCurrentProgress() const { return _currentProgress; }
  int GetCurrentProgressInPercentages() const;
  int GetRemainingProgressInPercentages() const;

 private:
  static const RampageRemoteConfig& Rules();
  static size_t IndexOf(int levelNumber);
  static float CycleFactor(int levelNumber);
  core::UnitSettings* BossOf(const RampageRemoteLevel& level) const;
  shop::GiftPickupItem* MoneyGift(int levelNumber) const;

  const RampageSettings& _settings;
  state::Storage<RampageStorage>& _storage;
  const state::Storage<skins::SkinStorage>& _skins;
  std::vector<RampageUnit> _startUnits;
  RampageEnterData _totals;
  int _currentProgress = 0;
};

}  // namespace minigames
