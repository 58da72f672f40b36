#pragma once
// Opens the shop for every feature, at a page or at one thing. One window at a time.

#include <functional>
#include <memory>
#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/shop/window/shop_window_links.h"

namespace shop {

class MmUniteOffersPresenter;
class UniteShopCategoryData;
class UniteShopScreenPresenter;

class UniteShopProvider : public engine::Tracked {
 public:
  UniteShopProvider(ShopProvider& shop, state::PlayerProvider& player, ui::PreviewProvider& preview,
                    state::InventoryMachine& inventory, state::EventMachine& events, TimerProvider& timers,
                    state::CountersProvider& counters, core::SessionTimerProvider& session,
                    core::PlatformProvider& platform, NewMonetizationProvider& limits,
                    state::Storage<GiftsStorage>& gifts);
  ~UniteShopProvider();
  engine::Task<> Initialize();  // fetches the pictures of the offers

  std::function<bool()> CanShow;       // others may keep it closed
  std::function<bool()> IsPlayerDown;  // set by the city
  bool HasScreen() const { return _shopPresenter != nullptr; }
  engine::Event<> OnShowEvent, OnCloseEvent, OnCloseByUserEvent;

  // `source`: where the player came from, for the reports.
  void Show(const std::string& source);
  void Show(UniteShopCategoryData* category, const std::string& source);
  void Show(const ProductItemData* product, const std::string& source);
  void ShowClothes(const std::string& source, const state::ItemObject* outfit = nullptr);
  void ShowVehicles(const std::string& source);
  void ShowWeapons(const std::string& source);
  void ShowBalance(const std::string& source);
  void Close();  // without an advert

  // --- the offers in the main menu ---
  engine::Event<> OnMainMenuOfferShowEvent, OnMainMenuOfferHideEvent;
  engine::Task<> InitMainMenuOffers(engine::Node& view);
  void DisposeMainMenuOffers();

  void UnloadSprites();
  void Dispose();

 private:
  static engine::Task<> CreateMainMenuOffers(engine::Ref<UniteShopProvider> self,
                                             std::shared_ptr<MmUniteOffersPresenter> offers);
  bool Open(const std::string& source, const std::function<void(UniteShopScreenPresenter&)>& select);
  void OnPlayerCloses();
  void TearDown(bool isUserAction);

  ShopWindowLinks _links;
  std::unique_ptr<UniteShopScreenPresenter> _shopPresenter;
  std::shared_ptr<MmUniteOffersPresenter> _mainMenuOffersPresenter;
};

}  // namespace shop
