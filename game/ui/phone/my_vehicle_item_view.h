#pragma once
// One vehicle on the phone. A shade runs off its picture until it can be called again.

#include "game/ui/phone/app_my_vehicles.h"
#include "game/ui/widgets/uni_list_view.h"

namespace core {
class ItemCardView;
}  // namespace core

namespace ui {

class MyVehicleItemView : public engine::Component,
                          public IListItemView<AppMyVehicles::Vehicle, AppMyVehicles*> {
 public:
  static engine::make::Element Look();
  void Init(AppMyVehicles::Vehicle item, AppMyVehicles* app) override;
  AppMyVehicles::Vehicle GetItem() const { return _item; }
  void UpdateState();
  void OnUpdate() override { UpdateState(); }

 private:
  engine::Ref<core::ItemCardView> _card;
  engine::Ref<engine::Image> _cooldown;
  AppMyVehicles::Vehicle _item = nullptr;
  engine::Ref<AppMyVehicles> _app;
};

}  // namespace ui
