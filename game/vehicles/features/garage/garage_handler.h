#pragma once

#include "engine/base/object.h"

namespace state {
struct GarageData;
}

namespace vehicles {

// Not built yet: there are no garages whose slots could be refreshed.
class GarageHandler : public engine::Tracked {
 public:
  void OnSaved(const state::GarageData&) {}               // refreshes them a little later
  void OnUpdateAfterLoading(const state::GarageData&) {}  // at once
};

}  // namespace vehicles
