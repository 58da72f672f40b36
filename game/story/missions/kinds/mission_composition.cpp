/*
 * Runs missions one after another as a single mission. RunSubmission wires the events of the
 * current step to this mission and starts it; its completion drops those subscriptions and moves
 * _index on, until the last step completes the whole. Title, targets and timer are mostly answered
 * by the current step, while a time limit on the whole takes the place of the step's.
 */
#include "game/story/missions/kinds/mission_composition.h"

#include "engine/data/archive.h"
#include "game/map/navigation/target_list.h"
#include "game/story/missions/mission_factory.h"

namespace story {

MISSION_KIND(MissionComposition, MissionCompositionData);

void MissionCompositionData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("submissions", submissions);
}

void MissionCompositionData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (submissions.empty()) report("submissions is empty");
}

void MissionComposition::StartMission() {
  // All steps are created before the first one runs, so GetNextSubmission can look ahead.
  for (const AbstractMissionData* step : Data().submissions) {
    _submissions.push_back(Context().MissionFactory.Create(*step));
  }
  ResetMissionState();
  RunSubmission();
  // The first step may end inside Start and take the whole mission with it; then no start is
  // announced.
  if (IsRunning()) OnStartedEvent(this);
}

void MissionComposition::RunSubmission() {
  _submission = _submissions.at(_index).get();
  Listening.Add(_submission->OnTitleChangedEvent, [this](IMission*) { OnTitleChangedEvent(this); });
  Listening.Add(_submission->OnUpdatedEvent, [this](IMission* step, const std::string& stage) {
    OnUpdatedEvent(this, step->GetID() + "_" + stage);
  });
  Listening.Add(_submission->OnCompleteEvent, this, &MissionComposition::OnSubmissionComplete);
  Listening.Add(_submission->OnFailEvent, [this](IMission* step) { FailMission(step->GetFailReason()); });
  // Under a time limit of its own, the mission does not pass on the step's clock, or two times
  // would be reported.
  if (!Data().limitedByTimer) {
    Listening.Add(_submission->OnTimerUpdatedEvent,
                  [this](IMission*, float seconds) { OnTimerUpdatedEvent(this, seconds); });
  }
  // Comes last, because a step may complete or fail inside Start, and the handlers must be there
  // by then.
  _submission->Start();
}

void MissionComposition::OnSubmissionComplete(IMission* step) {
  // Drops the handlers of the finished step before the next are added. With two steps, _index goes
  // from 0 to 1 and the second runs, then from 1 to 2 and the mission completes.
  Listening.Clear();
  if (++_index == _submissions.size()) return CompleteMission();
  RunSubmission();
  if (IsRunning()) OnUpdatedEvent(this, step->GetID());
}

// It may end by a rule of its own, in the middle of a step.
void MissionComposition::CleanUp() {
  if (_submission) _submission->Cancel();
}

void MissionComposition::ResetMissionState() {
  MissionBase::ResetMissionState();
  // Later steps are reset too, before the first begins.
  for (const auto& step : _submissions) step->ResetMissionState();
}

std::string MissionComposition::GetTitle() const {
  return _submission ? _submission->GetTitle() : MissionBase::GetTitle();
}

IMission* MissionComposition::GetNextSubmission() const {
  // Adding to _index, rather than subtracting from size(), keeps an empty list from wrapping
  // around.
  return _index + 1 < _submissions.size() ? _submissions[_index + 1].get() : nullptr;
}

std::shared_ptr<map::TargetList> MissionComposition::GetTargets() const {
  if (_submission && _submission->GetTargets()) return _submission->GetTargets();
  return Targets ? Targets : map::TargetList::Empty();
}

bool MissionComposition::HasTimer() const {
  return MissionBase::HasTimer() || (_submission && _submission->HasTimer());
}

bool MissionComposition::HasTokenReward() const {
  return MissionBase::HasTokenReward() || (_submission && _submission->HasTokenReward());
}

float MissionComposition::GetRemainingTime() const {
  if (Data().limitedByTimer) return MissionBase::GetRemainingTime();
  return _submission ? _submission->GetRemainingTime() : 0;
}

}  // namespace story
