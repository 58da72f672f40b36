#pragma once

#include "engine/scene/component.h"

namespace services {

// Not built yet: the side of the outside service that is the social network's.
class FacebookServiceComponent : public engine::Component {};

}  // namespace services
