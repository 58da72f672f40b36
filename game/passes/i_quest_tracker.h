#pragma once

namespace passes {

class IQuestTracker {
 public:
  virtual ~IQuestTracker() = default;
  virtual bool IsRewardReceived() const = 0;
};

}  // namespace passes
