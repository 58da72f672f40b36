#pragma once
// The look of the banners.

#include <string>

#include "engine/ui/make.h"

namespace ui {

struct RibbonColors {
  engine::Color dark, light;
  static const RibbonColors kPolice, kDanger, kSuccess, kGold;
  void PutOn(engine::Image& image) const;
};

// A bright strip with a white edge that fills its parent but for these margins; its name is "Ribbon".
engine::make::Element Ribbon(const RibbonColors& colors, float radius, engine::Padding margins = {});
// Rays of light behind something precious; they turn while they are switched on.
engine::make::Element Rays(float size, engine::Color color);

}  // namespace ui
