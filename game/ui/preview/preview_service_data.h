#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/state/player_record/inventory_mapper_data.h"

namespace ui {

// The stages on which things are shown; their templates carry a PreviewShowcaseView.
class PreviewServiceData : public engine::Asset {
 public:
  core::TemplateReference previewTemplate;
  core::TemplateReference PedestalPreviewTemplate;
  state::PreviewData skinPreviewData;  // where the camera stands for the dressed character
  void Fields(engine::Archive& a) override;
};

}  // namespace ui
