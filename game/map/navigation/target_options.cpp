#include "game/map/navigation/target_options.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"

namespace map {

void TargetOptions::Fields(engine::Archive& a) {
  a("Visible", Visible)("MarkerType", MarkerType)("Radius", Radius)("ErrorPercent", ErrorPercent);
  a("AutoHide", AutoHide)("Highlight", Highlight)("Arrow", Arrow)("Line", Line);
  a("DisableNavigationOnReach", DisableNavigationOnReach)("Tag", Tag);
}

void MarkerSettings::Fields(engine::Archive& a) {
  a("markerType", markerType)("usePositionMarker", usePositionMarker);
  a("hidePositionMarkerCloseup", hidePositionMarkerCloseup);
  a("searchingRadius", searchingRadius)("searchingErrorPercent", searchingErrorPercent);
}

void ZoneData::Fields(engine::Archive& a) { a("id", id)("radius", radius)("errorPercent", errorPercent); }

}  // namespace map
