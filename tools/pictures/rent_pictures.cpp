// Pictures of what is given and lent: gifts, packs, the inventory, rents on the display and their end.
//
//   rent_pictures FOLDER [WIDTH HEIGHT]

#include <string>

#include "engine/content/content.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/rent/inventory/rent_inventory_provider.h"
#include "game/shop/rent/offers/rent_ad_offer_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/shop/rent/rent_service_data.h"
#include "game/shop/window/pages/unite_special_item.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/storage/storage.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"
#include "tools/pictures/screens.h"

int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& run = screens.run;
  game::test::SavedGame{.items = {{"items/money", 4200}, {"items/pistol", 1}, {"items/pico", 1}}}.Store();
  game::test::WaitForStreet(run);
  auto& game = *scene::GamePlayHandler::Instance;
  auto& services = *core::ProviderContainer::Instance;
  auto shot = [&](const char* name, double after = 0.6) { screens.Shoot(name, after); };
  auto item = [](const char* key) { return engine::TheContent().Find<state::ItemObject>(key); };

  services.EventMachine->FireGiftsShow();
  shot("gifts_wait", 1);
  run.Tap("Close");
  run.Seconds(1);
  services.GiftsProvider->GetStorage().GetData().lastReceivedTime = 1;
  services.EventMachine->FireGiftsShow();
  shot("gifts_ready", 1);
  run.Tap("TakeGift");
  run.Seconds(2.5);

  game.RentInventoryProvider->ShowScreen(shop::RentInventoryType::Vehicles);
  shot("inventory", 1);
  run.Tap("Weapons");
  shot("inventory_weapons", 1);
  run.Tap("Inventory/Close");
  run.Seconds(1);

  engine::Ref<engine::Node> tiles;
  core::IconScope icons;
  auto row = engine::make::Row(24).Center();
  engine::make::Screen("Packs", core::CanvasOrder::kWindows)
      .With(engine::make::Shade(0.5f), row.Keep(tiles))
      .Build();
  for (const char* name : {"money_advert", "money_small", "money_big", "tokens_small", "drop_coin_purse"}) {
    auto& product = *engine::TheContent().Find<shop::ProductItemData>(std::string("products/") + name);
    services.ShopProvider->LoadOffersSprites({&product});
    auto& tile = shop::UniteSpecialItem::Make(name).Build(*tiles).Require<shop::UniteSpecialItem>();
    tile.Initialize(product, nullptr);
    tile.Fill(*services.ShopProvider, icons);
    if (product.currency == core::CurrencyType::Timed) tile.SetTimer("03:59:10");
  }
  shot("packs");
  tiles->Parent()->Destroy();

  auto& data = *engine::TheContent().Find<shop::RentServiceData>("settings/rent");
  data.weaponDuration = 12;
  game.Machine->Wanted();
  game.RentProvider->RentWeapon(dynamic_cast<state::WeaponObject&>(*item("items/crossbow")), 20, true);
  shot("display", 10.5);
  shot("rent_over", 3);
  run.Tap("RentOffer/Close");
  run.Seconds(2);
  game.RentAdOfferProvider->TryOffer(item("items/rocket_launcher"), "collection");
  shot("ad_offer");
}
