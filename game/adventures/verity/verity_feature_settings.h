#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {

// Not built yet: the quest's follower, altar and boss.
class VerityFeatureSettings : public engine::Asset {
 public:
  state::PetObject* verityPet = nullptr;  // who owns it has finished the quest
  int StartSessionNumber = 2;
  state::PetObject* VerityPet() const { return verityPet; }
  int GetVerityPetId() const;
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
