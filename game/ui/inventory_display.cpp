#include "game/ui/inventory_display.h"

#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/instantiate.h"
#include "game/core/text/numbers.h"
#include "game/player/camera/camera_look.h"
#include "game/player/input/player_input_manager.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace ui {
namespace {

std::string LabelOf(const state::InventorySlot& slot) {
  bool isCounted = slot.Item->type != state::ItemType::Equipment && !slot.Item->isFirstPersonItem;
  return isCounted ? "x" + core::Number(slot.Amount) : "";
}

}  // namespace

void InventoryDisplay::Init(player::InputManager* inputManager, player::CameraLook* cameraLook,
                            state::InventoryMachine* machine) {
  _inputManager = inputManager;
  _cameraLook = cameraLook;
  _inventoryMachine = machine;
}

void InventoryDisplay::OnEnabled() {
  Refresh();
  if (!_inventoryMachine) return;
  state::InventoryState& state = _inventoryMachine->State;
  state.OnLoadedEvent.Add(this, &InventoryDisplay::OnSlot);
  state.OnCreatedEvent.Add(this, &InventoryDisplay::OnSlot);
  state.OnChangedEvent.Add(this, &InventoryDisplay::OnSlotChanged);
  state.OnRemovedEvent.Add(this, &InventoryDisplay::OnSlot);
  if (_inputManager) _inputManager->toggleInventoryUI.Add(this, &InventoryDisplay::TogglePanel);
}

void InventoryDisplay::OnDisabled() {
  if (!_inventoryMachine) return;
  state::InventoryState& state = _inventoryMachine->State;
  state.OnLoadedEvent.Remove(this, &InventoryDisplay::OnSlot);
  state.OnCreatedEvent.Remove(this, &InventoryDisplay::OnSlot);
  state.OnChangedEvent.Remove(this, &InventoryDisplay::OnSlotChanged);
  state.OnRemovedEvent.Remove(this, &InventoryDisplay::OnSlot);
  if (_inputManager) _inputManager->toggleInventoryUI.Remove(this, &InventoryDisplay::TogglePanel);
}

void InventoryDisplay::Refresh() {
  for (const state::InventoryObject::Slot& slot : inventory->GetItems()) {
    engine::Ref<engine::Node>& entry = _displayed[slot];
    if (!entry) entry = AddEntry(*slot);
    entry->Child(1).Require<engine::Label>().SetText(LabelOf(*slot));
  }
  std::erase_if(_displayed, [&](auto& shown) {
    if (inventory->HasSlot(*shown.first)) return false;
    if (shown.second) shown.second->Destroy();
    return true;
  });
}

engine::Ref<engine::Node> InventoryDisplay::AddEntry(const state::InventorySlot& slot) {
  engine::Placement placement;
  placement.parent = displayContentHolder.Get();
  engine::Node& entry = core::Instantiate(*entryTemplate, placement);
  _icons.Bind(entry.Child(0).GetComponent<engine::Image>(), slot.Item->Icon());
  if (slot.Item->isFirstPersonItem) {
    entry.Require<engine::Button>().OnClick.Add(this, [this, item = slot.Item] {
      inventory->Show(item);
      if (_inputManager) _inputManager->ToggleInventoryUI();
    });
  }
  return entry;
}

void InventoryDisplay::TogglePanel() {
  bool isShown = !displayParent->IsActiveSelf();
  displayParent->SetActive(isShown);
  if (isShown) _icons.MarkOpened();
  _cameraLook->canRotateCamera = !_cameraLook->canRotateCamera;
}

}  // namespace ui
