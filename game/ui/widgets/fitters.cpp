#include "game/ui/widgets/fitters.h"

#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/ui.h"
#include "game/core/screens/advert_room.h"
#include "game/core/start/provider_container.h"
#include "game/services/adverts/adverts_provider.h"

namespace ui {

static float BannerPixels() {
  auto* container = core::ProviderContainer::Instance;
  if (!container || !container->AdvertsProvider->IsPlayerReadyForBanner()) return 0;
  float height = container->AdvertsProvider->GetBannerSize().y;
  return std::max(height, 0.0f);
}

void AdvertRoomKeeper::OnUpdate() { core::AdvertRoom::Pixels = BannerPixels(); }
void AdvertRoomKeeper::OnDisabled() { core::AdvertRoom::Pixels = 0; }

void SafeAreaFitter::OnUpdate() {
  auto* canvas = GetNode().GetInParents<engine::Canvas>();
  if (!canvas || !canvas->IsEnabled()) return;
  engine::Vec3 pixels;
  if (_mode != SafeAreaMode::OnlyVertical && !canvas->safeArea) {
    engine::Rect safe = engine::TheUi().SafeArea();
    pixels.x = safe.x;
    pixels.z = engine::TheUi().ScreenSize().x - safe.Right();
  }
  const float banner = _useBanner ? BannerPixels() : 0;
  if (_mode != SafeAreaMode::OnlyHorizontal && banner > 0) pixels.y = banner + BannerExtraOffset;
  engine::Vec3 insets = pixels / canvas->Scale();
  if (std::exchange(_insets, insets) == insets) return;
  GetNode().Require<engine::Box>().Fill(insets.x, insets.y, insets.z, 0);
}

void GridCellSizeFitter::OnUpdate() {
  float height = GetNode().Require<engine::Box>().ActualSize().y;
  if (std::fabs(height - _height) < 0.001f) return;
  _height = height;
  auto& grid = GetNode().Require<engine::LayoutGroup>();
  float side = std::min(height * _sizeMultiplayer, _maxSize);
  grid.cell = {side, side};
  grid.Mark();
}

}  // namespace ui
