#pragma once
// The screens that outlive a scene: the toasts, and the window for received things.

#include <memory>

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace ui {

class ItemReceivedToastController;
class ReceiveItemScreen;
class RewardUnlockToastScreen;

class UIServiceProvider {
 public:
  UIServiceProvider(::ui::ReceiveItemScreen* receiveItemScreen,
                    ::ui::RewardUnlockToastScreen* rewardUnlockToastScreen);
  ~UIServiceProvider();

  const engine::Ref<::ui::ReceiveItemScreen> ReceiveItemScreen;
  const engine::Ref<::ui::RewardUnlockToastScreen> RewardUnlockToastScreen;

  void Init(state::InventoryMachine& inventory, state::EventMachine& events,
            core::TimeScaleProvider& timeScale, services::AdvertsProvider& adverts,
            pets::ProgressionProvider&, machines::ArcadeProvider&);
  void AddListeners();
  void RemoveListeners();

 private:
  std::unique_ptr<ItemReceivedToastController> _itemToasts;
};

}  // namespace ui
