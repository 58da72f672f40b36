#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace minigames {

// Not built yet: recipes and the stages of baking.
class KitchenSettings : public engine::Asset {
 public:
  core::WorkerSettings* waitingWorker = nullptr;
  core::WorkerSettings* cookingWorker = nullptr;
  core::WorkerSettings* orderWorker = nullptr;
  core::WorkerSettings* leaveWorker = nullptr;
  void Fields(engine::Archive& a) override;
};

class KitchenManagerData : public engine::Asset {
 public:
  KitchenSettings* settings = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
