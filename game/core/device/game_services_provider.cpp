#include "game/core/device/game_services_provider.h"

#include "game/services/journal.h"

namespace core {

void GameServicesProvider::Note(const char* call, const std::string& value) {
  _journal.Write(services::Journal::GameServices, call, value);
}

}  // namespace core
