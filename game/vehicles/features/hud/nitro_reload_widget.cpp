#include "game/vehicles/features/hud/nitro_reload_widget.h"

#include "game/core/config/config_provider.h"
#include "game/ui/offers/refill_button.h"

namespace vehicles {

engine::make::Element NitroReloadWidget::Make(float size) {
  return ui::RefillButton("NitroReload", "bolt", size, engine::make::Icon("film", 40).Named("Info"),
                          "RefillNitro", "K")
      .Hidden()
      .Do([](engine::Node& node) {
        auto& widget = node.AddComponent<NitroReloadWidget>();
        node.Require<engine::Button>().OnClick.Add(&widget, [&widget] { widget.OnClicked(); });
      });
}

// Without a dialog, the button itself must say that an advert follows.
void NitroReloadWidget::OnEnabled() {
  GetNode().Find("Info")->SetActive(!core::ConfigProvider::Config->NitroReloadShowConfirm);
}

}  // namespace vehicles
