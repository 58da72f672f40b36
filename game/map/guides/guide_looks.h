#pragma once
// How arrow, line and compass look.

#include "game/map/guides/navigation_line_renderer.h"

namespace map {

class NavigationArrow;
class NavigationCompass;

// Each on a new node below the parent. Arrow and line are switched off until they have a target.
NavigationArrow& BuildArrow(engine::Node& parent);
NavigationLineRenderer& BuildLine(engine::Node& parent, const NavigationLineSettings& settings,
                                  GroundHeight groundHeight);
NavigationCompass& BuildCompass(engine::Node& parent);

}  // namespace map
