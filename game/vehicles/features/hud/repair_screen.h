#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine
namespace scene {
struct Prices;
}
namespace ui {
class AbstractRunnable;
}

namespace vehicles {

// The offer to repair the player's vehicle: a strip where the held item is shown on foot.
class RepairScreen : public engine::Component {
 public:
  // At the top of the scene, switched off. Whoever has made it destroys its node.
  static RepairScreen& Create();

  engine::Event<> OnSimpleButtonClicked;    // for money
  engine::Event<> OnDiscountButtonClicked;  // for an advert
  engine::Event<> OnClosed;                 // it has gone

  void InitPrices(const scene::Prices& prices);
  void SetDiscountAvailable(bool available);
  void Show();
  void Hide();
  void OnUpdate() override;

 private:
  void Build();

  engine::Ref<engine::Label> _repairSimplePrice;
  engine::Ref<engine::Node> _repairDiscountButton;
  engine::Ref<engine::CanvasGroup> _look;
  engine::Ref<ui::AbstractRunnable> _repairingShow, _repairingHide;
};

}  // namespace vehicles
