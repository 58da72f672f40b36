#pragma once
// What the Verity quest is tuned by, in content/adventures/verity.json.

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {

class VerityFollowerConfig;

class VerityAltarConfig : public engine::Asset {
 public:
  core::TemplateReference PrefabReference;  // with a VerityAltarView
  const engine::AudioClip* SoundDoorClosing = nullptr;
  float WaitingDurationHours = 0;  // real ones, also while the game is closed
  void Fields(engine::Archive& a) override;
};

class VerityBossConfig : public engine::Asset {
 public:
  core::UnitSettings* BossSettings = nullptr;
  int MaxHealth = 1000;
  int Prize = 0;                        // money
  float CloseAttackRange = 45;          // m from the player
  int EnragedRange = 200;               // m that it sees and chases while it is enraged
  float DamageCooldown = 3;             // s after a hit in which it goes on attacking
  float ChaseDurationAfterDamage = 10;  // s of rage after each hit
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class VerityQuestConfig : public engine::Asset {
 public:
  VerityFollowerConfig* FollowerConfig = nullptr;
  VerityAltarConfig* AltarConfig = nullptr;
  core::TemplateReference CapturedPrefabReference;  // with a VerityCapturedView
  VerityBossConfig* BossConfig = nullptr;
  core::TemplateReference GiftReference;    // the chest
  core::TemplateReference CanvasReference;  // the pop-up, with a VerityQuestPopupView
  const engine::AudioClip* CapturedSound = nullptr;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace adventures
