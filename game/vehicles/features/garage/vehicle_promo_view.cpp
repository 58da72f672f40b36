/*
 * Hangs an icon above a vehicle on offer and keeps it in step with seats, inventory and rent.
 * Create builds the icon first, then the view that steers it. From then on the events of those
 * three lead to RefreshIcon, which works out the whole answer anew, so their order does not
 * matter. Switching the view off is final: it takes the icon and itself away.
 */
#include "game/vehicles/features/garage/vehicle_promo_view.h"

#include "engine/content/content.h"
#include "engine/ui/graphic.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/rent_provider.h"
#include "game/skins/items/map_item_skins.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/vehicles/features/garage/promo_icon.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

using engine::Node;

VehiclePromoView& VehiclePromoView::Create(Node& owner, state::ItemObject& vehicle,
                                           state::InventoryObject& inventory,
                                           const engine::Template& iconTemplate, float iconHeight) {
  // The holder comes first because the view's constructor wants it. Icon and sticker hang on the
  // holder, so destroying that one node clears both.
  Node& holder = Node::Build("PromoIconHolder", &owner, [&](Node& made) {
    made.SetLocalPosition(engine::Vec3::Up() * iconHeight);
    Node::Build("PromoIcon", &made, iconTemplate.build);
    auto& sticker = made.AddComponent<ui::CameraFacedSticker>();
    sticker.startTarget = owner;
    sticker.offset = iconHeight;
  });
  return owner.AddComponent<VehiclePromoView>(vehicle, inventory, holder);
}

VehiclePromoView::VehiclePromoView(state::ItemObject& vehicle, state::InventoryObject& inventory,
                                   Node& promoIcon)
    : _vehicle(vehicle), _inventory(inventory), _promoIcon(promoIcon) {}

// Asks the inventory each time and stores nothing, so the answer is right as soon as the player
// owns the item.
bool VehiclePromoView::IsPromo() const { return IsEnabled() && !_inventory->HasPersistentItem(&_vehicle); }

void VehiclePromoView::OnCreated() {
  auto& enterable = GetNode().Require<IEnterableVehicle>();
  enterable.OnEnter.Add(this, &VehiclePromoView::RefreshIcon);
  enterable.OnExit.Add(this, &VehiclePromoView::RefreshIcon);
  _inventory->OnCreated.Add(this, &VehiclePromoView::OnSlot);
  _inventory->OnLoaded.Add(this, &VehiclePromoView::OnSlot);
  auto* game = scene::GamePlayHandler::Instance;
  if (game) _rent = game->RentProvider;
  // Without a rent provider the view still works: the icon then follows seats and inventory alone.
  if (!_rent) return;
  _rent->OnCountChangedEvent.Add(this, [this](int) { RefreshIcon(); });
  _rent->OnPremiumVehicleEnterEvent.Add(this, [this](auto&) { RefreshIcon(); });
  _rent->OnRentConfigUpdated.Add(this, &VehiclePromoView::RefreshIcon);
}

void VehiclePromoView::OnEnabled() {
  skins::MapItemSkins::Register(&GetNode(), &_vehicle);
  RefreshIcon();
}

void VehiclePromoView::OnDisabled() {
  skins::MapItemSkins::Unregister(&GetNode());
  // The reference is cleared so that a late RefreshIcon returns at once. Removing the component
  // comes last, as it ends this view; a vehicle that is used again needs a new Create.
  if (_promoIcon) _promoIcon->Destroy();
  _promoIcon.Clear();
  GetNode().RemoveComponent(*this);
}

void VehiclePromoView::RefreshIcon() {
  if (!_promoIcon) return;
  const auto& vehicle = GetNode().Require<IEnterableVehicle>();
  const bool isRented = _rent && _rent->IsVehicleRented(&vehicle);
  _promoIcon->SetActive(IsPromo() && !vehicle.HasDriver() && !isRented);
  auto* tag = _promoIcon->GetFirstBelow<PromoIcon>(true);
  if (_rent && tag && tag->icon) tag->icon->SetSprite(_rent->GetVehiclePromoIcon(_vehicle));
}

}  // namespace vehicles
