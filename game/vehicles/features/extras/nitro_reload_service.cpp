/*
 * Swaps the nitro button for a reload button once the tank of the player's vehicle runs down to
 * the set percentage, and handles the ways to refill it. Entering a vehicle subscribes to its exit
 * and nitro events, and each crossing of the threshold goes through UpdateState, which sets both
 * buttons and the offer screen together. A click on the reload button opens the offer or goes
 * straight to the advert, depending on the config. _isReloadEnabled remembers which side of the
 * threshold the tank is on, and the click handlers refuse to act without it.
 */
#include "game/vehicles/features/extras/nitro_reload_service.h"

#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/offers/service_ad_offer_screen.h"
#include "game/vehicles/features/extras/nitro_service_data.h"
#include "game/vehicles/features/hud/nitro_reload_widget.h"
#include "game/vehicles/features/hud/vehicle_screen.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

// Looked up at each use instead of being stored. Null when there is no running game, and callers
// then behave as if nothing were rented.
static shop::RentProvider* Rent() {
  auto* game = scene::GamePlayHandler::Instance;
  return game ? game->RentProvider : nullptr;
}

using Self = NitroReloadService;

// The offer screen is created here and belongs to this service, while both buttons are borrowed. A
// Ref does not keep its target alive, so the screen lasts until Dispose destroys its node.
NitroReloadService::NitroReloadService(player::PlayerHandler& playerHandler, NitroReloadWidget& nitroReload,
                                       engine::Node& nitro, const NitroServiceData& data,
                                       const core::Config& config, scene::PaycheckHandler& paycheckHandler,
                                       state::EventMachine& eventMachine)
    : _playerHandler(playerHandler),
      _nitroReload(nitroReload),
      _nitro(nitro),
      _reloadAdOfferScreen(ui::ServiceAdOfferScreen::Create("NitroOffer", "bolt")),
      _data(data),
      _config(config),
      _paycheckHandler(paycheckHandler),
      _eventMachine(eventMachine) {
  _reloadAdOfferScreen->atTheWheel = true;
}

// These last as long as the service listens. The events of a single vehicle are added on entering
// and removed in OnVehicleExit, not through _listening.
void NitroReloadService::AddListeners() {
  _listening.Add(_playerHandler.OnPlayerVehicleEnterEvent, this, &Self::OnPlayerVehicleEnter);
  _listening.Add(_nitroReload->OnClicked, this, &Self::OnNitroFillClicked);
  _listening.Add(_nitroReload->OnDrivenOff, [this] { _reloadAdOfferScreen->Hide(); });
  _listening.Add(_reloadAdOfferScreen->OnShowDialog, this, &Self::OnShowConfirmDialog);
  _listening.Add(_reloadAdOfferScreen->OnAdOfferSelected, this, &Self::OnAdNitroFillClicked);
  _listening.Add(_reloadAdOfferScreen->OnFreeOfferSelected, this, &Self::OnFreeNitroFillClicked);
}

void NitroReloadService::RemoveListeners() { _listening.Clear(); }

void NitroReloadService::Dispose() {
  if (_reloadAdOfferScreen) _reloadAdOfferScreen->GetNode().Destroy();
}

void NitroReloadService::OnPlayerVehicleEnter() {
  IEnterableVehicle* vehicle = _playerHandler.GetCurrentVehicle();
  if (!_config.NitroReloadServiceEnabled || !vehicle) return;
  _nitroVehicle = vehicle->GetVehicleGo()->GetComponent<INitroVehicle>();
  // Runs before the null check on purpose: a vehicle without nitro yields false here, which clears
  // away an offer still showing from before.
  UpdateState(_nitroVehicle && _nitroVehicle->GetPowerShift() <= _data.EmptyPercent);
  if (!_nitroVehicle) return;
  _nitroReload->SetVehicle(*vehicle->GetVehicleGo());
  _vehicle = vehicle;
  _vehicle->OnExit.Add(this, &Self::OnVehicleExit);
  _nitroVehicle->OnNitroChanged.Add(this, &Self::OnNitroChanged);
}

