#pragma once

#include "engine/scene/component.h"

namespace services {

// Not built yet: the side of the outside service that attributes installations.
class AppsFlyerServiceComponent : public engine::Component {};

}  // namespace services
