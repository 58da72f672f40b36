#include "game/minigames/rampage/gangs/rampage_level_handler.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/time/deadline.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/characters/skin_storage.h"

namespace minigames {

using shop::GiftPickupItem;
using Self = RampageLevelHandler;

Self::RampageLevelHandler(const RampageSettings& settings, state::Storage<RampageStorage>& storage,
                          const state::Storage<skins::SkinStorage>& skins)
    : _settings(settings), _storage(storage), _skins(skins) {}

const RampageRemoteConfig& Self::Rules() { return core::ConfigProvider::Config->RampageConfig; }
size_t Self::IndexOf(int levelNumber) { return size_t(std::max(levelNumber, 1) - 1) % Rules().levels.size(); }

// In float: 1.4 times 5 gangsters are 7.
float Self::CycleFactor(int levelNumber) {
  return std::max(1.0f, float(levelNumber / int(Rules().levels.size())) * Rules().multiplier);
}

core::UnitSettings* Self::BossOf(const RampageRemoteLevel& level) const {
  return _settings.BossCatalog->GetByName(level.boss.unit);
}

bool Self::TryInitCurrentLevel() {
  const RampageRemoteConfig& rules = Rules();
  if (!rules.enabled || rules.levels.empty()) return false;
  CurrentLevelNumber = _storage.GetData().level;
  const RampageRemoteLevel& level = rules.levels[IndexOf(CurrentLevelNumber)];
  CurrentLevel = {};
  CurrentLevel.boss = {BossOf(level), level.boss.trigger,
                       IsFirstLevel() ? FirstLevelOverride().bossHealth : level.boss.healths};
  CurrentLevel.reward = {_settings.SkinsCatalog->GetByName(level.reward.skin), MoneyGift(CurrentLevelNumber)};
  for (const RampageRemoteUnit& unit : level.units) {
    core::UnitSettings* kind = _settings.GangstersCatalog->GetByName(unit.unit);
    if (!kind) return false;
    const int count = std::min(MaxUnits, int(CycleFactor(CurrentLevelNumber) * float(unit.totalCount)));
    CurrentLevel.units.push_back(
        {kind, count, unit.startCount, IsFirstLevel() ? FirstLevelOverride().gangsterHealth : unit.healths});
  }
  if (!CurrentLevel.boss.unit || !CurrentLevel.reward.skin) return false;

  _totals = {CountBossInLevel, CurrentLevel.boss.healths, 0};
  _startUnits = CurrentLevel.units;
  for (RampageUnit& unit : CurrentLevel.units) {
    _totals.TotalUnitsCount += unit.totalCount;
    _totals.TotalUnitsHealths += unit.totalCount * unit.healths;
    --unit.totalCount;  // one of each stands in the glow
  }
  _totals.BossTriggerHealths = int(float(CurrentLevel.boss.trigger) / 100 * float(_totals.TotalUnitsHealths));
  return true;
}

const RampageEnterData& Self::GetEnterData() { return _totals; }

void Self::ClearData() {
  _totals = {};
  _currentProgress = 0;
}

void Self::RaiseLevel() {
  RampageStorage& stored = _storage.GetData();
  ++stored.level;
  stored.attemptNumber = 0;
  stored.nextLevelUnlockTime = engine::TheClock().UnixSeconds() + LevelStartIntervalSeconds();
  _storage.Flush();
}

int64_t Self::LevelUnlockTime() {
  int64_t& time = _storage.GetData().nextLevelUnlockTime;
  if (core::MendDeadline(time, engine::TheClock().UnixSeconds(), LevelStartIntervalSeconds()))
    _storage.RequestFlush();
  return time;
}

// --- rewards ---

GiftPickupItem* Self::GetGift(int levelNumber) const {
  if (Rules().levels.empty()) return nullptr;
  GiftPickupItem* pickup =
      _settings.SkinsCatalog->GetByName(Rules().levels[IndexOf(levelNumber)].reward.skin);
  if (!pickup || !pickup->gift) return nullptr;
  for (const shop::DayContent& content : pickup->gift->items) {
    const auto* piece = dynamic_cast<const skins::SkinElement*>(content.item);
    if (piece) return _skins.GetData().HasSkin(piece->ID()) ? nullptr : pickup;
  }
  return nullptr;
}

GiftPickupItem* Self::MoneyGift(int levelNumber) const {
  const std::vector<RampageLevel>& levels = _settings.Data->Levels;
  if (levels.empty() || Rules().levels.empty()) return nullptr;
  const size_t index = IndexOf(levelNumber);
  GiftPickupItem* pickup = levels[std::min(index, levels.size() - 1)].reward.money;
  if (!pickup || !pickup->gift) return nullptr;
  pickup->gift->SetMoneyValue(std::min(MaxMoney, GetMoneyTotal(levelNumber)));
  return pickup;
}
GiftPickupItem* Self::GetFallbackMoneyGift(int levelNumber) const { return MoneyGift(levelNumber); }

int Self::GetMoneyTotal(int levelNumber) const {
  return int(CycleFactor(levelNumber)) * Rules().levels[IndexOf(levelNumber)].reward.money;
}

bool Self::HasLevelsLooped() const { return int(Rules().levels.size()) < CurrentLevelNumber; }

std::vector<core::UnitSettings*> Self::GetBossesSettings() const {
  std::vector<core::UnitSettings*> bosses;
  for (const RampageRemoteLevel& level : Rules().levels) bosses.push_back(BossOf(level));
  return bosses;
}

// --- the first level, and progress ---

int Self::LevelStartIntervalSeconds() const {
  const int seconds = Rules().levelStartIntervalSeconds;
  return seconds >= 1 ? seconds : _settings.Data->LevelStartIntervalSeconds;
}

RampageFirstLevelData Self::FirstLevelOverride() const {
  const RampageFirstLevelData &rules = Rules().firstLevel, &usual = _settings.Data->FirstLevel;
  return {rules.gangsterHealth >= 1 ? rules.gangsterHealth : usual.gangsterHealth,
          rules.bossHealth >= 1 ? rules.bossHealth : usual.bossHealth,
          rules.damageMultiplier > 0 ? rules.damageMultiplier : usual.damageMultiplier};
}

int Self::GetCurrentProgressInPercentages() const {
  return TotalHealths() > 0 ? int(float(_currentProgress) / float(TotalHealths()) * 100) : 0;
}
int Self::GetRemainingProgressInPercentages() const {
  return TotalHealths() > 0 ? int(float(TotalHealths() - _currentProgress) / float(TotalHealths()) * 100) : 0;
}

}  // namespace minigames
