/*
 * Holds icon sizes, zoom, draw interval and the open and close channels of the map as one asset.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/event_channel.h"
#include "game/core/forward.h"

namespace core {

class MiniMapManagerData : public engine::Asset {
 public:
  float miniMapIconSizeMultiplier = 1;
  float fullMapIconSizeMultiplier = 2;
  int miniMapRenderFrameInterval = 2;  // drawn every so many frames
  float defaultZoom = 40;
  // Both channels are null until something sets them.
  VoidEventChannel* mapOpenEvent = nullptr;
  VoidEventChannel* mapCloseEvent = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
