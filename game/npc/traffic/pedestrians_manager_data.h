#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {

// A pedestrian who was knocked down sits stunned for a while. Seconds, metres.
class PedestrianStunConfig : public engine::Asset {
 public:
  float duration = 10;
  float fallTime = 0.3f;
  std::string sitClip;  // the name of a motion, as is getUpClip
  float sitPoseTime = 1.1f;
  float sitSwayAmplitude = 0.1f, sitSwaySpeed = 2;
  std::string getUpClip;
  float getUpStartTime = 1.6f, getUpEndTime = 4.6f, getUpBlendTime = 0.3f;
  float returnBlendTime = 0.3f;
  core::TemplateReference starsPrefab;
  float starsHeight = 0.35f, ragdollStarsHeight = 0.45f;
  void Fields(engine::Archive& a) override;
};

class PedestriansManagerData : public engine::Asset {
 public:
  core::CharactersCatalog* charactersCatalog = nullptr;
  PedestriansSettings* settings = nullptr;
  PedestrianStunConfig* stunConfig = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
