#include "game/ui/screens/property_overview_screen.h"

#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;

const ScreenRow<PropertyOverviewScreen> row("PropertyOverviewScreen",
                                            [](scene::GamePlayHandler& game, PropertyOverviewScreen& self) {
                                              self.Init(*game.PlayerMachine);
                                            });

}  // namespace

PropertyOverviewScreen& PropertyOverviewScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<PropertyOverviewScreen>();
  node.AddComponent<core::FreesCursor>().SetEnabled(false);
  engine::Ref<engine::Node> controls;
  make::Screen("Overview", core::CanvasOrder::kDialogue)
      .With(
          core::ScreenPlan::kPause(make::Row())
              .Keep(controls)
              .With(core::pieces::WordButton("NextCamera", core::WordIDs::overview_next, "primary", "camera")
                        .Component<core::PressedByKey>(std::string("Interact"))
                        .With(core::pieces::KeyHint("E").At(engine::Place::Bottom, 0, -28))
                        .Keep(self._nextCamera),
                    make::IconButton("StopOverview", "close", "danger")
                        .Component<core::TakesMenuKey>()
                        .Component<core::PressedByKey>(std::string("Menu"))
                        .With(core::pieces::KeyHint("Esc").At(engine::Place::Bottom, 0, -28))
                        .Keep(self._stopOverview)))
      .Build(node);
  self._showControls = shows::SlideIn(*controls, {0, 160});
  self._hideControls = shows::SlideOut(*controls, {0, 160});
  return self;
}

void PropertyOverviewScreen::Init(state::PlayerMachine& playerMachine) {
  _playerMachine = playerMachine;
  _showControls->SetStartState();
}

void PropertyOverviewScreen::AddListeners() {
  state::CutSceneState& cutScene = _playerMachine->CutSceneState;
  _listening.Add(cutScene.OnOverviewPropertyEnterEvent, [this](auto*) { SetShown(true); });
  _listening.Add(cutScene.OnOverviewPropertyExitEvent, [this] { SetShown(false); });
  _listening.Add(_nextCamera->OnClick, _playerMachine.Get(),
                 &state::PlayerMachine::NextOverviewPropertyCamera);
  _listening.Add(_stopOverview->OnClick, _playerMachine.Get(), &state::PlayerMachine::FinishOverviewProperty);
}

void PropertyOverviewScreen::SetShown(bool shown) {
  GetNode().Require<core::FreesCursor>().SetEnabled(shown);
  (shown ? _hideControls : _showControls)->Stop();
  (shown ? _showControls : _hideControls)->Run();
}

}  // namespace ui
