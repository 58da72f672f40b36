#pragma once
// The wishes of the city that its people vote on.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace profile {

class VoteEventData : public engine::Asset {
 public:
  std::string id;  // stays: saves hold it
  core::WordIDs title = core::kEmptyWord, description = core::kEmptyWord, type = core::kEmptyWord;
  int64_t durationSeconds = 0;   // from the player's first look at it
  float incrementPerSecond = 0;  // votes of the others
  int startValue = 0, totalValue = 0;
  engine::Color background;
  core::SpriteReference icon;
  int simpleVoteValue = 1, rewardVoteValue = 5;  // the first one; those for an advert
  core::SoundReference splashClip;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class VoteServiceData : public engine::Asset {
 public:
  std::vector<VoteEventData*> events;
  VoteEventData* zombieEvent = nullptr;  // one of them
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
