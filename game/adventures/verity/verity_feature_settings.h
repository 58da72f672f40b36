#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {

class VerityQuestConfig;

// Who starts the quest, and what ends it.
class VerityFeatureSettings : public engine::Asset {
 public:
  state::PetObject* verityPet = nullptr;  // who owns it has finished the quest
  int StartSessionNumber = 2;             // the first start of the game at which the quest runs
  VerityQuestConfig* QuestConfig = nullptr;
  state::PetObject* VerityPet() const { return verityPet; }
  int GetVerityPetId() const;
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
