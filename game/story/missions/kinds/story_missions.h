#pragma once
// Steps in which the player listens or watches.

#include "game/core/base/enums.h"
#include "game/story/missions/abstract_mission.h"

namespace story {

class DialogueTree;
class DialogueTreeData;

class MissionDialogueData : public AbstractMissionData {
 public:
  DialogueTreeData* dialogue = nullptr;
  MissionIconType iconType = MissionIconType::Exclamation;  // over the character's head
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Talk to the character. The dialogue that was heard last is skipped when its mission is tried again.
class MissionDialogue : public AbstractMission<MissionDialogueData> {
  void StartMission() override;
  void CleanUp() override;
  bool IsMetOnArrival() const override { return false; }  // he may have his back to whom he looks for
  void StartNewDialogue();
  void OnDialogueStarted();
  void RestartIfBegun();

  std::shared_ptr<DialogueTree> _dialogue;
  bool _started = false;
};

class MissionCinematicData : public AbstractMissionData {
 public:
  core::Cinematic cinematic = core::Cinematic::CityScanner;
  void Fields(engine::Archive& a) override;
};

// Watch a cut scene from its beginning to its end. Its own feature starts it.
class MissionCinematic : public AbstractMission<MissionCinematicData> {
  bool IsMetOnArrival() const override { return false; }  // he has to find what it is about
  void StartMission() override;

  bool _isPresented = false;
};

}  // namespace story
