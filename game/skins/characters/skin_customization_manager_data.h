#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace skins {

class SkinCustomizationManagerData : public engine::Asset {
 public:
  core::TemplateReference skinCustomizer;  // the room with the mirror
  float rotationSensitivity = 3;
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
