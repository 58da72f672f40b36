#pragma once
// A mission, as the handler and its listeners know it. One object serves one run. The handler owns it, and keeps it
// until the next one has ended.

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/story/missions/mission_reward.h"

namespace map {
class TargetList;
}

namespace story {

class AbstractMissionData;
struct MissionContext;

class IMission : public engine::Tracked {
 public:
  virtual ~IMission() = default;

  engine::Event<IMission*> OnStartedEvent, OnCompleteEvent, OnFailEvent;
  engine::Event<IMission*, const std::string& /*stage*/> OnUpdatedEvent;
  engine::Event<IMission*> OnTitleChangedEvent;  // the same step in other words
  engine::Event<IMission*, float /*seconds left*/> OnTimerUpdatedEvent;
  engine::Event<const MissionReward&> OnClosingEvent;  // some seconds before a rewarded one completes

  virtual std::string GetID() const = 0;                            // "m5"
  virtual std::shared_ptr<map::TargetList> GetTargets() const = 0;  // null before its start
  virtual std::string GetTitle() const = 0;
  virtual bool IsSilent() const = 0;  // it shows no widget
  virtual bool IsAtWork() const = 0;  // he is doing the job that it asks for
  virtual bool HasTimer() const = 0;
  virtual bool HasTokenReward() const = 0;
  virtual float GetRemainingTime() const = 0;  // seconds
  virtual void SetContext(const MissionContext& context) = 0;
  virtual void SetData(const AbstractMissionData& data) = 0;  // throws for the data of another kind
  virtual IMission* GetNextSubmission() const = 0;
  virtual void ResetMissionState() = 0;
  virtual void Start() = 0;  // it may be over when this returns
  virtual bool IsFailed() const = 0;
  virtual core::WordIDs GetFailReason()
      const = 0;  // what the player is told; the empty word when there is none
  virtual void ForceComplete() = 0;
  virtual void ForceFail() = 0;
  // Takes all that it has put into the world away again, and tells nobody.
  virtual void Cancel() = 0;
};

}  // namespace story
