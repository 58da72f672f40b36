#include "game/weapons/hud/player_weapon_observer.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/ui/offers/ammo_recharge_widget.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"

namespace weapons {

using Self = PlayerWeaponObserver;

void PlayerWeaponObserver::Init(ItemManager& itemManager, state::InventoryMapperProvider& mapperProvider,
                                state::InventoryMachine& inventoryMachine, state::EventMachine& eventMachine,
                                scene::PaycheckHandler& paycheck) {
  _itemManager = itemManager;
  _uiManager = itemManager.UIReference;
  _mapperProvider = &mapperProvider;
  _inventoryMachine = &inventoryMachine;
  _eventMachine = &eventMachine;
  _paycheck = &paycheck;
}

void PlayerWeaponObserver::AddListeners() {
  _listening.Add(_itemManager->OnWeaponChangedEvent, this, &Self::OnWeaponChanged);
  _listening.Add(_itemManager->OnHiddenChangedEvent, this, &Self::OnRefreshUI);
  _listening.Add(_uiManager->OnEnterNormalWalkingStateEvent, this, &Self::UnlockVisibilityControl);
  _listening.Add(_uiManager->OnEnterEmptyStateEvent, this, &Self::LockVisibilityControl);
  _listening.Add(_uiManager->OnEnterSelfieWalkingStateEvent, this, &Self::LockVisibilityControl);
  _listening.Add(_uiManager->ammoWidget->OnAdChargeEvent, this, &Self::OnAdAmmoCharge);
  _listening.Add(_uiManager->ammoWidget->OnFreeChargeEvent, this, &Self::OnFreeAmmoCharge);
}

void PlayerWeaponObserver::RemoveListeners() {
  _listening.Clear();
  DisposeWeapon();
}

// --- the weapon ---

void PlayerWeaponObserver::FollowHeldWeapon() {
  InitializeWeapon(_itemManager->GetWeaponStatus());
  OnRefreshUI();
}

void PlayerWeaponObserver::InitializeWeapon(IWeaponStatus* status) {
  if (_currentWeapon == status) return;
  DisposeWeapon();
  _currentWeapon = status;
  _refreshed = false;
  if (!status) return;
  status->OnAmmoChangedEvent.Add(this, &Self::OnWeaponAmmoChanged);
  status->OnAmmoSlotUpdatedEvent.Add(this, &Self::OnWeaponAmmoSlotUpdated);
  if (status->HasAmmo())
    _inventoryMachine->State.AddOnChangedListener(status->GetAmmunition(), this,
                                                  &Self::OnInventoryAmmoChanged);
}

void PlayerWeaponObserver::DisposeWeapon() {
  IWeaponStatus* status = std::exchange(_currentWeapon, {}).Get();
  if (!status) return;
  status->OnAmmoChangedEvent.Remove(this, &Self::OnWeaponAmmoChanged);
  status->OnAmmoSlotUpdatedEvent.Remove(this, &Self::OnWeaponAmmoSlotUpdated);
  _inventoryMachine->State.RemoveOnChangedListener(status->GetAmmunition(), this,
                                                   &Self::OnInventoryAmmoChanged);
}

bool PlayerWeaponObserver::IsCurrentWeaponChargeable() const {
  return _currentWeapon && _currentWeapon->HasAmmo();
}

void PlayerWeaponObserver::OnWeaponAmmoSlotUpdated() {
  if (!_currentWeapon) return;
  WeaponShooted(*_currentWeapon->GetWeapon());
  bool isEmpty = _currentWeapon->GetTotalAmmoCount() < 1;
  if (isEmpty == _isEmpty && _refreshed) return;
  _isEmpty = isEmpty;
  _refreshed = true;
  OnRefreshUI();
}

// --- the HUD ---

void PlayerWeaponObserver::UnlockVisibilityControl() {
  _isLocked = false;
  FollowHeldWeapon();
}

void PlayerWeaponObserver::OnRefreshUI() {
  if (_isLocked || !_uiManager) return;
  bool shows = IsCurrentWeaponChargeable() && !_itemManager->IsHidden();
  const state::WeaponObject* weapon = shows ? _currentWeapon->GetWeapon() : nullptr;
  bool hasShots = shows && _currentWeapon->GetTotalAmmoCount() > 0;
  const state::PurchasableObject* offer = shows && !hasShots ? AmmunitionLot() : nullptr;
  _uiManager->aimUI->SetActive(shows && weapon->canAim);
  _uiManager->ammoReloadUI->SetActive(hasShots && weapon->canReload);
  _uiManager->ammoWidget->GetNode().SetActive(offer != nullptr);
  if (!offer) return;
  _uiManager->ammoWidget->Init(*offer, GetAmmunitionPrice(*offer),
                               _inventoryMachine->HasPersistentItem(weapon), *_eventMachine,
                               _paycheck->IsDiscountAvailable());
  OnReloadShowEvent(*offer);
}

// --- buying ---

const state::PurchasableObject* PlayerWeaponObserver::AmmunitionLot() const {
  if (!IsCurrentWeaponChargeable()) return nullptr;
  return _mapperProvider->GetAmmoPurchasableObjectByItemObject(_currentWeapon->GetWeapon());
}

int PlayerWeaponObserver::GetAmmunitionPrice(const state::PurchasableObject& lot) const {
  return _inventoryMachine->HasPersistentItem(_currentWeapon->GetWeapon()) ? lot.price : lot.price * 2;
}

void PlayerWeaponObserver::OnFreeAmmoCharge() {
  const state::PurchasableObject* lot = AmmunitionLot();
  if (!lot) return;
  const int price = GetAmmunitionPrice(*lot);
  // For a lent weapon they cost double, which the payment does not look at.
  if (_inventoryMachine->GetMoneyAmount() < price) return _eventMachine->FireNotEnoughMoney();
  if (_paycheck->TryPurchaseSimple(*lot, {}, price)) _currentWeapon->Load();
}

// A rented weapon gets more time, and with it its rounds.
bool PlayerWeaponObserver::ExtendRent() const {
  auto* game = scene::GamePlayHandler::Instance;
  const state::ItemObject* weapon = _currentWeapon ? _currentWeapon->GetWeapon() : nullptr;
  return core::ConfigProvider::Config->AmmoReloadWithExtend && weapon && game && game->RentProvider &&
         _inventoryMachine->HasTemporaryItem(weapon) && game->RentProvider->TryProlongationItemObject(weapon);
}

void PlayerWeaponObserver::OnAdAmmoCharge() {
  const state::PurchasableObject* lot = AmmunitionLot();
  if (!lot) return;
  _paycheck->ShowRewarded(services::AdvertsPlacements::AmmoReloadPlacement(*lot),
                          [self = engine::Ref(this), lot] {
                            if (!self) return;
                            if (!self->ExtendRent()) self->_inventoryMachine->AddItem(lot->item, lot->count);
                            if (self->_currentWeapon) self->_currentWeapon->Load();
                          });
}

static const scene::SceneObject<PlayerWeaponObserver> row(
    "PlayerWeaponObserver", [](scene::GamePlayHandler&) { return std::make_unique<PlayerWeaponObserver>(); },
    [](scene::GamePlayHandler& game, PlayerWeaponObserver& self) {
      self.Init(*game.PlayerWalkingCamera->ItemManager(), *game.ProviderContainer->InventoryMapperProvider,
                *game.InventoryMachine, *game.EventMachine, *game.PaycheckHandler);
    });

}  // namespace weapons
