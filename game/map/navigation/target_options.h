#pragma once
// How the player is led to one target, and the records in which missions say so.

#include <string>

#include "engine/base/object.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace map {

class RadarTargetBehaviour;

ENGINE_ENUM(MapMarkerType, None, Target, Searching);  // on the map: nothing, an icon, or a circle to search

struct TargetOptions {
  bool Visible = true;  // written by the list's Hide and Show
  MapMarkerType MarkerType = MapMarkerType::None;
  float Radius = 5;        // metres within which it is met, and of its circle; 0: it is never met
  float ErrorPercent = 0;  // share of the radius by which the circle lies off
  bool AutoHide = false;
  bool Highlight = true, Arrow = true, Line = false;
  bool DisableNavigationOnReach = false;
  std::string Tag;
  engine::Ref<RadarTargetBehaviour> Icon;  // one of its own, in place of the usual one

  TargetOptions Copy() const { return *this; }
  void Fields(engine::Archive& a);
};

struct MarkerSettings {
  MapMarkerType markerType = MapMarkerType::None;
  bool usePositionMarker = false, hidePositionMarkerCloseup = false;
  float searchingRadius = 0;        // metres
  float searchingErrorPercent = 0;  // share of the radius
  void Fields(engine::Archive& a);
};

struct ZoneData {
  core::WorldId* id = nullptr;
  float radius = 0;  // metres
  float errorPercent = 0;
  void Fields(engine::Archive& a);
};

}  // namespace map
