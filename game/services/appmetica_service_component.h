#pragma once

#include "engine/scene/component.h"

namespace services {

// Not built yet: the side of the outside service that is the metrics service's.
class AppmeticaServiceComponent : public engine::Component {};

}  // namespace services
