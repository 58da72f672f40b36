/*
 * Holds the effect catalogue, the impact catalogue and the channel for effect requests.
 * EffectsHandler uses all three without asking whether they are set, so the asset must be complete
 * before it starts.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/scene/damage/destruction_settings.h"

namespace scene {

class EffectsManagerData : public engine::Asset {
 public:
  core::EffectsCollection* effectsCollection = nullptr;
  ::core::ImpactsCatalog* impactsCollection = nullptr;
  EffectEventChannel* effectEvent = nullptr;
  ::core::ImpactsCatalog* ImpactsCatalog() const { return impactsCollection; }
  EffectEventChannel* EffectEventListener() const { return effectEvent; }
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
