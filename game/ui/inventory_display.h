#pragma once
// The panel that lists what the player holds. A press on something for the hands takes it up.

#include <unordered_map>

#include "engine/scene/node.h"
#include "game/core/assets/icon_scope.h"
#include "game/state/inventory/inventory_object.h"

namespace engine {
class Template;
}
namespace player {
class CameraLook;
class InputManager;
}  // namespace player

namespace ui {

class InventoryDisplay : public engine::Component {
 public:
  state::InventoryObject* inventory = nullptr;
  // Makes an entry: a button, whose first child has the icon and whose second the label.
  const engine::Template* entryTemplate = nullptr;
  engine::Ref<engine::Node> displayContentHolder;  // where the entries go
  engine::Ref<engine::Node> displayParent;         // what is shown and hidden

  // Before it is switched on; without it the list stays as it is then.
  void Init(player::InputManager* inputManager, player::CameraLook* cameraLook,
            state::InventoryMachine* inventory);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  void OnSlot(state::InventorySlot&) { Refresh(); }
  void OnSlotChanged(state::InventorySlot&, int) { Refresh(); }
  void TogglePanel();
  engine::Ref<engine::Node> AddEntry(const state::InventorySlot& slot);

  player::InputManager* _inputManager = nullptr;
  player::CameraLook* _cameraLook = nullptr;
  state::InventoryMachine* _inventoryMachine = nullptr;
  std::unordered_map<state::InventoryObject::Slot, engine::Ref<engine::Node>> _displayed;
  core::IconScope _icons{"TarvikInventory"};
};

}  // namespace ui
