/*
 * Keeps references to the storage, the rules and the service, and changes the stored record as
 * deeds are reported. Reports come from the events subscribed to in AddListeners or from direct
 * calls to the public methods, and both end in the same checks. RemoveListeners stops only the
 * events.
 */
#pragma once
// Counts the player's deeds and his best scores, and tells the game service what they have unlocked.

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "game/core/screens/subscriptions.h"
#include "game/profile/achievements.h"
#include "game/state/storage/storage.h"

namespace minigames {
class MiniGameMachine;
}
namespace npc {
class IRoleVictim;
}
namespace player {
class PlayerHandler;
}
namespace scene {
class VictimsHandler;
}
namespace state {
class EventMachine;
class InventoryMachine;
class InventorySlot;
class PlayerMachine;
}  // namespace state
namespace vehicles {
class PlayerVehicleStuntsObserver;
struct StuntData;
}  // namespace vehicles

namespace profile {

class AchievementsManagerData;
class IAchievementService;
struct GameServiceData;

class AchievementsTracker : public engine::Tracked {
 public:
  static constexpr int64_t MoneyMultiplier = 1'000'000;  // the service takes money in millionths

  // Held by reference, so all of these must outlive the listening.
  struct Sources {
    state::PlayerMachine& playerMachine;
    minigames::MiniGameMachine& miniGameMachine;
    state::EventMachine& eventMachine;
    state::InventoryMachine& inventory;
    player::PlayerHandler& player;
    scene::VictimsHandler& victims;
    vehicles::PlayerVehicleStuntsObserver& stunts;
  };

  AchievementsTracker(state::Storage<GameServiceData>& storage, const AchievementsManagerData& data,
                      IAchievementService& service)
      : _storage(storage), _data(data), _service(service) {}
  // Uses emplace because a struct of references cannot be assigned.
  void Init(const Sources& sources) { _sources.emplace(sources); }
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  // Raised after the achievement has been recorded and handed to the service.
  engine::Event<Achievement> OnAchievementRegistered;
  // Carries the score as recorded, without the multiplier.
  engine::Event<Leaderboard, int64_t> OnHighScoreRegistered;

  void IncrementCounterType(AchievementCounterType type);
  void SetCounterType(AchievementCounterType type, int count);
  // Things count once in a life, whether they come now or were his before.
  void OnOwned(const state::InventorySlot& slot);
  // Does not save; the caller has to.
  void CheckScore(Leaderboard leaderboard, int64_t score, int64_t multiplier);
  void OnMountainVisited(const std::string& id);

 private:
  void CountOnce(const std::string& id, AchievementCounterType type);
  void ProcessConsumables(const state::InventorySlot& slot);
  void CheckAchievements();
  // Defined in the source file, which is enough because only CheckAchievements calls it.
  template <class Rules>
  void CheckRules(const Rules& rules);

  state::Storage<GameServiceData>& _storage;
  const AchievementsManagerData& _data;
  IAchievementService& _service;
  // Empty until Init; AddListeners dereferences it unchecked.
  std::optional<Sources> _sources;
  core::Subscriptions _listening;
};

}  // namespace profile
