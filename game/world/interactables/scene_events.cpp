#include "game/world/interactables/scene_events.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/ui.h"
#include "game/core/base/tags_layers.h"
#include "game/state/inventory/inventory_object.h"

namespace world {

using state::InventorySlot;

ItemCollectionEvent::ItemCollectionEvent(state::InventoryObject& inventory, state::ItemObject* item,
                                         ItemAmountComparator comparator, int amount)
    : _inventory(inventory), _item(item), _comparator(comparator), _amount(amount) {}

void ItemCollectionEvent::SetItem(state::ItemObject* item) {
  _item = item;
  _triggered = false;
  CheckCurrentSlot();
}

void ItemCollectionEvent::OnEnabled() {
  _listening.Add(_inventory.OnChanged, [this](InventorySlot& slot, int) { Check(slot, false); });
  _listening.Add(_inventory.OnLoaded, [this](InventorySlot& slot) { Check(slot, false); });
  _listening.Add(_inventory.OnCreated, [this](InventorySlot& slot) { Check(slot, false); });
  _listening.Add(_inventory.OnRemoved, [this](InventorySlot& slot) { Check(slot, true); });
  CheckCurrentSlot();
}

void ItemCollectionEvent::CheckCurrentSlot() {
  if (!_item) return;
  if (auto slot = _inventory.GetSlot(_item)) Check(*slot, false);
}

void ItemCollectionEvent::Check(const InventorySlot& slot, bool removed) {
  if (slot.IsTemporary() || slot.Item != _item) return;
  int amount = removed ? 0 : slot.Amount;
  bool holds = _comparator == ItemAmountComparator::Less    ? amount < _amount
               : _comparator == ItemAmountComparator::Great ? amount > _amount
                                                            : amount == _amount;
  if (!holds || (_triggered && eventTriggerType == EventTriggerType::Once)) return;
  _triggered = true;
  collected();
}

void MouseDownEvent::OnUpdate() {
  engine::Input& input = engine::TheInput();
  engine::Ui& ui = engine::TheUi();
  if (input.IsMouseCaptured()) return;
  for (const engine::Touch& touch : input.Touches()) {
    bool isTap = touch.phase == engine::TouchPhase::Ended && !engine::HasSlid(touch);
    if (isTap && !ui.BoxAt(touch.position) && IsAt(touch.position)) return OnMouseDownEvent();
  }
}

bool MouseDownEvent::IsAt(engine::Vec2 pixel) const {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return false;
  engine::Ray ray = camera->ScreenRay(pixel);
  engine::Hit hit;
  return engine::ThePhysics().Raycast(ray.origin, ray.direction, kReach,
                                      engine::LayerMask(core::TagsLayers::ShotLayers), &hit) &&
         hit.node == &GetNode();
}

InteractiveProxy::InteractiveProxy(engine::Node& target) : _target(target) {}

void InteractiveProxy::Interact() {
  if (auto* interactable = _target ? _target->GetComponent<IInteractable>() : nullptr)
    interactable->Interact();
}

}  // namespace world
