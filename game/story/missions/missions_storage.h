#pragma once
// How far the player has come in the story.

#include <string>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace story {

struct MissionsStorage {
  static constexpr int Revision = 3;  // of the numbering of the missions

  int mission = 0;  // the one to play next
  int revision = 0;
  std::string lastDialogId;
  int unfinished = -1;  // the mission whose reward was paid, but which had not completed when the game ended
  bool isOutroOwed = false;  // the story is over, and he has not seen its last scene to the end

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "mission", mission);
    constexpr engine::FieldRule kRevisions{.low = 0, .high = Revision, .isUsedUpWhenLost = true};
    a("revision", revision, kRevisions)("lastDialogId", lastDialogId)(
        "unfinished", unfinished, engine::AtLeast(-1))("isOutroOwed", isOutroOwed);
  }
  // Brings an old number up to the present numbering first; the next save writes it.
  int GetMission();
  void SetMission(int value) {
    mission = value;
    revision = Revision;
  }
  const std::string& GetLastDialogId() const { return lastDialogId; }
  void SetLastDialogId(std::string id) { lastDialogId = std::move(id); }
};

}  // namespace story
