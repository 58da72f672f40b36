#pragma once
// A group of spots (UnitData) on which units stand, with the rules for filling them. A static spawner finds the
// groups below its containers.

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace npc {

class SpawnGroupSettings;
class UnitBehaviour;
class UnitData;

// The rules of a group as a value: a copy of an asset's, or made up while the game runs.
struct DynamicGroupSettings {
  DynamicGroupSettings() = default;
  explicit DynamicGroupSettings(const SpawnGroupSettings& asset);

  float SpawnChance = 1;  // of each attempt, 0 to 1
  int MaxCount = 0;       // spots filled at once
  // Without one of these two, each spot gets its own unit and the variants don't count.
  bool Randomize = false;        // any of the variants
  bool SpawnNextUnused = false;  // one variant for the whole visit, the next one on the next visit
  bool SkipExists = false;       // an override leaves out the variants that the player owns
  std::vector<core::UnitSettings*> Variants;
  bool UseDayPeriod = false;
  core::DayPeriod DayPeriod = core::DayPeriod::Day;
};

class IGroup {
 public:
  virtual ~IGroup() = default;
  virtual const std::string& GetName() const = 0;  // unique: saves and overrides know the group by it
  virtual bool IsGroupActive() const = 0;
  virtual bool HasSettings() const = 0;
  virtual std::optional<DynamicGroupSettings> GetSettings() const = 0;
  virtual bool RetainStartingUnits() const = 0;
  virtual bool IsSingleSpawnMode() const = 0;
  virtual bool IsDebug() const = 0;
  virtual std::vector<UnitData*> GetUnits() const = 0;
  virtual engine::Vec3 GetPosition() const = 0;
  virtual engine::Quat GetRotation() const = 0;
  virtual std::vector<UnitBehaviour*> GetBehaviours() const = 0;
};

// Its spots and their behaviours lie on its node and below.
class UniversalSpawnGroup : public engine::Component, public IGroup {
 public:
  bool retainStartingUnits = false;  // units that stand there when the spawner starts may stay
  bool singleSpawnMode = false;
  SpawnGroupSettings* settings = nullptr;  // none: every spot is filled
  bool debug = false;

  const std::string& GetName() const override;
  bool IsGroupActive() const override { return IsActive(); }
  bool HasSettings() const override { return GetSettings().has_value(); }
  std::optional<DynamicGroupSettings> GetSettings() const override;
  bool RetainStartingUnits() const override { return retainStartingUnits; }
  bool IsSingleSpawnMode() const override { return singleSpawnMode; }
  bool IsDebug() const override { return debug; }
  std::vector<UnitData*> GetUnits() const override;
  engine::Vec3 GetPosition() const override;
  engine::Quat GetRotation() const override;
  std::vector<UnitBehaviour*> GetBehaviours() const override;
};

// The spot of a garage: its rules change with what the player keeps there.
class GarageSpawnGroup : public UniversalSpawnGroup {
 public:
  core::WorldId* garageId = nullptr;

  core::WorldId* GetGarageId() const { return garageId; }
  void SetDynamicGroupSettings(DynamicGroupSettings rules) { _dynamicSettings = std::move(rules); }
  // Null until they are set. After a change, have the spawner refresh its settings.
  DynamicGroupSettings* GetDynamicSettings() { return _dynamicSettings ? &*_dynamicSettings : nullptr; }
  std::optional<DynamicGroupSettings> GetSettings() const override {
    return _dynamicSettings ? _dynamicSettings : UniversalSpawnGroup::GetSettings();
  }

 private:
  std::optional<DynamicGroupSettings> _dynamicSettings;
};

}  // namespace npc
