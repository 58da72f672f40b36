#include "game/ui/preview/preview_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(ui::PreviewServiceData);

namespace ui {

void PreviewServiceData::Fields(engine::Archive& a) {
  a("previewTemplate", previewTemplate)("PedestalPreviewTemplate", PedestalPreviewTemplate);
  a("skinPreviewData", skinPreviewData);
}

}  // namespace ui
