#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: nobody is asked for a review.
class ReviewProvider {};

}  // namespace core
