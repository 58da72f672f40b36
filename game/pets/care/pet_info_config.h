#pragma once
// How the pet's name and bars, and the wheel of its commands, look.

#include <map>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace pets {

ENGINE_ENUM(PetStatus, None, Happy, WithPrey, Hungry, Died);

class PetStatusConfig : public engine::Asset {
 public:
  std::map<PetStatus, core::SpriteReference> Items;
  void Fields(engine::Archive& a) override;
};

struct PetInteractionButtonState {
  core::WordIDs Title = core::kEmptyWord;
  core::SpriteReference Icon;
  void Fields(engine::Archive& a);
};

// The orders in the wheel, and the words for stroking, with the health that it gives.
class PetInteractionConfig : public engine::Asset {
 public:
  PetInteractionButtonState Hold, Follow, AttackAll, Defend;
  core::WordIDs PetHealTitle = core::kEmptyWord;
  void Fields(engine::Archive& a) override;
};

class PetInfoConfig : public engine::Asset {
 public:
  PetStatusConfig* StatusConfig = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace pets
