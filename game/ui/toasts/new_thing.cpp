// A weapon or vehicle that he buys at a counter and never had is shown in a window; in a line when he fights, or when
// something else has come up by then.

#include "engine/async/routine.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/player/hud/at_leisure.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/toasts/receive_item_screen.h"
#include "game/ui/toasts/ui_service_provider.h"

namespace ui {
namespace {

class NewThing : public engine::Component {
 public:
  explicit NewThing(scene::GamePlayHandler& game) : _game(game) {}

  void OnStarted() override {
    if (!_game.PaycheckHandler) return;  // the street failed to start
    _game.InventoryMachine->State.OnCreatedEvent.Add(this, &NewThing::OnGiven);
    _game.PaycheckHandler->OnItemPurchased.Add(
        this, [this](auto&&...) { StartCoroutine(Show(engine::TheClock().FrameCount())); });
  }

 private:
  // A weapon that comes with its ammunition is given after the purchase is told.
  void OnGiven(state::InventorySlot& slot) {
    const bool isPrecious = dynamic_cast<state::WeaponObject*>(slot.Item) ||
                            dynamic_cast<state::VehicleObject*>(slot.Item) ||
                            dynamic_cast<state::PetObject*>(slot.Item);
    if (isPrecious && !slot.IsTemporary()) _thing = slot.Item, _frame = engine::TheClock().FrameCount();
  }

  engine::Routine Show(int frame) {
    constexpr float kPaying = 0.5f;  // seconds: he sees the money go first
    co_yield engine::Wait::Seconds(kPaying);
    if (!_thing || _frame != frame) co_return;
    const state::ItemObject* thing = std::exchange(_thing, nullptr);
    if (!player::IsAtLeisure(_game)) {
      _game.EventMachine->FireQuickMessageWithIcon(thing->GetNameTranslation(), thing->Icon());
      co_return;
    }
    _game.UIManager->HideAllMenus();  // the counter's would shine through; it is back when he goes on
    _game.ProviderContainer->UIServiceProvider->ReceiveItemScreen->ShowLootData(
        {.Title = thing->GetNameTranslation(), .Icon = thing->Icon(), .Item = thing});
  }

  scene::GamePlayHandler& _game;
  const state::ItemObject* _thing = nullptr;  // the last that was given to him
  int _frame = 0;
};

const scene::ScenePart part("NewThing", [](scene::SceneBuild& build) {
  build.Add("NewThing").AddComponent<NewThing>(build.game);
});

}  // namespace
}  // namespace ui
