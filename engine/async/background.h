#pragma once
// Work that nobody waits for: it begins only while no other job wants a worker, and never takes the last one.

#include "engine/async/task.h"

namespace engine {

namespace detail {
// While one lives, the jobs that this thread hands to the workers are background jobs.
struct BackgroundScope {
  BackgroundScope() { isOpen = true; }
  ~BackgroundScope() { isOpen = false; }
  static inline thread_local bool isOpen = false;
};
}  // namespace detail

// As OnWorker.
template <class Work>
auto InBackground(Work work) {
  detail::BackgroundScope scope;
  return OnWorker(std::move(work));
}

}  // namespace engine
