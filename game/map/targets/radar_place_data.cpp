#include "game/map/targets/radar_place_data.h"

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/map/targets/radar_target.h"

ENGINE_ASSET(map::RadarPlaceNameDescription);
ENGINE_ASSET(map::RadarPlaceGroupData);
ENGINE_ASSET(map::RadarPlaceIconData);

namespace map {

std::string RadarPlaceNameDescription::GetDescription(const IRadarTarget* target) const {
  return target && target->Icon() ? core::Ln::Get(target->Icon()->Title) : std::string();
}

void RadarPlaceGroupData::Fields(engine::Archive& a) {
  a("Id", Id)("Title", Title)("Icon", Icon)("Priority", Priority);
  a("DescriptionProvider", DescriptionProvider)("ViewTemplate", ViewTemplate);
}

void RadarPlaceIconData::Fields(engine::Archive& a) {
  a("Id", Id)("Group", Group)("RequiredFeature", RequiredFeature)("Title", Title)("Description", Description);
  a("Template", Template)("Sprite", Sprite)("Color", Color)("SizeMode", SizeMode)("Size", Size);
  a("Priority", Priority)("RotationType", RotationType)("MinZoomDetails", MinZoomDetails);
  a("IsSticky", IsSticky)("KeepsBesidePlayer", KeepsBesidePlayer)("ScaleWithZoom", ScaleWithZoom)(
      "MinScale", MinScale)("MaxScale", MaxScale);
  a("MiniMapScale", MiniMapScale)("ZoomToScale", ZoomToScale);
  a("ShowInLegend", ShowInLegend)("IsInteractable", IsInteractable);
}

const RadarPlaceIconData& RadarPlaceIconData::Get(const std::string& key) {
  auto* icon = engine::TheContent().Find<RadarPlaceIconData>(key);
  if (!icon) throw engine::ContentError("There is no map icon \"" + key + "\".");
  return *icon;
}

}  // namespace map
