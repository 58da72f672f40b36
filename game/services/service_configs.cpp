/*
 * Lists the fields of three service assets for the engine's archive, each under a string key. The
 * key is separate from the member's name, so renaming a member leaves the key, and data stored
 * under it, as it was.
 */
#include "game/services/service_configs.h"

#include "engine/data/archive.h"

ENGINE_ASSET(services::AppsFlyerServiceData);
ENGINE_ASSET(services::TikTokServiceData);
ENGINE_ASSET(services::BreakPauseServiceData);

namespace services {

void AppsFlyerServiceData::Fields(engine::Archive& a) {
  a("devKey", devKey)("appId", appId)("isDebug", isDebug);
}
void TikTokServiceData::Fields(engine::Archive& a) {
  a("AndroidAppId", AndroidAppId)("AndroidTikTokAppId", AndroidTikTokAppId)("AndroidAppSecret",
                                                                            AndroidAppSecret);
}
void BreakPauseServiceData::Fields(engine::Archive& a) {
  a("screenTemplate", screenTemplate)("duration", duration);
}

}  // namespace services
