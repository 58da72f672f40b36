#include "game/story/missions/missions_provider.h"

#include "game/story/missions/missions_service_data.h"
#include "game/story/missions/missions_storage.h"

namespace story {

int MissionsProvider::GetActiveMissionsCount() const {
  return int(_data->missions.size()) - _storage.GetData().GetMission();
}

}  // namespace story
