#pragma once

#include "engine/scene/node.h"
#include "game/core/forward.h"
#include "game/state/save_machine.h"
#include "game/ui/button_presenter.h"

namespace profile {

// Not built yet: partner codes cannot be redeemed.
class HamsterProvider {
 public:
  HamsterProvider(core::ProviderContainer&, core::PlatformProvider&, core::SessionTimerProvider&,
                  HamsterServiceData*, state::Storage<state::HamsterStorage>&, state::CountersProvider&,
                  services::AdvertsProvider&, core::ConfigProvider&, state::SaveMachine&,
                  state::EventMachine&, shop::GiftsProvider&) {}
  ui::ButtonPresenterPtr CreateButton(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() {}
};

}  // namespace profile
