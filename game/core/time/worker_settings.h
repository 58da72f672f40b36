#pragma once

#include <string>

#include "engine/content/asset.h"

namespace core {

// How often a piece of work that need not run every frame runs. Off unless the content switches it on.
class WorkerSettings : public engine::Asset {
 public:
  std::string workerName;  // for the log
  bool enabled = false;
  float rate = 0;  // seconds between two runs, in game time
  bool debug = false;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
