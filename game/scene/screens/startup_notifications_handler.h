#pragma once

#include "engine/base/object.h"

namespace scene {

// Tells at the start of a session what the starter pass holds ready: rewards, or a new set of daily quests.
// Not built yet: all of it; there is no season, no set of quests and no SbpDqController to listen to.
class StartupNotificationsHandler : public engine::Tracked {};

}  // namespace scene
