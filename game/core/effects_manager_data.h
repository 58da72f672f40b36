/*
 * Groups three pointers that Fields passes to an archive. Each is null until set, and the getters
 * return it as it is, so callers have to expect null.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/destruction_settings.h"
#include "game/core/forward.h"

namespace core {

class EffectsManagerData : public engine::Asset {
 public:
  EffectsCollection* effectsCollection = nullptr;
  ::core::ImpactsCatalog* impactsCollection = nullptr;
  EffectEventChannel* effectEvent = nullptr;
  ::core::ImpactsCatalog* ImpactsCatalog() const { return impactsCollection; }
  EffectEventChannel* EffectEventListener() const { return effectEvent; }
  void Fields(engine::Archive& a) override;
};

}  // namespace core
