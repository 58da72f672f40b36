#pragma once

#include <memory>

#include "game/adventures/tasks/adventure_task.h"

namespace adventures {

class AdventureTaskFactory {
 public:
  // Throws ArgumentOutOfRange for settings of a kind that it does not know.
  std::unique_ptr<AdventureTask> Create(const AdventureTaskSettings& settings,
                                        const AdventureTaskContext& context) const;
};

}  // namespace adventures
