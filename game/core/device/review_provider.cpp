/*
 * Runs the store's rating dialog in two waited steps, a request and then a launch with what the
 * request brought.
 */
#include "game/core/device/review_provider.h"

namespace core {

engine::Routine ReviewProvider::Show() {
  if (!_manager) co_return;
  if (!_info && !_completed) {
    engine::Task<std::shared_ptr<ReviewManager::Info>> request = _manager->RequestReviewFlow();
    co_yield engine::Wait::For(request);
    if (!request.Error()) _info = request.Result();
  }
  if (_info && !_completed) {
    // The info is given up with the launch, so a try after a failed launch begins with a new
    // request.
    engine::Task<> launch = _manager->LaunchReviewFlow(std::exchange(_info, nullptr));
    co_yield engine::Wait::For(launch);
    _completed = !launch.Error();
  }
}

}  // namespace core
