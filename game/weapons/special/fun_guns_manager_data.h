#pragma once

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"

namespace weapons {

// The weapons that are not quite serious. Metres, seconds, metres a second.
class FunGunsManagerData : public engine::Asset {
 public:
  float AutoMineFiredScale = 1.3f;
  float FartMineFiredScale = 1.3f, FartMineExplosionRadius = 10, FartMineDuration = 4;
  core::EffectName FartExplosionEffect = core::EffectName::FartExplosion;
  float VomitMineFiredScale = 1.3f, VomitMineExplosionRadius = 10, VomitMineDuration = 4;
  core::EffectName VomitExplosionEffect = core::EffectName::VomitExplosion;
  float DancingGrenadeFiredScale = 1.3f, DancingGrenadeDuration = 10;
  core::EffectName DancingExplosionEffect = core::EffectName::DancingExplosion;
  float BalloonMineFiredScale = 1.3f, BalloonMineEffectDuration = 6, VehicleBalloonMineEffectDuration = 4;
  float BalloonMineExplosionRadius = 10;
  float BalloonMineLiftSpeed = 26, BalloonMineLiftHeight = 50;
  float VehicleBalloonMineLiftSpeed = 26, VehicleBalloonMineLiftHeight = 50;
  core::EffectName BalloonExplosionEffect = core::EffectName::BalloonExplosion;
  core::LayerSet BalloonGroundLayers;
  float RemoteMineFiredScale = 1.3f;
  core::SpriteReference RemoteMineIcon, RemoteMineDetonatorIcon;
  core::TemplateReference BalloonTemplate, ItemFunGunsContentTemplate;
  void Fields(engine::Archive& a) override;
};

}  // namespace weapons
