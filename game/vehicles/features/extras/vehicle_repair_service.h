#pragma once
// Offers a repair on the spot once the player's vehicle has lost most of its health. Jobs repair their own.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/scene/payments/payment.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class IDamage;
class PaycheckHandler;
}  // namespace scene

namespace vehicles {

class IEnterableVehicle;
class RepairScreen;

class VehicleRepairService : public engine::Tracked {
 public:
  VehicleRepairService(player::PlayerHandler& playerHandler, scene::PaycheckHandler& paycheck,
                       const RepairServiceData& data, const core::Config& config,
                       const state::InventoryMapperProvider& inventoryMapperProvider)
      : _playerHandler(playerHandler),
        _paycheck(paycheck),
        _data(data),
        _config(config),
        _inventoryMapperProvider(inventoryMapperProvider) {}
  void AddListeners();
  void RemoveListeners();
  void Dispose();

 private:
  void OnPlayerVehicleEnter();
  void OnVehicleExit();
  void InitializeScreen();
  void UpdateState();
  void ShowScreen();
  void HideScreen();
  void DestroyScreen();
  void Pay(int price, core::PaymentType type);

  player::PlayerHandler& _playerHandler;
  scene::PaycheckHandler& _paycheck;
  const RepairServiceData& _data;
  const core::Config& _config;
  const state::InventoryMapperProvider& _inventoryMapperProvider;
  engine::Ref<IEnterableVehicle> _vehicle;  // both only while he sits in one that can be repaired
  engine::Ref<scene::IDamage> _damage;
  const core::UnitSettings* _unit = nullptr;
  engine::Ref<RepairScreen> _repairScreen;
  scene::Prices _repairPrices;  // as last shown
  bool _repairVisible = false;
};

}  // namespace vehicles
