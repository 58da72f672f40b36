// What the phone puts into the gameplay scene, and its row there.

#include "game/core/start/provider_container.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/ui/phone/phone_screen.h"
#include "game/ui/phone/smartphone_module.h"
#include "game/ui/screens/screen_row.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/kit/item_manager.h"

namespace ui {
namespace {

const ScreenRow<PhoneScreen> screen("PhoneScreen");

void Init(scene::GamePlayHandler& game, SmartphoneModule& self) {
  core::ProviderContainer& services = *game.ProviderContainer;
  self.Init({.phone = *scene::GameObjects::GetSceneObject<PhoneScreen>(),
             .coroutines = game,
             .playerHandler = *game.PlayerHandler,
             .playerMachine = *game.PlayerMachine,
             .events = *game.EventMachine,
             .paycheck = *game.PaycheckHandler,
             .dayNightCycle = game.DayNightCycleHandler,
             .map = *game.MiniMapModule,
             .spawner = *game.ManualSpawnerController,
             .itemManager = *game.PlayerWalkingCamera->ItemManager(),
             .itemInfo = *game.UIManager->FPItemInfoUI,
             .inventory = game.InventoryMachine->Settings(),
             .mapper = *services.InventoryMapperProvider,
             .media = *services.MediaProvider,
             .screenShare = *services.ScreenShareProvider,
             .shop = *services.UniteShopProvider,
             .rentInventory = *game.RentInventoryProvider,
             .counters = *services.CountersProvider,
             .adverts = *services.AdvertsProvider,
             .battlePass = services.BattlePassProvider,
             .starterPass = *services.SbpProvider,
             .profileLeveling = *services.ProfileLevelingProvider,
             .collections = *services.CollectionsProvider});
}

const scene::SceneObject<SmartphoneModule> row(
    "SmartphoneModule",
    [](scene::GamePlayHandler& game) { return std::make_unique<SmartphoneModule>(*game.Data->appsSettings); },
    Init);

}  // namespace

}  // namespace ui
