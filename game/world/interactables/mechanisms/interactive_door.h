#pragma once

#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/player/i_interactable.h"

namespace engine {
class NavObstacle;
}

namespace world {

enum class InventoryComparisonType { Any, All };

// Beside a door: what the player must own to use it. What he has only rented does not count.
class InventoryRequirement : public engine::Component {
 public:
  // Without either it lets everybody through.
  InventoryRequirement(state::InventoryObject* inventory, state::EventMachine* events)
      : _inventory(inventory), _events(events) {}

  std::vector<state::ItemObject*> items;
  InventoryComparisonType comparison = InventoryComparisonType::Any;
  core::WordIDs requirementText = core::kEmptyWord;

  bool IsMet() const;
  bool HasAccess() const;  // a no is told to the player

 private:
  state::InventoryObject* _inventory;
  state::EventMachine* _events;
};

// Turns about its node, which is the hinge. It stops nobody while it swings.
class InteractiveDoor : public engine::Component, public player::IInteractable {
 public:
  engine::Vec3 axis{0, 1, 0};  // of its Euler angles
  float maxAngle = 100;        // degrees
  float duration = 0.3f;       // seconds
  core::EffectName openSoundEffectName = core::EffectName::WoodDoorOpen;
  core::EffectName closeSoundEffectName = core::EffectName::WoodDoorClose;
  bool doorOpen = false;  // set it before the door wakes, for one that is built open

  bool IsOpened() const { return doorOpen; }
  bool IsLocked() const { return _requirements && !_requirements->IsMet(); }
  void Interact() override;
  // At once and unheard. Without force it leaves a swinging door alone.
  void SetState(bool isOpen, bool force);
  void SetStateForceless(bool isOpen) { SetState(isOpen, false); }
  void CloseDoorForceless();

  void OnCreated() override;

 private:
  void InteractDoor();
  engine::Tween Swing(float seconds);
  void SetSolid(bool solid);

  engine::Vec3 _originalRotationEuler;
  std::vector<engine::Ref<engine::Collider>> _colliders;
  engine::Ref<engine::NavObstacle> _navMeshObstacle;
  engine::Ref<InventoryRequirement> _requirements;
  engine::Tween _doorTween;
};

}  // namespace world
