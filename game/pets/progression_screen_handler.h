#pragma once

#include "engine/base/event.h"

namespace pets {

// Not built yet: the screen of the progression trees, whose card of the dumpsters raises this.
class ProgressionScreenHandler {
 public:
  engine::Event<> OnDumpstersClicked;
};

}  // namespace pets
