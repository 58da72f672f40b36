#pragma once
// All that is the same for every kind of mission: objects, targets, guards, the character, items, the countdown and
// the ways to fail. A kind derives from AbstractMission<its data> and adds its goal:
//
//   void StartMission() override {
//     Listening.Add(Context().EventCore.OnFoodPurchased, [this](auto*) { CompleteMission(); });
//     OnStartedEvent(this);
//   }

#include "engine/async/routine.h"
#include "engine/async/task.h"
#include "game/core/screens/subscriptions.h"
#include "game/story/missions/abstract_mission_data.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/mission_context.h"

namespace engine {
class Node;
}

namespace story {

class MissionBase : public IMission {
 public:
  std::string GetID() const override { return _data->id; }
  std::shared_ptr<map::TargetList> GetTargets() const override { return Targets; }
  std::string GetTitle() const override;
  bool IsSilent() const override { return _data->isSilent; }
  bool IsAtWork() const override { return false; }
  bool HasTimer() const override { return _data->limitedByTimer; }
  bool HasTokenReward() const override { return _data->reward.tokens > 0; }
  float GetRemainingTime() const override { return _remainingTime; }
  void SetContext(const MissionContext& context) override { _context = &context; }
  void SetData(const AbstractMissionData& data) override { _data = &data; }
  IMission* GetNextSubmission() const override { return nullptr; }
  void ResetMissionState() override;
  void Start() final;
  bool IsFailed() const override { return _state == State::Failed; }
  core::WordIDs GetFailReason() const override { return _failReason; }
  void ForceComplete() override { CompleteMission(); }
  void ForceFail() override { FailMission(core::kEmptyWord); }
  void Cancel() final;

 protected:
  // Raises OnStartedEvent once, itself or through CompleteAsyncStart.
  virtual void StartMission() = 0;
  // Gives back what the kind has taken. Called however the run ends, and perhaps more than once.
  virtual void CleanUp() {}
  virtual bool IsMetOnArrival() const { return true; }  // if not, the way is shown until the step is done
  virtual bool HasAsyncStart() const { return false; }  // the countdown waits for CompleteAsyncStart
  virtual bool HasBegun() const { return true; }        // before that an arrest or a death loses nothing

  // The first end counts.
  void CompleteMission();
  void FailMission(core::WordIDs reason);
  bool IsRunning() const { return _state == State::Running; }
  void CompleteAsyncStart();
  void FailIfLost(engine::Task<> spawning);  // a start that ends in an error is logged and fails the mission
  void StartTimer();
  void HideMapMarker(const core::WorldId* id);
  // Leads to `place` first, until it is called with the usual target again.
  void LeadTo(engine::Node& place, const engine::Node& usual);
  engine::Node* Detour() const { return _detour.Get(); }
  std::string GetTitleWithCounter(int current, size_t total) const;  // the plain title for a single thing
  map::TargetOptions OptionsFor(const map::MarkerSettings& marker) const;
  engine::Node* Point(const core::WorldId* id) const;
  const MissionContext& Context() const { return *_context; }
  const AbstractMissionData& BaseData() const { return *_data; }

  std::shared_ptr<map::TargetList> Targets;
  core::Subscriptions Listening;  // the kind's; they end with the run

 private:
  enum class State { Built, Running, Complete, Failed, Cancelled };

  void SwitchObjects(bool on);
  void CreateTargets();
  static engine::Task<> CreateGuards(engine::Ref<MissionBase> self);
  std::string GuardsId() const { return "guards_" + _data->id; }
  void ActivateCharacter();
  void SubscribeFailEvents();
  void UpdateLoop();
  void End(State state);
  static engine::Routine CompleteMissionWithReward(engine::Ref<MissionBase> self);

  const MissionContext* _context = nullptr;
  const AbstractMissionData* _data = nullptr;
  State _state = State::Built;
  core::WordIDs _failReason = core::kEmptyWord;
  core::Subscriptions _failEvents;
  float _remainingTime = 0, _timerStartTime = 0;  // seconds of game time
  bool _isTimerStarted = false;
  engine::Ref<engine::Node> _detour;
  bool _isOnDetour = false;  // also when its place is gone
};

template <class T, class Base = MissionBase>
class AbstractMission : public Base {
 public:
  void SetData(const AbstractMissionData& data) final { Base::SetData(dynamic_cast<const T&>(data)); }

 protected:
  const T& Data() const { return static_cast<const T&>(this->BaseData()); }
};

}  // namespace story
