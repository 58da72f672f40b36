#pragma once
// Asks the player for a rating, in the store's own dialog.

#include <memory>

#include "engine/async/routine.h"
#include "engine/async/task.h"

namespace core {

// The store's dialog.
class ReviewManager {
 public:
  class Info {  // what a request brings and a launch needs; each store has its own
   public:
    virtual ~Info() = default;
  };
  virtual ~ReviewManager() = default;
  virtual engine::Task<std::shared_ptr<Info>> RequestReviewFlow() = 0;
  virtual engine::Task<> LaunchReviewFlow(std::shared_ptr<Info> info) = 0;
};

class ReviewProvider : public engine::Tracked {
 public:
  // Without a store's manager there is nobody to ask, and Show ends at once: so on the desktop.
  explicit ReviewProvider(std::unique_ptr<ReviewManager> manager = nullptr) : _manager(std::move(manager)) {}
  // After a rating nothing more in this run; after a failure the next call tries again.
  engine::Routine Show();

 private:
  std::unique_ptr<ReviewManager> _manager;
  std::shared_ptr<ReviewManager::Info> _info;
  bool _completed = false;
};

}  // namespace core
