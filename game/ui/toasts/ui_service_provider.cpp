#include "game/ui/toasts/ui_service_provider.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/ui/toasts/item_received_toast_controller.h"
#include "game/ui/toasts/receive_item_screen.h"
#include "game/ui/toasts/reward_unlock_toast_screen.h"

namespace ui {

UIServiceProvider::UIServiceProvider(::ui::ReceiveItemScreen* receiveItemScreen,
                                     ::ui::RewardUnlockToastScreen* rewardUnlockToastScreen)
    : ReceiveItemScreen(receiveItemScreen), RewardUnlockToastScreen(rewardUnlockToastScreen) {}

UIServiceProvider::~UIServiceProvider() = default;

void UIServiceProvider::Init(state::InventoryMachine& inventory, state::EventMachine& events,
                             core::TimeScaleProvider& timeScale, services::AdvertsProvider& adverts,
                             pets::ProgressionProvider& upgrades, machines::ArcadeProvider& arcade) {
  ReceiveItemScreen->Init(events, timeScale, adverts);
  RewardUnlockToastScreen->Init(events, timeScale);
  _itemToasts = std::make_unique<ItemReceivedToastController>(*ReceiveItemScreen, events, inventory, adverts,
                                                              upgrades, arcade);
}

void UIServiceProvider::AddListeners() {
  RewardUnlockToastScreen->AddListeners();
  _itemToasts->AddListeners(core::ConfigProvider::Config->ShowReceiveItemScreen);
}

void UIServiceProvider::RemoveListeners() {
  if (RewardUnlockToastScreen) RewardUnlockToastScreen->RemoveListeners();
  if (_itemToasts) _itemToasts->RemoveListeners();
}

}  // namespace ui
