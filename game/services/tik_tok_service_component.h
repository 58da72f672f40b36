#pragma once

#include "engine/scene/component.h"

namespace services {

// Not built yet: the side of the outside service that is the video network's.
class TikTokServiceComponent : public engine::Component {};

}  // namespace services
