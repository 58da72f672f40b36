/*
 * Ties the map's icon, group and description assets to the content system: it registers them,
 * names their fields for the archive, and finds an icon by its key.
 */
#include "game/map/targets/radar_place_data.h"

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/map/targets/radar_target.h"

// The base of the description providers is abstract, so it is not registered here.
ENGINE_ASSET(map::RadarPlaceNameDescription);
ENGINE_ASSET(map::RadarPlaceGroupData);
ENGINE_ASSET(map::RadarPlaceIconData);

namespace map {

std::string RadarPlaceNameDescription::GetDescription(const IRadarTarget* target) const {
  // Gives the icon's title, not its Description; without a target or an icon the text is empty.
  return target && target->Icon() ? core::Ln::Get(target->Icon()->Title) : std::string();
}

void RadarPlaceGroupData::Fields(engine::Archive& a) {
  a("Id", Id)("Title", Title)("Icon", Icon)("Priority", Priority);
  a("DescriptionProvider", DescriptionProvider, engine::MayBeMissing)("ViewTemplate", ViewTemplate,
                                                                      engine::MayBeMissing);
}

void RadarPlaceIconData::Fields(engine::Archive& a) {
  // An icon may do without a group: RenderPriority then uses its own Priority, and IsListed is
  // false whatever ShowInLegend says.
  a("Id", Id)("Group", Group, engine::MayBeMissing)("RequiredFeature", RequiredFeature)("Title", Title)(
      "Description", Description);
  a("Template", Template, engine::MayBeMissing)("Sprite", Sprite, engine::MayBeMissing)("Color", Color)(
      "SizeMode", SizeMode)("Size", Size);
  a("Priority", Priority)("RotationType", RotationType)("MinZoomDetails", MinZoomDetails);
  a("IsSticky", IsSticky)("KeepsBesidePlayer", KeepsBesidePlayer)("ScaleWithZoom", ScaleWithZoom)(
      "MinScale", MinScale)("MaxScale", MaxScale);
  a("MiniMapScale", MiniMapScale)("ZoomToScale", ZoomToScale);
  a("ShowInLegend", ShowInLegend)("IsInteractable", IsInteractable);
}

const RadarPlaceIconData& RadarPlaceIconData::Get(const std::string& key) {
  return engine::TheContent().Require<RadarPlaceIconData>(key);
}

}  // namespace map
