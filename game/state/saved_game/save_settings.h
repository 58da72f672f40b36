#pragma once

#include "engine/content/asset.h"

namespace core {
class WorldId;
}

namespace state {

class SaveSettings : public engine::Asset {
 public:
  core::WorldId* defaultSpawnId = nullptr;  // where the player begins before the first save
  core::WorldId* DefaultSpawnId() const { return defaultSpawnId; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace state
