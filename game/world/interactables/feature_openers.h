#pragma once
// Things in the street that open another feature's screen without a menu.

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/player/i_interactable.h"

namespace shop {
class UniteShopCategoryData;
}

namespace world {

// A ring with a trigger, for whoever stands still in it: others only walk past the shop.
class InteractiveShopPopup : public engine::Component {
 public:
  static constexpr float TriggerCooldown = 30, StayTime = 0.8f;  // seconds
  static constexpr float Radius = 1.15f;                         // metres, of the ring that is seen

  explicit InteractiveShopPopup(shop::UniteShopCategoryData* category) : _category(category) {}
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnDisabled() override { _visitor.Clear(); }
  void OnUpdate() override;

 private:
  shop::UniteShopCategoryData* _category;
  engine::Ref<engine::Node> _visitor;  // until it has opened for him
  engine::Vec3 _place;                 // where he was in the last frame
  float _stoodFor = 0;                 // seconds
  float _lastTrigger = 0;              // game time from which it opens again
};

// Dead while the arcade is locked.
class InteractiveArcadeMachine : public engine::Component, public player::IInteractable {
 public:
  static constexpr auto Feature = core::ProfileLevelingUnlockableFeature::Arcade;
  void Interact() override;
};

}  // namespace world
