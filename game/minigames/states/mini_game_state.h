#pragma once
// The faces that the modes of the MiniGameMachine have in common.

#include <functional>

#include "game/core/base/enums.h"
#include "game/state/modes/base_state.h"

namespace vehicles {
class IEnterableVehicle;
}

namespace minigames {

// All that the modes need to know of the player.
struct JobApplicant {
  std::function<vehicles::IEnterableVehicle*()> currentVehicle;  // null on foot
  std::function<bool(core::ProfileLevelingUnlockableFeature)> featureUnlocked;
};

class IMiniGameState {
 public:
  virtual ~IMiniGameState() = default;
  bool IsLocked = false;  // it is not entered then
  virtual core::MiniGameType MiniGameType() const = 0;
};

// A job that is done in a vehicle of its own.
class IMiniGameInTransport {
 public:
  virtual ~IMiniGameInTransport() = default;
  engine::Event<> OnVehicleChangedEvent;
  virtual vehicles::IEnterableVehicle* GetVehicle() const = 0;  // null outside the job
  virtual void SetVehicle(vehicles::IEnterableVehicle* vehicle) = 0;
  // While it is locked, getting out between orders does not end the job.
  virtual bool IsExitLocked() const = 0;
  virtual void LockExit() = 0;
  virtual void UnlockExit() = 0;
};

// A component on a vehicle's own node that gives it a job.
class IJobVehicle {
 public:
  virtual ~IJobVehicle() = default;
  virtual core::MiniGameType GetMenuMiniGameType() const = 0;
};

// Active while no mode runs.
class MiniGameExplorationState final : public state::BaseState {};

}  // namespace minigames
