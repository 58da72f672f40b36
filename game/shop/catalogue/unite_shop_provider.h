#pragma once

#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

class UniteShopCategoryData;
struct GiftsStorage;

// Not built yet: the shop has no screen.
class UniteShopProvider {
 public:
  UniteShopProvider(ShopProvider&, state::PlayerProvider&, ui::PreviewProvider&, state::InventoryMachine&,
                    state::EventMachine&, TimerProvider&, state::CountersProvider&,
                    core::SessionTimerProvider&, core::PlatformProvider&, NewMonetizationProvider&,
                    state::Storage<GiftsStorage>&) {}
  engine::Task<> Initialize() { return engine::Task<>::Done(); }

  std::function<bool()> CanShow;  // others may keep it closed
  bool HasScreen() const { return false; }
  engine::Event<> OnShowEvent, OnCloseEvent;
  engine::Event<> OnMainMenuOfferShowEvent, OnMainMenuOfferHideEvent;
  engine::Task<> InitMainMenuOffers(engine::Node& view) {
    view.SetActive(false);
    return engine::Task<>::Done();
  }
  void DisposeMainMenuOffers() {}
  void Show(const std::string& placement) { (void)placement; }
  void ShowBalance(const std::string& placement) { Show(placement); }  // where money and tokens are had
  void ShowWeapons(const std::string& placement) { Show(placement); }
  void ShowVehicles(const std::string& placement) { Show(placement); }
  void Show(const UniteShopCategoryData*, const std::string& placement) { Show(placement); }
  void Show(const ProductItemData*, const std::string& placement) { Show(placement); }
  void Close() {}
  void Dispose() {}
};

}  // namespace shop
