#include "game/ui/screens/profile_leveling_screen.h"

#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/profile/profile_leveling_feature_popup_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;
using engine::Node;

// A canvas of its own, so that neither the control's neighbours nor a mask hide it.
make::Element Popup(int level, int order) {
  auto number =
      core::pieces::Plate("Level", "name tag")
          .MinSize(56, 56)
          .Pad({12, 0})
          .Along(engine::LayoutGroup::Align::Center)
          .With(make::Text(std::to_string(level), "heading").Tint("panel").Align(engine::Place::Center));
  return core::pieces::Plate("Locked", "toast")
      .MakeBox([order](Node& node) -> engine::Box& { return node.AddComponent<engine::Canvas>(order); })
      .Pad({20, 12})
      .With(make::Row(12).With(
          number, make::Text(core::Ln::Get(core::WordIDs::feature_progression_locked, level), "message")));
}

const ScreenRow<ProfileLevelingScreen> row("ProfileLevelingScreen",
                                           [](scene::GamePlayHandler& game, ProfileLevelingScreen& self) {
                                             self.Init(*game.EventMachine);
                                           });

}  // namespace

ProfileLevelingScreen& ProfileLevelingScreen::Build(Node& node) {
  auto& self = node.AddComponent<ProfileLevelingScreen>();
  node.AddComponent<engine::FeedbackPlayer>("ui/failure");
  self._popupsAnchor = make::Screen("Popups", core::CanvasOrder::kEffects).Build(node);
  return self;
}

void ProfileLevelingScreen::AddListeners() {
  _listening.Add(_eventMachine->OnProfileLevelingFeatureBlocked, this,
                 &ProfileLevelingScreen::OnFeatureBlocked);
}

void ProfileLevelingScreen::OnFeatureBlocked(const profile::ProfileLevelingFeaturePopupData& data) {
  if (_item) _item->Destroy();  // its tweens end with it
  GetNode().Require<engine::FeedbackPlayer>().PlayFeedbacks();
  Node& parent = data.Parent ? *data.Parent : *_popupsAnchor;
  auto& box = parent.Require<engine::Box>();
  engine::Vec2 at = box.FromScreen(data.Position) - box.LocalRect().Center() + popupOffset;
  Node& popup =
      Popup(data.Level, parent.GetInParents<engine::Canvas>()->Order() + 1).Center(at.x, at.y).Build(parent);
  _item = popup;
  auto shrink = [&popup] {
    engine::TweenLocalScale(
        popup, {0, 0, 1},
        {.duration = kShrinkSeconds, .delay = kHoldSeconds, .onComplete = [&popup] { popup.Destroy(); }});
  };
  engine::TweenLocalScale(popup, {0, 0, 1}, engine::Vec3::One(),
                          {.duration = kGrowSeconds, .ease = engine::ease::OutBack, .onComplete = shrink});
}

}  // namespace ui
