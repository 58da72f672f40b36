/*
 * Holds the map settings for icon sizes, drawing interval and default zoom, plus two event
 * channels that stay null unless set.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/event_channel.h"
#include "game/core/base/forward.h"

namespace map {

class MiniMapManagerData : public engine::Asset {
 public:
  float miniMapIconSizeMultiplier = 1;
  float fullMapIconSizeMultiplier = 2;
  int miniMapRenderFrameInterval = 2;  // drawn every so many frames
  float defaultZoom = 40;
  // MiniMapModule subscribes to it only if it is set.
  core::VoidEventChannel* mapOpenEvent = nullptr;
  core::VoidEventChannel* mapCloseEvent = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace map
