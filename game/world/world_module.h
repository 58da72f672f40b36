#pragma once

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace world {

class CityView;

// Brings up the city where the player is about to be.
class WorldModule : public engine::Tracked {
 public:
  explicit WorldModule(CityView* view = nullptr);  // without a view all is there already
  virtual ~WorldModule() = default;
  // Done when one can walk there.
  engine::Task<> Preload(engine::Vec3 position);
  // The same for the place that was asked for last: where the game begins.
  virtual engine::Task<> Settle(engine::CancellationToken);

 private:
  engine::Ref<CityView> _view;
  engine::Vec3 _place;
  bool _hasPlace = false;
};

}  // namespace world
