#include "game/weapons/special/fun_guns_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(weapons::FunGunsManagerData);

namespace weapons {

void FunGunsManagerData::Fields(engine::Archive& a) {
  a("AutoMineFiredScale", AutoMineFiredScale)("FartMineFiredScale", FartMineFiredScale)(
      "FartMineExplosionRadius", FartMineExplosionRadius)("FartMineDuration", FartMineDuration)(
      "FartExplosionEffect", FartExplosionEffect)("VomitMineFiredScale", VomitMineFiredScale)(
      "VomitMineExplosionRadius", VomitMineExplosionRadius)("VomitMineDuration", VomitMineDuration)(
      "VomitExplosionEffect", VomitExplosionEffect)("DancingGrenadeFiredScale", DancingGrenadeFiredScale)(
      "DancingGrenadeDuration", DancingGrenadeDuration)("DancingExplosionEffect", DancingExplosionEffect)(
      "BalloonMineFiredScale", BalloonMineFiredScale)("BalloonMineEffectDuration", BalloonMineEffectDuration)(
      "VehicleBalloonMineEffectDuration", VehicleBalloonMineEffectDuration)(
      "BalloonMineExplosionRadius", BalloonMineExplosionRadius)("BalloonMineLiftSpeed", BalloonMineLiftSpeed)(
      "BalloonMineLiftHeight", BalloonMineLiftHeight)(
      "VehicleBalloonMineLiftSpeed", VehicleBalloonMineLiftSpeed)("VehicleBalloonMineLiftHeight",
                                                                  VehicleBalloonMineLiftHeight)(
      "BalloonExplosionEffect", BalloonExplosionEffect)("BalloonGroundLayers", BalloonGroundLayers)(
      "RemoteMineFiredScale", RemoteMineFiredScale)("RemoteMineIcon", RemoteMineIcon)(
      "RemoteMineDetonatorIcon", RemoteMineDetonatorIcon)("BalloonTemplate", BalloonTemplate)(
      "ItemFunGunsContentTemplate", ItemFunGunsContentTemplate);
}

}  // namespace weapons
