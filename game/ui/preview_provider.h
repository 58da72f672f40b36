#pragma once

#include "game/core/base/forward.h"

namespace ui {

// Not built yet: nothing is shown turning on a stage of its own.
class PreviewProvider {
 public:
  PreviewProvider(state::InventoryMapperProvider&, state::PlayerProvider&, PreviewServiceData*) {}
};

}  // namespace ui
