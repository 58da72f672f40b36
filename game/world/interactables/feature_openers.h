#pragma once
// Things in the street that open another feature's screen without a menu.

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/player/i_interactable.h"

namespace shop {
class UniteShopCategoryData;
}

namespace world {

// A trigger round a ring, for whoever stands still in it: others only walk past the shop, fight or look at the map there.
// While it is shut the ring is gone.
class InteractiveShopPopup : public engine::Component {
 public:
  static constexpr float TriggerCooldown = 30, StayTime = 0.8f;  // seconds
  static constexpr float Radius = 1.15f;                         // metres, of the ring that is seen

  InteractiveShopPopup(shop::UniteShopCategoryData* category, engine::Node& ring)
      : _category(category), _ring(ring) {}
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnDisabled() override { _visitor.Clear(); }
  void OnUpdate() override;

 private:
  shop::UniteShopCategoryData* _category;
  engine::Node& _ring;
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
