#pragma once
// A goal that the display's widget can show: a story mission, a job's order, a daily quest.
//
//   events.FireTargetChanged(&goal);                     // shown until it is raised again as complete or failed
//   events.FireTargetTimerUpdated(goal.GetId(), 42);
//   events.FireTargetChanged(nullptr);                   // gives the widget back to the story
//
// The widget reads a goal during the raise and keeps no pointer to it. Raise it again when it has changed.

#include <memory>
#include <string>

#include "game/core/base/forward.h"

namespace story {

class ITargetItem {
 public:
  virtual ~ITargetItem() = default;
  virtual std::string GetId() const = 0;
  virtual std::string GetTitle() const = 0;
  // When the title is a word of the table and nothing else: the widget then shows it in another language by itself.
  virtual core::WordIDs GetTitleWord() const { return core::kEmptyWord; }
  virtual std::shared_ptr<ITargetItem> GetNextSubmission() const = 0;  // null: nothing follows
  virtual bool IsFailed() const = 0;
  virtual bool IsComplete() const = 0;
  virtual bool IsSilent() const = 0;  // it never shows
  virtual bool HasTimer() const = 0;
};

}  // namespace story
