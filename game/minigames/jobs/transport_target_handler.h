#pragma once
// How the taxi and the ambulance both guide their driver: the route goes when he gets out or his vehicle breaks, and
// comes back with him.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/job_world.h"
#include "game/minigames/orders/job_guide.h"

namespace minigames {

class TransportJobState;

class TransportTargetHandler {
 public:
  virtual ~TransportTargetHandler() = default;
  void RemoveListeners() { _listening.Clear(); }

 protected:
  TransportTargetHandler(const JobWorld& world, float zoneRadius);
  // While the vehicle is broken, the goal has this id and title.
  void FollowVehicle(TransportJobState& job, const char* fixId, core::WordIDs fixTitle);
  void ShowEnd(const Order& drive, core::WordIDs hint, OrderCancelReason reason);
  virtual void ShowDrive() = 0;  // if there is an order

  JobGuide _guide;
  core::Subscriptions _listening;

 private:
  player::PlayerHandler& _playerHandler;
};

}  // namespace minigames
