/*
 * Runs two mission steps that end on events from elsewhere: a dialogue tree reporting its end, or
 * a cut scene closing. StartMission subscribes through Listening and then raises OnStartedEvent,
 * unless the dialogue is the one heard last and completes at once. The dialogue step builds a tree
 * from its data and lends it to the character; prison or hospital makes it build a new one if the
 * talk had begun.
 */
#include "game/story/missions/kinds/story_missions.h"

#include "engine/data/archive.h"
#include "game/state/modes/player_machine.h"
#include "game/story/dialogues/dialogue_tree.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_handler.h"

namespace story {

MISSION_KIND(MissionDialogue, MissionDialogueData);
MISSION_KIND(MissionCinematic, MissionCinematicData);

// --- a dialogue ---

void MissionDialogueData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("dialogue", dialogue)("iconType", iconType);
}

void MissionDialogueData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (character == MissionCharacterId::None) report("character is missing");
  if (!dialogue || dialogue->items.empty()) report("dialogue is missing or has no lines");
}

void MissionDialogue::StartMission() {
  // Only one id is remembered: after dialogues A and B, B is skipped and A plays again.
  if (Context().MissionsManager.GetLastDialogId() == Data().id) return CompleteMission();
  StartNewDialogue();
  OnStartedEvent(this);
}

void MissionDialogue::StartNewDialogue() {
  // The new tree has not begun yet, so RestartIfBegun does nothing until its own start event.
  _started = false;
  _dialogue = DialogueTree::CreateFromData(*Data().dialogue);
  Listening.Add(_dialogue->OnStartedEvent, this, &MissionDialogue::OnDialogueStarted);
  Listening.Add(_dialogue->OnCompleteEvent, [this] {
    // Stored before completing, so that whatever CompleteMission sets off already finds it.
    Context().MissionsManager.SetLastDialogId(Data().id);
    CompleteMission();
  });
  // Where these fail the mission, it has stopped listening by then.
  state::PlayerMachine& player = Context().PlayerCore;
  Listening.Add(player.PrisonState.OnEnterStateEvent, this, &MissionDialogue::RestartIfBegun);
  Listening.Add(player.HospitalState.OnEnterStateEvent, this, &MissionDialogue::RestartIfBegun);
  Context().CharacterController.SetCharacterDialogue(Data().character, _dialogue, Data().iconType);
  Context().CharacterController.PlayRole(Data().character);
}

void MissionDialogue::OnDialogueStarted() {
  _started = true;
  state::PlayerMachine& player = Context().PlayerCore;
  // If he was inside before the talk began, the enter event came while _started was still false
  // and was ignored. This catches up on it.
  if (player.PrisonState.IsActive() || player.HospitalState.IsActive()) RestartIfBegun();
}

void MissionDialogue::RestartIfBegun() {
  if (!_started) return;
  ResetMissionState();
  // Or he would stroll away from where the marker says he is.
  Context().CharacterController.ActivateCharacterBot(Data().character, Data().meetingPointId, Data().id);
  StartNewDialogue();
}

void MissionDialogue::CleanUp() {
  // Emptying the pointer first makes a second call harmless, and a step that was skipped never
  // touches the character.
  if (std::exchange(_dialogue, nullptr))
    Context().CharacterController.UnsetCharacterDialogue(Data().character);
}

// --- a cut scene ---

void MissionCinematicData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("cinematic", cinematic);
}

void MissionCinematic::StartMission() {
  _isPresented = false;
  state::CutSceneState& scenes = Context().PlayerCore.CutSceneState;
  // The exit event does not say which scene ended, so the flag remembers that the right one was
  // entered. Another scene's exit before that completes nothing.
  Listening.Add(scenes.OnCinematicEnterEvent,
                [this](core::Cinematic cinematic) { _isPresented |= cinematic == Data().cinematic; });
  Listening.Add(scenes.OnCinematicExitEvent, [this] {
    if (_isPresented) CompleteMission();
  });
  OnStartedEvent(this);
}

}  // namespace story
