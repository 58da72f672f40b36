#pragma once
// Tells the dialogue screen which line to show.

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace story {

ENGINE_ENUM(DialogueType, None, Mission);

// Not built yet: whole dialogues, line after line; only single lines are shown.
class DialogueController : public engine::Tracked {
 public:
  engine::Event<core::WordIDs /*title*/, core::WordIDs /*text*/, DialogueType> OnShow;
  engine::Event<> OnHide;

  void Show(core::WordIDs title, core::WordIDs text, DialogueType type) { OnShow(title, text, type); }
  void Hide() { OnHide(); }
  void NextDialogueItem() { _nextDialogueItemTrigger = true; }

 private:
  bool _nextDialogueItemTrigger = false;
};

}  // namespace story
