/*
 * Declares the settings of two outside services and of the countdown before an advert as engine
 * assets. A field added to one of them must also be listed in its Fields to reach the archive.
 */
#pragma once

#include <string>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace services {

class AppsFlyerServiceData : public engine::Asset {
 public:
  std::string devKey, appId;
  bool isDebug = false;
  void Fields(engine::Archive& a) override;
};
class TikTokServiceData : public engine::Asset {
 public:
  std::string AndroidAppId, AndroidTikTokAppId, AndroidAppSecret;
  void Fields(engine::Archive& a) override;
};
// The countdown before an advert.
class BreakPauseServiceData : public engine::Asset {
 public:
  core::TemplateReference screenTemplate;
  float duration = 3;  // seconds
  void Fields(engine::Archive& a) override;
};

}  // namespace services
