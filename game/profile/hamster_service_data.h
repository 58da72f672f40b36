#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftPickupItem;
}

namespace profile {

// Promo codes of a partner. Without an address and a token nothing is sent.
class HamsterServiceData : public engine::Asset {
 public:
  bool active = true;                       // feature switch (becomes Config.HamsterEnabled)
  int64_t firstRunCooldown = 180;           // seconds; delay of the welcome screen
  int64_t firstSessionTrackCooldown = 180;  // seconds; first-session delay of deed tracking
  int64_t trackCooldown = 30;               // seconds; minimum gap between tracked deeds
  bool isStaging = true;                    // selects the staging or the production address and token
  std::string tokenStaging;                 // application token sent at login
  std::string tokenProduction;              // application token sent at login
  std::string promoId;                      // promotion id sent with events and code requests
  std::string urlProduction;                // base address of the API
  std::string urlStaging;                   // base address of the API
  std::string methodLogin;                  // method paths appended to the base address
  std::string methodRegisterEvent;          // method paths appended to the base address
  std::string methodCreateCode;             // method paths appended to the base address
  int maxLoginGroupsTries = 5;              // login retry groups
  int maxLoginTries = 10;                   // login tries per group
  int loginGroupAttemptsDelaySeconds = 30;  // pause before a new group
  int loginAttemptDelaySeconds = 1;         // pause between tries of a group
  int timeoutSeconds = 5;                   // time-out of each request
  int redirectLimit = 30;                   // redirects a request may follow
  std::string instructionUrl;
  std::vector<int> defaultActionsCount = {5, 7, 9, 9};  // deeds for each code of a day
  shop::GiftPickupItem* welcomeGift = nullptr;
  const std::string& Url() const { return isStaging ? urlStaging : urlProduction; }
  const std::string& Token() const { return isStaging ? tokenStaging : tokenProduction; }
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