void NitroReloadService::OnVehicleExit() {
  if (_vehicle) _vehicle->OnExit.Remove(this, &Self::OnVehicleExit);
  if (_nitroVehicle) _nitroVehicle->OnNitroChanged.Remove(this, &Self::OnNitroChanged);
  _vehicle.Clear();
  _nitroVehicle.Clear();
  // UpdateState uses all three without checking, and any of them may already be destroyed when the
  // exit comes during teardown.
  if (_nitro && _nitroReload && _reloadAdOfferScreen) UpdateState(false);
}

// Acts only when the threshold is crossed, not on each change. With EmptyPercent at 1, a fall from
// 1.5 to 0.9 makes the offer, a further fall to 0.4 does nothing, and a rise to 50 withdraws it.
void NitroReloadService::OnNitroChanged(float level) {
  if (bool isEmpty = level <= _data.EmptyPercent; isEmpty != _isReloadEnabled) UpdateState(isEmpty);
}

void NitroReloadService::UpdateState(bool isOffered) {
  _isReloadEnabled = isOffered;
  _nitro->SetActive(!isOffered);
  _nitroReload->GetNode().SetActive(isOffered);
  // Shifting is switched off in both directions, ahead of the early return, so that it does not
  // carry over from one button to the other.
  VehicleInputSystem::SetShifting(false);
  if (!isOffered) return _reloadAdOfferScreen->GetNode().SetActive(false);
  shop::RentProvider* rent = Rent();
  // Decides only the wording of the offer. The rent is looked up again when the advert has been
  // watched.
  const bool extends =
      _config.NitroReloadWithExtend && rent && rent->IsVehicleRented(_playerHandler.GetCurrentVehicle());
  _reloadAdOfferScreen->Init(_paycheckHandler.GetVehicleNitroPrice(),
                             core::Ln::Get(core::WordIDs::dialog_fill_nitro),
                             core::Ln::Get(extends ? core::WordIDs::dialog_fill_nitro_and_extend
                                                   : core::WordIDs::dialog_fill_nitro));
}

// Without the confirmation setting a click leads directly to the advert. With it, the click
// toggles the offer, so a second one closes it again.
void NitroReloadService::OnNitroFillClicked() {
  if (!_config.NitroReloadShowConfirm) return OnAdNitroFillClicked();
  _reloadAdOfferScreen->SetAdAvailable(_paycheckHandler.IsDiscountAvailable());
  _reloadAdOfferScreen->Toggle();
}

void NitroReloadService::OnShowConfirmDialog() { _eventMachine.FireWindowShow("nitro_recharge_confirm"); }

void NitroReloadService::OnAdNitroFillClicked() {
  if (!_isReloadEnabled) return;
  // The reward arrives after the advert, when the service may be gone or the player out of the
  // vehicle. Hence the Ref to this and the second look at _nitroVehicle.
  _paycheckHandler.ShowRewarded(services::AdvertsPlacements::PlacementFillNitro, [self = engine::Ref(this)] {
    if (!self) return;
    shop::RentProvider* rent = Rent();
    if (self->_config.NitroReloadWithExtend && rent &&
        rent->TryProlongationVehicle(self->_playerHandler.GetCurrentVehicle()))
      return;
    if (self->_nitroVehicle) self->_nitroVehicle->ResetNitro();
  });
}

// This is the choice that costs money, whatever its name says: it charges the nitro price as a
// simple payment.
void NitroReloadService::OnFreeNitroFillClicked() {
  if (!_isReloadEnabled || !_nitroVehicle) return;
  // Captures the tank and not the service, so the vehicle that was paid for gets the nitro even if
  // he has changed vehicles by then.
  _paycheckHandler.TryPayMoney(_paycheckHandler.GetVehicleNitroPrice(), core::PaymentService::FillNitro,
                               core::PaymentType::Simple, [tank = _nitroVehicle] {
                                 if (tank) tank->ResetNitro();
                               });
}

static const scene::SceneObject<NitroReloadService> row(
    "NitroReloadService", [](scene::GamePlayHandler& game) {
      // VehicleScreen must exist by the time this runs, since both buttons are taken from it.
      auto& screen = *scene::GameObjects::GetSceneObject<VehicleScreen>();
      return std::make_unique<Self>(*game.PlayerHandler, *screen.NitroReloadWidget, *screen.NitroButton,
                                    *game.ProviderContainer->Data->NitroServiceData,
                                    *core::ConfigProvider::Config, *game.PaycheckHandler, *game.EventMachine);
    });

}  // namespace vehicles
