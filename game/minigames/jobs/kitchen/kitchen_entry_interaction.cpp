/*
 * Grows the job's entry into view while the exploration state is active and shrinks it away when
 * that state ends. A click on it begins the kitchen job.
 */
#include "game/minigames/jobs/kitchen/kitchen_entry_interaction.h"

#include "game/minigames/mini_game_machine.h"

namespace minigames {

namespace ease = engine::ease;
using engine::Vec3;

void KitchenEntryInteraction::AddListeners() {
  _listening.Add(_machine.ExplorationState.OnEnterStateEvent, this, &KitchenEntryInteraction::TryShow);
  _listening.Add(_machine.ExplorationState.OnExitStateEvent, this, &KitchenEntryInteraction::Hide);
  // Exploration may already be active by now, and then no enter event would come to show the
  // entry.
  TryShow();
}

void KitchenEntryInteraction::TryShow() {
  if (!_machine.ExplorationState.IsActive()) return;
  // A shrink still under way must end here, or its completion would switch the node off after it
  // was shown again.
  _scaling.Stop();
  GetNode().SetActive(true);
  _scaling = engine::TweenLocalScale(GetNode(), Vec3::One(), {.duration = 0.25f, .ease = ease::OutBack});
}

void KitchenEntryInteraction::Hide() {
  _scaling.Stop();
  _scaling = engine::TweenLocalScale(
      GetNode(), Vec3::One() * 0.05f,
      {.duration = 0.25f, .ease = ease::InBack, .onComplete = [this] { GetNode().SetActive(false); }});
}

void KitchenEntryInteraction::Interact() {
  // The base knows only jobs with a vehicle, and says so.
  if (_miniGameType != core::MiniGameType::Kitchen) return MiniGameInteraction::Interact();
  ReportClick();
  _machine.KitchenPlay();
}

}  // namespace minigames
