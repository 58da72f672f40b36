#pragma once

#include "game/story/missions/i_target_item.h"

namespace adventures {

// An adventure's goal, for the display's line.
class AdventureGoalTarget : public story::ITargetItem {
 public:
  AdventureGoalTarget(std::string id, std::string title) : _id(std::move(id)), _title(std::move(title)) {}

  std::string GetId() const override { return _id; }
  std::string GetTitle() const override { return _title; }
  std::shared_ptr<ITargetItem> GetNextSubmission() const override { return nullptr; }
  bool IsFailed() const override { return false; }
  bool IsComplete() const override { return false; }
  bool IsSilent() const override { return false; }
  bool HasTimer() const override { return false; }

 private:
  std::string _id, _title;
};

}  // namespace adventures
