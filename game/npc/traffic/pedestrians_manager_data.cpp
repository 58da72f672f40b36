/*
 * Ties the pedestrian assets to the archive, each field under a key of its own. Changing a key
 * cuts the field off from data stored under the old one.
 */
#include "game/npc/traffic/pedestrians_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/spawning/spawn_settings.h"

ENGINE_ASSET(npc::PedestrianStunConfig);
ENGINE_ASSET(npc::PedestriansManagerData);

namespace npc {

void PedestrianStunConfig::Fields(engine::Archive& a) {
  a("duration", duration)("fallTime", fallTime)("sitClip", sitClip)("sitPoseTime", sitPoseTime)(
      "sitSwayAmplitude", sitSwayAmplitude)("sitSwaySpeed", sitSwaySpeed)("getUpClip", getUpClip)(
      "getUpStartTime", getUpStartTime)("getUpEndTime", getUpEndTime)("getUpBlendTime", getUpBlendTime)(
      "returnBlendTime", returnBlendTime)("starsPrefab", starsPrefab)("starsHeight", starsHeight)(
      "ragdollStarsHeight", ragdollStarsHeight);
}
// These are pointers, null until filled in; PedestriansHandler dereferences the first two in its
// constructor.
void PedestriansManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("settings", settings)("stunConfig", stunConfig);
}

}  // namespace npc
