#pragma once

#include "engine/content/asset.h"

namespace core {
class WorldId;
}

namespace story {

// Not built yet: the steps of a tutorial.
class TutorialData : public engine::Asset {
 public:
  bool OverridePlayerSpawnPoint = false;
  core::WorldId* PlayerSpawnPoint = nullptr;  // where the player comes back while this tutorial plays
  void Fields(engine::Archive&) override {}
};

}  // namespace story
