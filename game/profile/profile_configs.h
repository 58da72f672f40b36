#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace profile {

// Not built yet: groups, rewards and titles of the collections.
class CollectionsSettings : public engine::Asset {
 public:
  std::vector<core::CharactersCatalog*> CharactersCatalogs;
  void Fields(engine::Archive& a) override;
};
// The meme cards that hide in the city.
class MemesData : public engine::Asset {
 public:
  std::vector<state::MemeCardObject*> cards;
  int reward = 0;  // money for each
  void Fields(engine::Archive& a) override;
};
class LevelingData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
