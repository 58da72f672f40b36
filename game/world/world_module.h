#pragma once

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/scene/objects/updatable.h"

namespace world {

class CityView;

// Brings up the city where the player is about to be.
class WorldModule : public engine::Tracked, public scene::IUpdatable {
 public:
  explicit WorldModule(CityView* view = nullptr);  // without a view all is there already
  virtual ~WorldModule() = default;
  // Done when one can walk there.
  engine::Task<> Preload(engine::Vec3 position);
  // The same for the place that was asked for last: where the game begins.
  virtual engine::Task<> Settle(engine::CancellationToken);
  void UpdateFrame() override {}  // Not built yet: the explorer that loads and unloads cells.

 private:
  engine::Ref<CityView> _view;
  engine::Vec3 _place;
  bool _hasPlace = false;
};

}  // namespace world
