#pragma once

#include <optional>
#include <string>

#include "engine/async/task.h"
#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/catalogues/spawn_volume.h"

namespace core {

// One kind of pedestrian, vehicle, pet, robot or monster.
class UnitSettings : public engine::Asset {
 public:
  int id = 0;                      // stays for ever: saves hold it
  TemplateReference unitTemplate;  // "template" in the content files: ready from the start
  TemplateReference templateRef;   // loaded when it is needed
  ::core::UnitType unitType = ::core::UnitType::Civilian;
  ::core::UnitCategory unitCategory = ::core::UnitCategory::Human;
  float nominalSpeedMps = 0;  // metres per second
  bool isSpecializedVehicle = false;
  ProfileLevelingUnlockableFeature featureRequired =
      ProfileLevelingUnlockableFeature::None;  // locked without it
  int killReward = 0;                          // money
  SpriteReference IconReference;
  state::ItemObject* ItemObject = nullptr;  // what the player owns when he owns one

  int ID() const { return id; }
  int GetID() const { return id; }
  void SetID(int value) { id = value; }
  const TemplateReference& Template() const { return unitTemplate; }
  const TemplateReference& TemplateRef() const { return templateRef; }
  ::core::UnitType UnitType() const { return unitType; }
  ::core::UnitCategory UnitCategory() const { return unitCategory; }
  bool IsSpecializedVehicle() const { return isSpecializedVehicle; }
  float NominalSpeedMps() const { return nominalSpeedMps; }
  ProfileLevelingUnlockableFeature FeatureRequired() const { return featureRequired; }
  int KillReward() const { return killReward; }
  // Its name in reports: the template's, or its own without one.
  const std::string& TemplateName() const { return unitTemplate.IsValid() ? unitTemplate.key : Key(); }
  // Motorcycles and other ground vehicles are none.
  bool IsAutomobile() const { return unitCategory == ::core::UnitCategory::Car; }
  bool NeedOptimization() const {
    return unitType != ::core::UnitType::Police && unitType != ::core::UnitType::Prisoner;
  }
  void SetTemplate(TemplateReference reference);
  void SetTemplateRef(TemplateReference reference);
  // How much room it needs. Measured once; all who ask meanwhile share the work, and a failure is tried again.
  engine::Task<std::optional<SpawnVolume>> GetSpawnVolumeAsync();

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  engine::Task<std::optional<SpawnVolume>> _spawnVolume;
};

struct UnitCategoryExtensions {
  static bool IsCarGroup(UnitCategory category) {
    return category == UnitCategory::Car || category == UnitCategory::Motorcycle ||
           category == UnitCategory::OtherGroundVehicle;
  }
  // Whoever asks for a car takes anything of the car group.
  static bool MatchesCategoryCondition(UnitCategory actual, UnitCategory expected) {
    return actual == expected || (expected == UnitCategory::Car && IsCarGroup(actual));
  }
};

}  // namespace core
