#include "game/npc/info/npc_info_view.h"

#include "engine/content/content.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace npc {
namespace {

using namespace engine::make;

void BuildInfoView(engine::Node& node) {
  auto& view = node.AddComponent<NpcInfoView>();
  auto& sticker = node.AddComponent<ui::CameraFacedSticker>();
  sticker.keepPosition = true;
  sticker.shrinksWithin = 8;  // or whoever stands beside a car would hide the street with it
  ui::FacingSheet("Sheet", 340, 84, 0.005f)
      .With(Panel("Plate", "hud")
                .Fill()
                .Pad(10)
                .Gap(8)
                .With(Row(12).With(
                          Picture("Flag", 48, 32).Keep(view.countrySprite),
                          Text("", "hud small").FontSize(30).OneLine(20).Grow().Keep(view.nicknameText)),
                      Bar("Health", "confirm")
                          .Height(14)
                          .Component<ui::AnimatedSlider>()
                          .Keep(view.healthSlider)))
      .Build(node);
}

}  // namespace

ENGINE_TEMPLATE("npc/info", BuildInfoView);

}  // namespace npc
