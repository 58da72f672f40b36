/*
 * Registers the service settings as asset types and tells an archive which members belong to them.
 * Each Fields method chains calls on the one archive it is given, pairing a key with a member.
 */
#include "game/core/device/service_data.h"

#include "engine/data/archive.h"

// AdaptiveOrderDifficulty is absent here because it is no asset, only an element of a list inside
// one.
ENGINE_ASSET(core::AdvertsServiceData);
ENGINE_ASSET(core::ConsentServiceData);
ENGINE_ASSET(core::MediaServiceData);
ENGINE_ASSET(core::AdaptiveDifficultyData);
ENGINE_ASSET(core::ScreenResolutionData);

namespace core {

// A member left out of this chain is unknown to the archive, so a new setting needs an entry here
// besides its default in the header. The key is a string of its own: renaming the member does not
// change it.
void AdvertsServiceData::Fields(engine::Archive& a) {
  a("rewarded", rewarded)("interstitial", interstitial)("banner", banner)("bannerEnabled", bannerEnabled)(
      "bannerShowCooldown", bannerShowCooldown)("interEnabled", interEnabled)("interStyles", interStyles)(
      "interCooldownFirstRun", interCooldownFirstRun)("interCooldownRepeatRun", interCooldownRepeatRun)(
      "interCooldownBetween", interCooldownBetween)("interCooldownRewarded", interCooldownRewarded)(
      "rwPickupDrivingCooldown", rwPickupDrivingCooldown)(
      "rwPaidCancelledAsCompleted", rwPaidCancelledAsCompleted)("hideBannerOnLoad", hideBannerOnLoad)(
      "interPreloadLead", interPreloadLead)("interPreloadInMenu", interPreloadInMenu)("bannerStateOn",
                                                                                      bannerStateOn);
}
void ConsentServiceData::Fields(engine::Archive& a) { a("privacyUrl", privacyUrl)("termsUrl", termsUrl); }
void MediaServiceData::Fields(engine::Archive& a) {
  a("linkYoutube", linkYoutube)("linkDiscord", linkDiscord)("linkTelegram", linkTelegram)(
      "linkGoogleStore", linkGoogleStore)("shareMessageText", shareMessageText)("disclaimerAndroid",
                                                                                disclaimerAndroid);
}
void AdaptiveOrderDifficulty::Fields(engine::Archive& a) {
  a("orderNum", orderNum)("timeMultiplier", timeMultiplier);
}
// The whole list goes under one key, in the order it has; nothing here sorts it.
void AdaptiveDifficultyData::Fields(engine::Archive& a) { a("orders", orders); }
void ScreenResolutionData::Fields(engine::Archive& a) { a("multiplier", multiplier); }

}  // namespace core
