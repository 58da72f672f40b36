#pragma once
// The eggs that lie about, who guards them and how they hatch.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace map {
class HighlightProfile;
}

namespace adventures {

struct PetEggSettings {
  std::string id;                   // for reports and warnings
  state::PetObject* pet = nullptr;  // who hatches; its item id stands for the egg in saves
  float hatchHours = 1;             // real hours; 0: ready at once
  engine::Color tint;
  int look = 0;                  // variant of the prop "PetEgg": its pet's coat
  float scale = 1;               // 0: 1
  bool adventureReward = false;  // locked until the boss of its island is beaten
  void Fields(engine::Archive& a);
};

struct PetEggSlotsSettings {
  int total = 3;
  int free = 1;  // the slots below need no unlocking
  void Fields(engine::Archive& a);
};

struct PetEggPose {                 // under a parent
  engine::Vec3 position, rotation;  // metres, degrees
  float scale = 1;
  void Fields(engine::Archive& a);
};

struct PetEggCarrySettings {
  state::ItemObject* hands = nullptr;  // held while he carries one; without it the quest is off
  core::SpriteReference icon;
  PetEggPose held, seat;
  float dropDistance = 0.9f;  // metres before him
  float dropSpeed = 1.5f;     // m/s
  float freezeDistance = 50;  // metres from him at which a dropped one stays where it is
  void Fields(engine::Archive& a);
};

struct PetEggPickupSettings {
  float holdSeconds = 10;
  float resetSlowdown = 2;  // so much slower than it fills
  float barDistance = 15;   // metres
  float hitPenaltySeconds = 1, shotPenaltySeconds = 1, penaltyCooldownSeconds = 3;
  void Fields(engine::Archive& a);
};

struct PetEggHintSettings {
  core::UnitSettings* npc = nullptr;
  core::TemplateReference marker, popup, stealHint;
  float nearBaseDistance = 12;  // metres
  void Fields(engine::Archive& a);
};

struct PetEggGuardUnit {
  core::UnitSettings* unit = nullptr;
  float scale = 1;
  int health = 0;            // 0: its own
  float hitHealthShare = 0;  // 0: that of all
  void Fields(engine::Archive& a);
};

struct PetEggGuardSettings {
  // metres from the egg's point
  float wakeDistance = 50, sleepDistance = 130, engageDistance = 30, leashDistance = 60;
  float speedOverPlayer = 1.15f;
  float respawnSeconds = 30;
  engine::Vec2 respawnDistance{15, 25};  // metres from the player, least and most
  float scale = 3;
  std::vector<PetEggGuardUnit> units;
  float flyerHealthMultiplier = 3;
  float carryHeight = 0.5f, pickupDistance = 1.5f;  // metres
  // The ring that they form around him.
  float ringRadius = 8, flyerRingRadius = 13;  // metres
  float escapeSeconds = 3;
  float ringFollowTime = 0.35f, ringLeadTime = 0.5f;  // seconds
  float ringTurnSpeed = 60;                           // degrees a second
  float regroupDistance = 4, moveThreshold = 1.5f;    // metres
  float moveAcceleration = 20, moveTurnSpeed = 300;
  int turnInPlaceAngle = 120;  // degrees
  float radiusJitter = 1.5f, angleJitter = 10, drift = 1, driftSpeed = 0.15f, speedJitter = 0.05f;
  engine::Vec2 retargetInterval{0.3f, 0.6f};  // seconds
  // One turn of an attack.
  float aimSeconds = 1;
  float dashSpeed = 10, dashAcceleration = 200, dashTurnSpeed = 360;
  float maxDashSeconds = 5;
  float hitRadius = 1;              // metres
  float hitHealthShare = 1.0f / 3;  // of the victim's most health
  float recoverSeconds = 0.6f, shootSeconds = 2;
  engine::Vec2 restSeconds{2, 4}, firstTurnSeconds{0.5f, 2.5f};
  map::HighlightProfile* attackerHighlight = nullptr;  // none: nobody is marked
  core::TemplateReference healthBar;
  float flyerHealthBarOffset = 1;  // metres
  void Fields(engine::Archive& a);
};

class PetEggsConfig : public engine::Asset {
 public:
  std::vector<PetEggSettings> eggs;  // hints go by this order
  PetEggSlotsSettings Slots;
  PetEggCarrySettings Carry;
  PetEggPickupSettings Pickup;
  PetEggGuardSettings Guards;
  PetEggHintSettings Hint;
  core::TemplateReference EggPrefab, NestPrefab;
  float DiscoverDistance = 15;  // metres

  const std::vector<PetEggSettings>& Eggs() const { return eggs; }
  // Null when there is none.
  const PetEggSettings* GetEgg(const state::PetObject* pet) const;
  const PetEggSettings* GetEgg(int petId) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
