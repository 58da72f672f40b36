#pragma once

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class SkinCustomizationManagerData : public engine::Asset {
 public:
  TemplateReference skinCustomizer;  // the room with the mirror
  float rotationSensitivity = 3;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
