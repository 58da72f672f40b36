#pragma once
// How a thing looks on the map, and under which heading the list of places has it. In content/map/icons.json.

#include <string>

#include "engine/anim/curve.h"
#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace engine {
class Template;
}  // namespace engine

namespace map {

class IRadarTarget;

ENGINE_ENUM(RadarIconSizeMode, Screen, World);  // the size is in units of the screen, or in metres
ENGINE_ENUM(RadarIconRotationType, None, Rotate, HeadingUp);  // turns with the map, with its target, or never
ENGINE_ENUM(RadarPlaceGroupInteractionType, GroupClick, Next, Previous);

// Says more about a place than its icon's one description can.
class RadarPlaceDescriptionProvider : public engine::Asset {
 public:
  virtual std::string GetDescription(const IRadarTarget* target) const = 0;
  void Fields(engine::Archive&) override {}
};

class RadarPlaceNameDescription : public RadarPlaceDescriptionProvider {
 public:
  std::string GetDescription(const IRadarTarget* target) const override;
};

class RadarPlaceGroupData : public engine::Asset {
 public:
  std::string Id;
  core::WordIDs Title = core::kEmptyWord;
  core::SpriteReference Icon;
  int Priority = 0;  // higher ones stand first in the list, and on top on the map
  RadarPlaceDescriptionProvider* DescriptionProvider = nullptr;
  engine::Template* ViewTemplate = nullptr;  // none: the usual row
  void Fields(engine::Archive& a) override;
};

class RadarPlaceIconData : public engine::Asset {
 public:
  std::string Id;
  RadarPlaceGroupData* Group = nullptr;
  core::ProfileLevelingUnlockableFeature RequiredFeature = core::ProfileLevelingUnlockableFeature::None;
  core::WordIDs Title = core::kEmptyWord, Description = core::kEmptyWord;
  engine::Template* Template = nullptr;  // none: a picture on a round badge
  core::SpriteReference Sprite;
  engine::Color Color;
  RadarIconSizeMode SizeMode = RadarIconSizeMode::Screen;
  float Size = 48;
  int Priority = 0;  // higher ones lie on top; the group's comes first
  RadarIconRotationType RotationType = RadarIconRotationType::HeadingUp;
  float MinZoomDetails = 0.2f;     // share of the full map's zoom from which its name shows
  bool IsSticky = false;           // stays at the map's edge when its place lies outside
  bool KeepsBesidePlayer = false;  // on the mini map, where his arrow would hide it
  bool ScaleWithZoom = false;
  float MinScale = 0.8f, MaxScale = 1.2f;  // at the two ends of the full map's zoom
  float MiniMapScale = 1;
  engine::Curve ZoomToScale = engine::Curve::Linear(0, 0, 1, 1);
  bool ShowInLegend = true;
  bool IsInteractable = true;

  int RenderPriority() const { return Group ? Group->Priority : Priority; }
  bool IsListed() const { return Group && ShowInLegend; }
  void Fields(engine::Archive& a) override;

  // Throws ContentError.
  static const RadarPlaceIconData& Get(const std::string& key);
};

}  // namespace map
