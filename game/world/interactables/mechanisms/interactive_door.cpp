/*
 * Swings a door between two angles and decides who may use it. Interact asks the requirement
 * beside the door, if there is one, and InteractDoor then flips `doorOpen` and starts a Swing;
 * SetState and CloseDoorForceless move the door without asking. `doorOpen` says where the door is
 * going, not where it is, and has to be set before Swing, which reads its direction from it.
 */
#include "game/world/interactables/mechanisms/interactive_door.h"

#include <algorithm>

#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/world/interactables/surroundings.h"

namespace world {

bool InventoryRequirement::IsMet() const {
  if (!_inventory || !_events) return true;
  auto isOwned = [this](const state::ItemObject* item) { return _inventory->HasPersistentItem(item); };
  // With an empty list, Any lets nobody through and All lets everybody.
  return comparison == InventoryComparisonType::Any ? std::ranges::any_of(items, isOwned)
                                                    : std::ranges::all_of(items, isOwned);
}

bool InventoryRequirement::HasAccess() const {
  bool isMet = IsMet();
  // `_events` is set here, since IsMet says yes without it.
  if (!isMet) _events->FireFailNotify(requirementText);
  return isMet;
}

void InteractiveDoor::OnCreated() {
  engine::Node& node = GetNode();
  _navMeshObstacle = node.GetComponent<engine::NavObstacle>();
  if (_navMeshObstacle) {
    _navMeshObstacle->carves = false;
    _navMeshObstacle->carvingMoveThreshold = 0.1f;
  }
  _requirements = node.GetComponent<InventoryRequirement>();
  for (auto* collider : node.GetBelow<engine::Collider>(true)) _colliders.emplace_back(collider);
  // Keeps the shut angles even if the door is built open: standing at 130 degrees with a
  // `maxAngle` of 100, it is shut at 30.
  _originalRotationEuler = node.LocalRotation().Euler() - (doorOpen ? axis * maxAngle : engine::Vec3());
}

void InteractiveDoor::Interact() {
  if (!_requirements || _requirements->HasAccess()) InteractDoor();
}

void InteractiveDoor::InteractDoor() {
  doorOpen = !doorOpen;
  PlayEffect(doorOpen ? openSoundEffectName : closeSoundEffectName, GetNode().Position());
  _doorTween.Stop();
  _doorTween = Swing(duration);
}

void InteractiveDoor::SetState(bool isOpen, bool force) {
  // Nothing happens if it is already there or on its way there, even with force.
  if (isOpen == doorOpen || (!force && !_doorTween.IsOver())) return;
  doorOpen = isOpen;
  _doorTween.Stop();
  // Goes through the same tween as a real swing, so that colliders and obstacle are set by the
  // same callbacks.
  Swing(0);
}

void InteractiveDoor::CloseDoorForceless() {
  if (doorOpen && _doorTween.IsOver()) InteractDoor();
}

// From the other end of its way to where `doorOpen` wants it.
engine::Tween InteractiveDoor::Swing(float seconds) {
  engine::Vec3 shut = _originalRotationEuler, open = shut + axis * maxAngle;
  // `isOpen` is copied now, so the callback speaks of this swing even if `doorOpen` has been
  // flipped since.
  auto arrive = [this, isOpen = doorOpen] {
    // People search their way through a shut door, which they open, but not through the leaf of an open one.
    if (_navMeshObstacle) _navMeshObstacle->carves = isOpen;
    SetSolid(true);
  };
  return engine::TweenLocalRotation(
      GetNode(), doorOpen ? shut : open, doorOpen ? open : shut,
      {.duration = seconds, .onStart = [this] { SetSolid(false); }, .onComplete = arrive});
}

void InteractiveDoor::SetSolid(bool solid) {
  for (auto& collider : _colliders) {
    // A collider may have been destroyed since OnCreated gathered them.
    if (collider) collider->SetEnabled(solid);
  }
}

}  // namespace world
