#pragma once
// Things that the display names, with their distance, while the player is near them.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace world {
class MissionPickup;
}  // namespace world

namespace player {

// What the line says beside the distance: nothing, the title of a mission's pickup, or a word.
ENGINE_ENUM(PointOfInterestType, Default, Mission, Word);

class PointOfInterestData : public engine::Asset {
 public:
  core::WordIDs TemplateText = core::kEmptyWord;  // {0} is the distance, {1} the name
  float ShowDistance = 50;                        // metres
  PointOfInterestType Type = PointOfInterestType::Default;
  core::WordIDs Word = core::kEmptyWord;
  void Fields(engine::Archive& a) override;
};

// Below a container, and there when the scene starts. One of a mission stands beside its MissionPickup.
class PointOfInterest : public engine::Component {
 public:
  explicit PointOfInterest(const PointOfInterestData& data) : Data(data) {}
  const PointOfInterestData& Data;
  bool Enabled = true;
};

class PointsOfInterestContainer : public engine::Component {
 public:
  std::vector<PointOfInterest*> Items() const;  // inactive ones too
};

struct PointOfInterestArgs {
  float Distance = 0;                      // metres
  const PointOfInterest* Point = nullptr;  // null: none is near
};

struct PointsOfInterestFormatter {
  static std::string Format(const PointOfInterestArgs& args);  // of a point that is there
};

}  // namespace player
