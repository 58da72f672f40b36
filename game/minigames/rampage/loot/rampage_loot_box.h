#pragma once
// A box that a boss has left (the template "things/loot_box"). DroppedLootBoxHandler spawns it and says what is in it.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/player/i_interactable.h"

namespace engine {
class FeedbackPlayer;
}
namespace shop {
class GiftPickupItem;
}
namespace ui {
class AbstractRunnable;
}

namespace minigames {

class RampageLootBox : public engine::Component, public player::IInteractable {
 public:
  std::string Id;                                   // of its entry
  shop::GiftPickupItem* pickupItem = nullptr;       // known once he opens it
  engine::Ref<ui::AbstractRunnable> openAnimation;  // may be missing
  engine::Ref<engine::FeedbackPlayer> enableFeedback;

  engine::Event<RampageLootBox&> OnInteract, OnClaimed;

  void Interact() override;
  void OnCreated() override;
  void OnDisabled() override { _isOpening = false; }

 private:
  void Claim();
  bool _isOpening = false;
};

}  // namespace minigames
