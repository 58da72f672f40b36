#pragma once
// The player carries an egg in both hands, or beside him in his car. Whatever else he does with his hands drops it.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/state/modes/vehicle_exit_reason.h"
#include "game/vehicles/features/seats/cargo.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace player {
class PlayerHandler;
class PlayerWalkingCamera;
}  // namespace player
namespace weapons {
class ItemManager;
class ItemSettings;
}  // namespace weapons

namespace adventures {

class PetEggView;
struct PetEggCarrySettings;

class PetEggCarrier : public engine::Tracked, public vehicles::IVehiclePassenger, public vehicles::ICargo {
 public:
  static constexpr float DropCenterBelowCamera = 0.5f, EggRadius = 0.3f, EggHalfHeight = 0.4f;  // metres
  static constexpr float PushDistance = 0.9f, PushMaxHeightDifference = 1.5f;                   // metres

  PetEggCarrier(const PetEggCarrySettings& settings, engine::Node& handsView,
                player::PlayerHandler& playerHandler, player::PlayerWalkingCamera& camera,
                state::InventoryMachine& inventory);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void UpdateFrame();

  engine::Event<> OnHeldChangedEvent;
  engine::Event<PetEggView&> OnTakenEvent;
  engine::Event<> OnLostEvent;  // he had one when he died

  PetEggView* Held() const { return _held.Get(); }
  void Take(PetEggView& egg);
  void Drop();
  PetEggView* Release();  // out of his hands; whoever calls it puts it somewhere
  void ReturnEggs();      // all of them to their nests

  // --- for the guards ---
  bool IsDropped(const PetEggView& egg) const;
  void Lift(const PetEggView& egg);
  void DropAt(PetEggView& egg, engine::Vec3 position);

  engine::Vec3 GetPosition() const override;
  void OnEnterVehicle(player::RigUniversal& seat) override;
  void OnExitVehicle() override;

 private:
  void HideWeapon();
  void ShowHands();
  void RefreshHeldIcon();
  bool HasHandsInHand() const;
  void HoldInHands();
  void BringBackItem(const state::ItemObject* chosen);
  void OnWeaponChanged(weapons::ItemSettings* item);
  void OnPlayerVehicleEnter(vehicles::IEnterableVehicle* vehicle);
  void LeaveSeat();
  void Push(PetEggView& egg, engine::Vec3 offset, engine::Vec3 playerVelocity) const;

  const PetEggCarrySettings& _settings;
  engine::Ref<engine::Node> _handsView, _holder, _camera;
  player::PlayerHandler& _playerHandler;
  state::InventoryMachine& _inventory;
  weapons::ItemManager& _itemManager;
  core::Subscriptions _listening;
  std::vector<engine::Ref<PetEggView>> _dropped;
  engine::Ref<PetEggView> _held;
  state::ItemObject* _previousItem = nullptr;  // what he held before
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  bool _isSeated = false;
};

}  // namespace adventures
