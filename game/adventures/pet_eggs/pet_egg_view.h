#pragma once
// An egg in the world: on its nest, in the player's hands, on a seat or in an incubator, dropped, or on a guard's back.

#include <string>

#include "engine/base/event.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/world/interactables/menu_entries.h"

namespace engine {
class Collider;
}  // namespace engine
namespace map {
class RadarTargetEntity;
}
namespace ui {
class RadialProgressView;
class WorldSign;
}  // namespace ui

namespace adventures {

struct PetEggPickupSettings;
struct PetEggPose;
struct PetEggSettings;

// Where a nest stands, and whose egg lies on it.
class PetEggPoint : public engine::Component {
 public:
  explicit PetEggPoint(const state::PetObject* pet) : Pet(pet) {}
  const state::PetObject* const Pet;
};

class PetEggNest : public engine::Component {
 public:
  explicit PetEggNest(engine::Node& anchor) : EggAnchor(anchor) {}
  const engine::Ref<engine::Node> EggAnchor;
};

class PetEggView : public engine::Component,
                   public world::ISimpleInteraction,
                   public world::IHoldInteraction {
 public:
  static constexpr float HalfHeight = 0.4f;  // metres

  engine::Event<PetEggView&> OnTakeEvent;

  // The nest's anchor is where it belongs. Without `holdRequired` a tap takes it there too.
  void Setup(const PetEggSettings& egg, engine::Node& point, const PetEggPickupSettings& pickup,
             bool holdRequired);
  const PetEggSettings& Egg() const { return *_egg; }
  engine::RigidBody& Body() const { return *_body; }
  bool WasTaken() const { return _wasHeld; }  // he has held it at least once in this scene
  bool IsAtPoint() const { return _isAtPoint; }
  bool IsFree() const { return GetNode().Parent() == nullptr; }  // at its nest, dropped, or on a guard

  // --- where it is ---
  void PlaceAtPoint();
  void Hold(engine::Node& holder, const PetEggPose& pose, int layer);
  void PutOn(engine::Node& parent, const PetEggPose& pose);
  void Drop(engine::Vec3 position, const engine::Quat& rotation, engine::Vec3 velocity);
  void Lift(engine::Node& bearer, float height);
  void SetFrozen(bool frozen);
  void SetSeen(bool seen) { _look->SetActive(seen); }  // until it is put elsewhere

  // --- taking it from its nest takes a while ---
  void UpdatePickup(engine::Vec3 player);
  void LosePickupProgress(float seconds);
  float GetHoldProgress() const override { return _pickupState.Progress; }
  bool IsHoldRequired() const override { return _isAtPoint && _isHoldRequired; }
  void SetHolding(bool isHolding) override { _pickupState.IsHolding = isHolding; }
  std::string GetButtonText() const override;
  void Interact() override { OnTakeEvent(*this); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct PickupState {
    bool IsHolding = false;
    float Progress = 0, PenaltyUntil = 0;  // 0 to 1; game time
  };
  void Detach();
  void Attach(engine::Node& parent, const PetEggPose& pose);
  void SetAtPoint(bool isAtPoint);
  void ShowSign(bool shown);

  const PetEggSettings* _egg = nullptr;
  const PetEggPickupSettings* _pickup = nullptr;
  engine::Ref<engine::Node> _point, _look, _bearer, _ray;  // the ray stands over its nest while it lies there
  engine::Ref<engine::Collider> _shell;
  engine::Ref<engine::RigidBody> _body;
  engine::Ref<map::RadarTargetEntity> _mapIcon;
  engine::Ref<ui::WorldSign> _sign;  // over a dropped one, and with the ring while it is being taken
  engine::Ref<ui::RadialProgressView> _progress;
  int _worldLayer = 0;
  float _bearerHeight = 0;
  bool _wasHeld = false, _isAtPoint = false, _isHoldRequired = true, _isDropped = false;
  PickupState _pickupState;
};

}  // namespace adventures
