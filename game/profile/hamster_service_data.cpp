#include "game/profile/hamster_service_data.h"

#include "engine/data/archive.h"
#include "game/shop/gifts/gift_day_item.h"

ENGINE_ASSET(profile::HamsterServiceData);

namespace profile {

void HamsterServiceData::Fields(engine::Archive& a) {
  a("active", active)("firstRunCooldown", firstRunCooldown)(
      "firstSessionTrackCooldown", firstSessionTrackCooldown)("trackCooldown", trackCooldown)(
      "isStaging", isStaging)("tokenStaging", tokenStaging)("tokenProduction", tokenProduction)(
      "promoId", promoId)("urlProduction", urlProduction)("urlStaging", urlStaging)(
      "methodLogin", methodLogin)("methodRegisterEvent", methodRegisterEvent)(
      "methodCreateCode", methodCreateCode)("maxLoginGroupsTries", maxLoginGroupsTries)(
      "maxLoginTries", maxLoginTries)("loginGroupAttemptsDelaySeconds", loginGroupAttemptsDelaySeconds)(
      "loginAttemptDelaySeconds", loginAttemptDelaySeconds)("timeoutSeconds", timeoutSeconds)(
      "redirectLimit", redirectLimit)("instructionUrl", instructionUrl)("defaultActionsCount",
                                                                        defaultActionsCount);
  a("welcomeGift", welcomeGift, engine::MayBeMissing);
}

}  // namespace profile
