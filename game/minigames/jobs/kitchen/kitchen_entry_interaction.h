#pragma once
// The cook's hat that floats in the pizzeria. Its menu begins the job; it is there while no job runs.

#include "engine/anim/tween.h"
#include "game/core/screens/subscriptions.h"
#include "game/world/interactables/entries/job_entries.h"

namespace minigames {

class MiniGameMachine;

class KitchenEntryInteraction final : public world::MiniGameInteraction {
 public:
  KitchenEntryInteraction(world::IJobs& jobs, MiniGameMachine& machine)
      : MiniGameInteraction(jobs), _machine(machine) {}

  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void TryShow();
  void Hide();
  void Interact() override;

 private:
  MiniGameMachine& _machine;
  engine::Tween _scaling;
  core::Subscriptions _listening;
};

}  // namespace minigames
