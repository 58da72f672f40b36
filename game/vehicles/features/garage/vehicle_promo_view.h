#pragma once
// A vehicle that stands there to be wanted. It carries a floating icon while nobody sits in it, until the player
// owns one of its kind. View and icon go when the vehicle is switched off, so it comes from its pool without them.

#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Template;
}

namespace shop {
class RentProvider;
}

namespace vehicles {

class IEnterablePromoVehicle {
 public:
  virtual ~IEnterablePromoVehicle() = default;
  virtual bool IsPromo() const = 0;
  virtual void Disable() = 0;
};

// The place at the car shop, and the others of the city.
bool IsPromoSpot(const std::string& place);

class VehiclePromoView : public engine::Component, public IEnterablePromoVehicle {
 public:
  // On a vehicle that stands in the world. `iconHeight`: metres above its origin.
  static VehiclePromoView& Create(engine::Node& owner, state::ItemObject& vehicle,
                                  state::InventoryObject& inventory, const engine::Template& iconTemplate,
                                  float iconHeight);
  VehiclePromoView(state::ItemObject& vehicle, state::InventoryObject& inventory, engine::Node& promoIcon);

  bool IsPromo() const override;
  void Disable() override { SetEnabled(false); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void RefreshIcon();
  void OnSlot(state::InventorySlot&) { RefreshIcon(); }

  state::ItemObject& _vehicle;
  engine::Ref<state::InventoryObject> _inventory;
  engine::Ref<engine::Node> _promoIcon;
  engine::Ref<shop::RentProvider> _rent;
};

}  // namespace vehicles
