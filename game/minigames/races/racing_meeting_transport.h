#pragma once
// What is raced with at a meeting.

#include "engine/data/enum.h"

namespace minigames {

ENGINE_ENUM(RacingMeetingTransport, Cars, Air);

}  // namespace minigames
