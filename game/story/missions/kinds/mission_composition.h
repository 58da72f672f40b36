#pragma once
// A mission of several steps, each a mission itself. When one fails, the whole does. Only its own reward is paid.

#include "game/story/missions/abstract_mission.h"

namespace story {

class MissionCompositionData : public AbstractMissionData {
 public:
  std::vector<AbstractMissionData*> submissions;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

class MissionComposition : public AbstractMission<MissionCompositionData> {
 public:
  // These speak of the step that runs.
  std::string GetTitle() const override;
  IMission* GetNextSubmission() const override;
  std::shared_ptr<map::TargetList> GetTargets() const override;
  bool IsAtWork() const override { return _submission && _submission->IsAtWork(); }
  bool HasTimer() const override;
  bool HasTokenReward() const override;
  float GetRemainingTime() const override;
  IMission* GetCurrentSubmission() const { return _submission; }

  void ResetMissionState() override;

 private:
  void StartMission() override;
  void CleanUp() override;
  void RunSubmission();
  void OnSubmissionComplete(IMission* step);

  std::vector<std::shared_ptr<IMission>> _submissions;
  IMission* _submission = nullptr;
  size_t _index = 0;
};

}  // namespace story
