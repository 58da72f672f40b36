#pragma once
// How the places of a feature look until a profile level has unlocked it.

#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace world {

using Feature = core::ProfileLevelingUnlockableFeature;

ENGINE_ENUM(HidingActivitiesType, None, Hiding, ForceField);
ENGINE_ENUM(ForceFieldsType, None, Cube, Cylinder);

// Metres and degrees, seen from the place.
struct ForceFieldsSettings {
  ForceFieldsType type = ForceFieldsType::None;
  engine::Vec3 positionOffset, size{1, 1, 1}, rotation;
  engine::Vec3 textPositionOffset;  // from the shape's middle
  float lookDistance = 25;          // within which the label shows
  bool IsNotNone() const { return type != ForceFieldsType::None; }
  void Fields(engine::Archive& a);
};

class ForceFieldsConfig : public engine::Asset {
 public:
  struct Item {
    ForceFieldsType type = ForceFieldsType::None;
    core::TemplateReference view;  // has a ForceFieldView
    void Fields(engine::Archive& a);
  };
  std::vector<Item> Items;
  void Fields(engine::Archive& a) override;
};

class HidingActivitiesConfig : public engine::Asset {
 public:
  struct Rule {
    Feature feature = Feature::None;
    HidingActivitiesType hidingType = HidingActivitiesType::None;
    ForceFieldsSettings forceField;                 // unless a place has its own
    std::vector<core::TemplateReference> vehicles;  // that are such places where they stand parked
    void Fields(engine::Archive& a);
  };
  std::vector<Rule> rules;
  ::world::ForceFieldsConfig* ForceFieldsConfig = nullptr;
  core::MaterialReference LockedMaterial;  // for a locked place that gets no field

  const Rule& RuleOf(Feature feature) const;  // an empty one when there is none
  void Fields(engine::Archive& a) override;
};

}  // namespace world
