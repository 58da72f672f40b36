/*
 * Holds what SFXManager draws its sounds from: the item with the lists of clips, and single clips
 * for wading, crouching and standing up.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioClip;
}

namespace player {

class FpsSfxManagerData : public engine::Asset {
 public:
  state::PlayerSFX* playerSfx = nullptr;
  engine::AudioClip* wadingSound = nullptr;  // of a step in shallow water
  engine::AudioClip *crouchSound = nullptr, *standUpSound = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace player
