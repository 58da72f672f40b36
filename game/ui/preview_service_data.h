#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace ui {

// Not built yet: the stages on which items are shown.
class PreviewServiceData : public engine::Asset {
 public:
  core::TemplateReference previewTemplate;
  core::TemplateReference PedestalPreviewTemplate;
  void Fields(engine::Archive& a) override;
};

}  // namespace ui
