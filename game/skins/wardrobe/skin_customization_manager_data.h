#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace skins {

class SkinCustomizationManagerData : public engine::Asset {
 public:
  core::TemplateReference skinCustomizer;  // carries a SkinCustomizer
  float rotationSensitivity = 160;         // degrees a second, by key
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
