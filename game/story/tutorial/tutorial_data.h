#pragma once
// A tutorial is a row of steps. What a step means is up to the TutorialHandler of each scene.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {

class TutorialStepData : public engine::Asset {
 public:
  const std::string& Id() const { return Key(); }
  void Fields(engine::Archive&) override {}
};

class TutorialData : public engine::Asset {
 public:
  std::string Id;  // stays for ever: saves hold it
  std::vector<TutorialStepData*> Steps;
  bool OverridePlayerSpawnPoint = false;
  core::WorldId* PlayerSpawnPoint = nullptr;  // where the player comes back while this tutorial plays

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace story
