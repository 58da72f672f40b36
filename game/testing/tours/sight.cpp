/*
 * Answers what a finger could do on the current screen by asking the live engine which boxes are
 * on top, which buttons work and whether the game is paused. Nothing is remembered between calls,
 * so an answer holds for the moment of the call. Reaches and Buttons share one test for being on
 * top, WaysOn narrows what Buttons finds, and HasControl builds on RunningGame, IsPaused and
 * Reaches.
 */
#include "game/testing/tours/sight.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"

namespace game::test::tours {
namespace {

constexpr std::string_view kVehicleSticks[] = {"Steer", "Fly", "Walk", "Ride"};
// How their names begin.
constexpr std::string_view kWaysOn[] = {
    "Close", "Continue",     "Pay",       "Escape", "No",      "Yes",     "GoOn", "PhoneOff",
    "Skip",  "StopOverview", "ShareBack", "Back",   "Dismiss", "Respawn", "Play", "Take",
    "Retry", "ConfirmLeave", "Great",     "Leave",  "End",     "Outside"};

// The topmost box at the center may be a part of this one, such as a label on a button, or a
// parent that holds it. Both count as reaching it, while a box from another branch of the tree
// covers it.
bool IsOnTop(engine::Box& box) {
  engine::Box* top = engine::TheUi().BoxAt(box.ScreenRect().Center());
  return top && (top->GetNode().IsBelow(box.GetNode()) || box.GetNode().IsBelow(top->GetNode()));
}

}  // namespace

scene::GamePlayHandler* RunningGame() {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  return game && !core::ProviderContainer::Instance->SceneProvider->IsLoading() ? game : nullptr;
}

bool Reaches(std::string_view element) {
  engine::Node* node = engine::TheUi().FindElement(element);
  auto* box = node ? node->GetComponent<engine::Box>() : nullptr;
  return box && IsOnTop(*box);
}

bool IsPaused() {
  scene::GamePlayHandler* game = RunningGame();
  // A time scale of zero is a pause even without a running game. The player's own pause does not
  // count during a cut scene, so HasControl has to ask about cut scenes itself.
  return engine::TheClock().TimeScale() == 0 ||
         (game && game->PlayerHandler->IsPaused() && !game->PlayerHandler->IsCutSceneActive());
}

bool HasControl() {
  scene::GamePlayHandler* game = RunningGame();
  if (!game || IsPaused() || game->PlayerHandler->IsCutSceneActive()) return false;
  // In a vehicle any one of several sticks is enough, whichever kind it is; on foot it has to be
  // Move.
  return game->PlayerHandler->GetCurrentVehicle() ? std::ranges::any_of(kVehicleSticks, Reaches)
                                                  : Reaches("Move");
}

std::vector<engine::Box*> Buttons() {
  std::vector<engine::Box*> boxes;
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      for (engine::Button* button : root->GetBelow<engine::Button>(false)) {
        auto* box = button->GetNode().GetComponent<engine::Box>();
        if (box && button->IsActive() && button->IsInteractable() && IsOnTop(*box)) boxes.push_back(box);
      }
    }
  }
  return boxes;
}

std::string TextsOnScreen() {
  std::string texts;
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      for (engine::Label* label : root->GetBelow<engine::Label>(false)) texts += label->Text() + "\n";
    }
  }
  return texts;
}

std::vector<engine::Box*> WaysOn() {
  std::vector<engine::Box*> boxes = Buttons();
  std::erase_if(boxes, [](engine::Box* box) {
    // Only beginnings are compared, so Play also lets a name such as PlayAgain through.
    return std::ranges::none_of(kWaysOn,
                                [&](std::string_view way) { return box->GetNode().name.starts_with(way); });
  });
  return boxes;
}

}  // namespace game::test::tours
