/*
 * Watches the health of the vehicle the player sits in and offers a paid repair when it falls to
 * the threshold. Entering creates a hidden screen and subscribes to damage, death and reset;
 * UpdateState then decides when to show it. A payment resets the health, and the reset event is
 * what hides the offer. The screen outlives the exit long enough to finish closing, so _vehicle
 * and _repairVisible together decide when it may be destroyed.
 */
#include "game/vehicles/features/extras/vehicle_repair_service.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/states/mini_game_state.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/extras/repair_service_data.h"
#include "game/vehicles/features/hud/repair_screen.h"

namespace vehicles {

using Self = VehicleRepairService;

void VehicleRepairService::AddListeners() {
  _playerHandler.OnPlayerVehicleEnterEvent.Add(this, &Self::OnPlayerVehicleEnter);
}

void VehicleRepairService::RemoveListeners() {
  _playerHandler.OnPlayerVehicleEnterEvent.Remove(this, &Self::OnPlayerVehicleEnter);
}

void VehicleRepairService::Dispose() {
  // Makes OnVehicleExit destroy the screen at once instead of waiting for it to close.
  _repairVisible = false;
  OnVehicleExit();
}

void VehicleRepairService::OnPlayerVehicleEnter() {
  IEnterableVehicle* vehicle = _playerHandler.GetCurrentVehicle();
  npc::UnitData* data = _playerHandler.GetCurrentVehicleData();
  if (!_config.RepairServiceEnabled || !vehicle || !vehicle->GetDamageSystem() || !data) return;
  if (vehicle->GetVehicleGo()->GetComponent<minigames::IJobVehicle>()) return;  // its job makes the offer
  // Has to come before _vehicle is set: DestroyScreen does nothing while there is a vehicle, and
  // the old screen would be left behind when _repairScreen is overwritten.
  InitializeScreen();
  _vehicle = vehicle;
  _unit = data->settings;
  _damage = vehicle->GetDamageSystem();
  _vehicle->OnExit.Add(this, &Self::OnVehicleExit);
  _damage->OnDamaged.Add(this, &Self::UpdateState);
  _damage->OnDead.Add(this, &Self::UpdateState);
  _damage->OnReset.Add(this, &Self::HideScreen);
  // He may get into a vehicle that is already damaged, with no further hit to trigger the offer.
  UpdateState();
}

void VehicleRepairService::OnVehicleExit() {
  if (_vehicle) _vehicle->OnExit.Remove(this, &Self::OnVehicleExit);
  if (_damage) {
    _damage->OnDamaged.Remove(this, &Self::UpdateState);
    _damage->OnDead.Remove(this, &Self::UpdateState);
    _damage->OnReset.Remove(this, &Self::HideScreen);
  }
  // Cleared before the screen is dealt with, because DestroyScreen refuses as long as _vehicle is
  // set, also when OnClosed calls it later.
  _vehicle.Clear();
  _damage.Clear();
  if (_repairVisible) {
    HideScreen();  // and its end destroys it
  } else {
    DestroyScreen();
  }
}

void VehicleRepairService::InitializeScreen() {
  DestroyScreen();  // that of the vehicle before may still be on its way out
  RepairScreen& screen = RepairScreen::Create();
  _paycheck.OnDiscountAvailabilityChangedEvent.Add(&screen, &RepairScreen::SetDiscountAvailable);
  screen.OnSimpleButtonClicked.Add(this, [this] {
    // The price is copied, so he pays the amount he was asked about even if _repairPrices changes
    // while the question is open. The discount button asks nothing.
    const int price = _repairPrices.SimplePrice;
    core::AskIfDear(price, core::PriceButtonView::Currency::Money, [self = engine::Ref(this), price] {
      if (self) self->Pay(price, core::PaymentType::Simple);
    });
  });
  screen.OnDiscountButtonClicked.Add(
      this, [this] { Pay(_repairPrices.DiscountPrice, core::PaymentType::Discount); });
  screen.OnClosed.Add(this, &Self::DestroyScreen);
  _repairScreen = screen;
}

// OnClosed also fires when the offer closes with the player still inside. The screen is then kept,
// ready for the next time the health runs low.
void VehicleRepairService::DestroyScreen() {
  if (_vehicle || !_repairScreen) return;
  _repairScreen->GetNode().Destroy();
  _repairScreen.Clear();
}

// With the threshold at 0.3, a health of 0.5 shows nothing, 0.3 shows the offer, and 0.2 changes
// nothing as it is already visible. A wreck cannot be repaired here, so death withdraws the offer.
void VehicleRepairService::UpdateState() {
  if (!_damage || _damage->IsDead()) return HideScreen();
  if (_damage->GetHealthPercent() <= _data.PercentageHealthsToTrigger && !_repairVisible) ShowScreen();
}

void VehicleRepairService::ShowScreen() {
  if (!_repairScreen) return;
  state::ItemObject* item = _inventoryMapperProvider.GetItemObjectByUnitSettings(_unit);
  // A vehicle with no matching inventory item is priced as having no rarity. The prices are kept
  // because the buttons charge from them.
  _repairPrices = _paycheck.GetVehicleRepairPrices(item ? item->rarity : state::ItemRarity::None);
  _repairScreen->GetNode().SetActive(true);
  _repairScreen->InitPrices(_repairPrices);
  _repairVisible = true;
  _repairScreen->Show();
}

void VehicleRepairService::HideScreen() {
  // Clearing the flag in the same step lets several events ask for this, such as death followed by
  // the exit, while Hide runs only once.
  if (std::exchange(_repairVisible, false) && _repairScreen) _repairScreen->Hide();
}

// The buttons can still be pressed while the offer fades.
void VehicleRepairService::Pay(int price, core::PaymentType type) {
  if (!_repairVisible || !_damage) return;
  // The answer may come after the service is gone or the player has got out, so both are checked
  // again. The offer is not hidden here but by OnReset.
  _paycheck.TryPayMoney(price, core::PaymentService::RepairService, type, [self = engine::Ref(this)] {
    if (self && self->_damage) self->_damage->ResetHealth();
  });
}

static const scene::SceneObject<VehicleRepairService> row(
    "VehicleRepairService", [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<Self>(*game.PlayerHandler, *game.PaycheckHandler,
                                    *services.Data->RepairServiceData, *core::ConfigProvider::Config,
                                    *services.InventoryMapperProvider);
    });

}  // namespace vehicles
