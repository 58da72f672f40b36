#pragma once
// How far the player has come on each island. Every change is written at once, then told.

#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace state {
template <class T>
class Storage;
}

namespace adventures {

struct AdventureStorage;
struct BiomeProgress;
struct PetEggSettings;

class AdventureProvider : public engine::Tracked {
 public:
  AdventureProvider(state::Storage<AdventureStorage>& storage, AdventuresConfig* config);

  engine::Event<const std::string&> OnProgressChangedEvent;  // the island's id

  AdventuresConfig* Config() const { return _config; }

  const BiomeProgress* FindProgress(const std::string& biomeId) const;  // null before the first step
  bool IsStarted(const std::string& biomeId) const;
  bool IsTaskCompleted(const std::string& biomeId, const std::string& taskId) const;
  bool IsPartFound(const std::string& biomeId, const std::string& partId) const;
  bool IsBossDefeated(const std::string& biomeId) const;
  // One that is an adventure's reward stays locked until its boss is beaten.
  bool IsEggUnlocked(const PetEggSettings& egg) const;

  // A second time changes nothing, and nobody hears of it.
  void CompleteTask(const std::string& biomeId, const std::string& taskId);
  void AddFoundPart(const std::string& biomeId, const std::string& partId);
  void SetBossDefeated(const std::string& biomeId);
  void ResetProgress(const std::string& biomeId);
  BiomeProgress& GetProgress(const std::string& biomeId);  // made when it is missing, but not written
  void Save(const std::string& biomeId);

 private:
  state::Storage<AdventureStorage>& _storage;
  AdventuresConfig* _config;
};

}  // namespace adventures
