#pragma once
// On the node of every pet that moves: the one place where features reach its parts. Two marks of its motions come out
// of it as events.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/pets/pet_type.h"

namespace engine {
class BoxCollider;
class Template;
}  // namespace engine
namespace npc {
class NpcBrain;
}
namespace vehicles {
class VehicleWeaponView;
}
namespace weapons {
class WeaponFollower;
}

namespace pets {

class InteractiveMenuColliderEnabler;
class PetChargeAttack;
class PetMount;
class PetVehicleCollisionConfig;
class PetVehicleTriggerReceiver;

class PetView : public engine::Component {
 public:
  engine::Ref<npc::NpcBrain> Brain;
  engine::Ref<PetChargeAttack> ChargeAttack;  // may be missing, as all down to InfoViewPoint
  engine::Ref<engine::Node> DamageOwner;      // whose its hits count as
  engine::Ref<weapons::WeaponFollower> WeaponFollower;
  engine::Ref<vehicles::VehicleWeaponView> WeaponView;
  engine::Ref<PetMount> Mount;
  engine::Ref<engine::Node> PoopSpawnPoint;
  engine::Ref<engine::Node> InfoViewPoint;  // where its name and bars hang
  bool CanAttack = true;
  PetType Type = PetType::None;

  engine::Event<> OnPoopSpawnRequested, OnDigRewardRequested;
  void SpawnPoopFromAnimationEvent() { OnPoopSpawnRequested(); }
  void GiveDigRewardFromAnimationEvent() { OnDigRewardRequested(); }

  engine::Vec3 GetParentColliderSize() const;  // of its body's box
  void InitializeDamageOwner(engine::Node* owner) { DamageOwner = owner; }
  void InitializeVehicleCollision(const PetVehicleCollisionConfig* config);
  void InitializeInteractiveMenu(const engine::Template* menu);  // once in its life
  void FinishKnockback();
  void ResetState();

  bool IsKnockedBack() const;
  bool CanRide() const { return Mount.IsAlive(); }
  bool IsRidden() const;

  void OnCreated() override;

 private:
  void OnMark(std::string_view mark, float weight);

  engine::Ref<PetVehicleTriggerReceiver> _vehicleTriggerReceiver;
  engine::Ref<InteractiveMenuColliderEnabler> _interactiveMenuColliderEnabler;
  engine::Ref<engine::BoxCollider> _boxCollider;
};

// On the node of the pet's menu: keeps what the player's look meets just inside the pet's body.
class InteractiveMenuColliderEnabler : public engine::Component {
 public:
  static constexpr float ColliderSizeOffset = 0.05f;  // m

  explicit InteractiveMenuColliderEnabler(engine::BoxCollider& collider) : _boxCollider(collider) {}
  engine::BoxCollider& Collider() const { return _boxCollider; }
  void ResetState();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::BoxCollider& _boxCollider;
};

}  // namespace pets
