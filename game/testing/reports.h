#pragma once
// What the running game has reported to the outside services:
//
//   EXPECT_EQ(Reports::Named("mini_enter").size(), 1u);
//   EXPECT_EQ(Reports::Named("transaction").back()["balance"].AsInt(), 120);

#include <string>
#include <vector>

#include "engine/data/json.h"
#include "game/core/start/provider_container.h"
#include "game/services/journal.h"
#include "game/services/outside/firebase_module.h"

namespace game::test {

struct Reports {
  // The values of each event of this name, the oldest first.
  static std::vector<engine::Json> Named(const std::string& name,
                                         const char* service = services::Journal::AppMetrica) {
    std::vector<engine::Json> found;
    for (const auto& entry : Journal().Entries()) {
      if (entry.Service == service && entry.Name == name && IsEvent(entry))
        found.push_back(entry.Json.empty() ? engine::Json::Map() : engine::Json::Parse(entry.Json));
    }
    return found;
  }
  // The names of all events, the oldest first.
  static std::vector<std::string> Names(const char* service = services::Journal::AppMetrica) {
    std::vector<std::string> names;
    for (const auto& entry : Journal().Entries()) {
      if (entry.Service == service && IsEvent(entry)) names.push_back(entry.Name);
    }
    return names;
  }

  static services::Journal& Journal() {
    return core::ProviderContainer::Instance->FirebaseModule->GetJournal();
  }

 private:
  static bool IsEvent(const services::Journal::Entry& entry) {
    return entry.Call == "ReportEvent" || entry.Call == "LogEvent";
  }
};

}  // namespace game::test
