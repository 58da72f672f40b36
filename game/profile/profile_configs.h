#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace profile {

// The meme cards that hide in the city, and the circle on the map that leads to one.
class MemesData : public engine::Asset {
 public:
  std::vector<state::MemeCardObject*> cards;
  std::vector<state::MemeCardObject*>
      cardsExcludedFromHinting;  // in dangerous places: not shown large, either
  int earnPerMeme = 100;         // money, once for each
  core::WorkerSettings* hintWorker = nullptr;
  float hintRadius = 20, hintDuration = 60;  // metres, and seconds of game time; 0: until he has the card
  float hintMaxOffset = 0.8f;                // of its middle from the card, in radii
  bool IsExcludedFromHinting(const state::ItemObject* card) const;
  void Fields(engine::Archive& a) override;
};
class LevelingData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
