#pragma once

namespace passes {

// The seasons of the starter pass, and what he has won in them.
// Not built yet: seasons. None is ever active, so no reward waits.
class SbpDataProvider {
 public:
  virtual ~SbpDataProvider() = default;
  virtual bool HasActiveSeason() const { return false; }
  virtual int GetActiveRewardsCount() const { return 0; }  // of the active season: ready to be collected
};

}  // namespace passes
