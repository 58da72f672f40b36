// Pictures of the shop's offers: podiums in the city, the sale's arch and windows, the main menu.
//   offer_pictures FOLDER [WIDTH HEIGHT]

#include <fmt/core.h>

#include "engine/content/content.h"
#include "engine/math/measures.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/offers/game_start_offers_handler.h"
#include "game/shop/offers/sale/discount_offer_handler.h"
#include "game/shop/offers/world/offers_map_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/story/story_player.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "tools/pictures/screens.h"

using engine::Vec3;

// Walks the player through the places where the shop sells something, then restarts into the main
// menu, with a picture at each stop. The street part sits in a block of its own, so the walker and
// the reference to the inventory are gone before Restart. What the menu part needs from the
// providers is fetched anew afterwards. Windows are closed before he is moved on, and without an
// arch the run ends with 1.
int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& run = screens.run;
  // No month has more than 31 days. Set before the street part, which cannot go on without the
  // sale's arch.
  engine::TheContent().Find<shop::DiscountOfferServiceData>("settings/sales")->monthlyDays = 31;
  const auto snap = [&](const char* name, double after) { screens.Shoot(name, after); };
  game::test::WithoutStory quiet;
  {
    game::test::Walker he(run);
    shop::GameStartOffersHandler::isOpen = true;
    auto& inventory = *core::ProviderContainer::Instance->InventoryMachine;
    const int money = inventory.GetMoneyAmount();
    // Leaves exactly 20 of debt whatever he had: with 500 the change is -520, which makes -20. The
    // same sum goes back after the picture, and he has his 500 again.
    inventory.ChangeMoneyAmount(-money - 20);
    snap("debt", 3);
    run.Tap("Close");
    run.Seconds(1);
    inventory.ChangeMoneyAmount(money + 20);
    he.PutAt({425, 0, -468}, 180);
    run.WaitFor("a podium",
                [] { return scene::GameObjects::GetSceneObject<shop::OfferPodiumView>() != nullptr; });
    snap("podium", 3);
    // Opens the offer through the podium's own interaction, so he need not stand at the exact
    // spot.
    scene::GameObjects::GetSceneObject<shop::OfferPodiumView>()->Interaction->TryShow();
    run.Seconds(1);
    run.Tap("BuyOffer");  // he can't pay for it
    snap("offer", 1);
    run.Tap("Close");
    run.Seconds(2);
    auto* arch = scene::GameObjects::GetSceneObject<shop::DiscountAttractor>();
    if (!arch) return fmt::print("No arch\n"), 1;
    // Both points are given in the arch's own space, 14 and 1 along its z axis, so they follow the
    // arch wherever it stands and however it is turned. The difference of the two gives the yaw
    // that makes him face it.
    const Vec3 before = arch->GetNode().ToWorld(Vec3(0, 0, 14)),
               under = arch->GetNode().ToWorld(Vec3(0, 0, 1));
    he.PutAt(before, engine::YawOf(under - before));
    snap("arch", 2);
    he.PutAt(under, 0);
    snap("sale", 2);
    run.Tap("ToTheShop");
    snap("shop", 2);
    run.Tap("WeaponsCategory");
    snap("reduced", 1.5);
    run.Tap("WeaponsAmmo");  // costs what it did, as food
    snap("rounds", 1.5);
    run.Tap("FoodCategory");
    snap("food_page", 1.5);
    run.Tap("VehiclesCategory");
    snap("vehicles", 1.5);
    run.Tap("Close");
    snap("after_the_shop", 2);
    run.Tap("Close");
    run.Seconds(1);
    he.PutAt({367, 0.1f, -291.5f}, 0);  // the mall's counters
    snap("counters", 2);
    he.PutAt({356, 0.1f, -291.8f}, 0);
    snap("cashier", 2);
    he.PutAt({50, 0.1f, 45.8f}, 0);
    snap("food", 2);
  }
  // Has to come before Restart, which then leads to the menu and not back to the street.
  core::BeginInMenu();
  run.Restart();
  run.WaitForScene("MainMenu");
  snap("menu", 3);
  run.Tap("Offer_offer_night_shift");
  snap("menu_offer", 1);
  run.Tap("Close");
  run.Seconds(1);
  core::ProviderContainer::Instance->UniteShopProvider->Show("main_menu");
  snap("page", 2);
}
