#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

class TimerServiceData : public engine::Asset {
 public:
  core::WorkerSettings* worker = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
