#pragma once

#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"
#include "game/ui/button_presenter.h"

namespace profile {

struct HamsterStorage;

// Not built yet: partner codes cannot be redeemed.
class HamsterProvider {
 public:
  HamsterProvider(core::ProviderContainer&, core::PlatformProvider&, core::SessionTimerProvider&,
                  HamsterServiceData*, state::Storage<HamsterStorage>&, state::CountersProvider&,
                  services::AdvertsProvider&, core::ConfigProvider&, state::SaveMachine&,
                  state::EventMachine&, shop::GiftsProvider&) {}
  ui::ButtonPresenterPtr CreateButton(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() {}
};

}  // namespace profile
