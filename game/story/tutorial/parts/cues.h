#pragma once
// What content lets happen at some moment of a step:   [ { "do": "ShowTip", "to": "LookTip" } ]

#include "engine/data/enum.h"
#include "game/story/tutorial/parts/tutorial_part.h"

namespace story {

// Start and End run an action out of its turn, and Play is for a FeedbackPlayer.
ENGINE_ENUM(CueCall, Activate, Deactivate, ShowTip, Play, Start, End, Repeat, HideNavigationArrow);

struct Cue {
  CueCall call = CueCall::Activate;
  Named<engine::Node> target;
  void Fields(engine::Archive& a) { a("do", call)("to", target); }
};

using Cues = std::vector<Cue>;

void Invoke(const Cues& cues, const engine::Component& from);

}  // namespace story
