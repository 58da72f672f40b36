/*
 * Builds the plate that floats above an opponent's car and keeps its text current. The
 * "races/nameplate" template makes the camera-facing sheet with its row of words, and Create makes
 * an instance from the config's template, sets its height above the roof and draws a nickname.
 * From then on SetPosition changes the number, while each late update hides the words wherever
 * they would overlap a screen area that wants no markers.
 */
#include "game/minigames/races/ai/race_bot_nameplate_view.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/minigames/races/ai/races_participants_config.h"
#include "game/npc/units/car_unit.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace minigames {

namespace {

namespace make = engine::make;

void BuildNameplate(engine::Node& node) {
  auto& view = node.AddComponent<RaceBotNameplateView>();
  node.AddComponent<ui::CameraFacedSticker>();
  ui::FacingSheet("Plate", 360, 64, 0.011f)
      .With(make::Row(12).Named("Words").Center().Component<engine::CanvasGroup>().With(
          make::Text("", "hud").Tint("accent").FontSize(44).Keep(view.positionText),
          make::Text("", "hud").Keep(view.nicknameText)))
      .Build(node);
}

}  // namespace

ENGINE_TEMPLATE("races/nameplate", BuildNameplate);

RaceBotNameplateView& RaceBotNameplateView::Create(npc::CarUnit& vehicle,
                                                   const RacesParticipantsConfig& config,
                                                   std::span<const std::string> taken) {
  auto& view = core::Instantiate<RaceBotNameplateView>(*config.BotNameplate, {vehicle.Transform(), {}});
  view.GetNode().Require<ui::CameraFacedSticker>().Initialize(vehicle.Transform(),
                                                              vehicle.GetRoofOffset() + view.heightOffset);
  std::vector<std::string> names = config.BotNames;
  // Works on a copy, so the configured list stays whole for the next opponent.
  std::erase_if(names, [&](const std::string& name) { return std::ranges::count(taken, name) > 0; });
  // With more opponents than names every name may be taken. The full list is used again then, and
  // a nickname can appear twice.
  if (names.empty()) names = config.BotNames;
  view.nicknameText->SetText(names[size_t(engine::TheRandom().Range(0, int(names.size())))]);
  return view;
}

const std::string& RaceBotNameplateView::Nickname() const { return nicknameText->Text(); }

void RaceBotNameplateView::SetPosition(int position) {
  // The exchange stores the new place and returns the old one, so the label is written only when
  // the place changes.
  if (std::exchange(_position, position) != position) positionText->SetText(std::to_string(position));
}

void RaceBotNameplateView::OnLateUpdate() {
  if (!_words) _words = GetNode().FindBelow("Words")->Require<engine::CanvasGroup>();
  const engine::Rect own = _words->GetNode().Require<engine::Box>().ScreenRect();
  const bool isCovered = std::ranges::any_of(core::KeepsMarkersOff::Places(), [&](engine::Rect part) {
    // The comparisons are strict, so rectangles that merely share an edge do not count: a plate
    // ending at x = 200 stays visible beside a part that starts at 200.
    return own.x < part.Right() && part.x < own.Right() && own.y < part.Top() && part.y < own.Top();
  });
  // Only the alpha changes. The box stays where it is, so the next frame can measure it again and
  // bring the words back.
  _words->alpha = isCovered ? 0 : 1;
}

void RaceBotNameplateView::Release() { GetNode().Destroy(); }

}  // namespace minigames
