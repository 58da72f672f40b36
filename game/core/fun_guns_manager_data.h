/*
 * Holds the tuning of the joke weapons as plain public fields, most with a default in place; the
 * references and the layer set have no value of their own here.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/enums.h"
#include "game/core/forward.h"
#include "game/core/tags_layers.h"

namespace core {

// The weapons that are not quite serious. Metres, seconds, metres a second.
class FunGunsManagerData : public engine::Asset {
 public:
  float AutoMineFiredScale = 1.3f;
  float FartMineFiredScale = 1.3f, FartMineExplosionRadius = 10, FartMineDuration = 4;
  EffectName FartExplosionEffect = EffectName::FartExplosion;
  float VomitMineFiredScale = 1.3f, VomitMineExplosionRadius = 10, VomitMineDuration = 4;
  EffectName VomitExplosionEffect = EffectName::VomitExplosion;
  float DancingGrenadeFiredScale = 1.3f, DancingGrenadeDuration = 10;
  EffectName DancingExplosionEffect = EffectName::DancingExplosion;
  float BalloonMineFiredScale = 1.3f, BalloonMineEffectDuration = 6, VehicleBalloonMineEffectDuration = 4;
  float BalloonMineExplosionRadius = 10;
  // At a steady 26 metres a second the 50 metres take about 1.9 seconds, well inside the 6 seconds
  // of the effect.
  float BalloonMineLiftSpeed = 26, BalloonMineLiftHeight = 50;
  // The same 1.9 seconds, against the shorter effect of 4 seconds for a vehicle.
  float VehicleBalloonMineLiftSpeed = 26, VehicleBalloonMineLiftHeight = 50;
  EffectName BalloonExplosionEffect = EffectName::BalloonExplosion;
  LayerSet BalloonGroundLayers;
  float RemoteMineFiredScale = 1.3f;
  SpriteReference RemoteMineIcon, RemoteMineDetonatorIcon;
  TemplateReference BalloonPrefab, ItemFunGunsContentTemplate;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
