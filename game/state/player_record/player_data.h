#pragma once
// The player's own state, as it is stored.

#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace state {

// How good the player has become at one job.
struct PlayerStats {
  static constexpr const char* Taxi = "taxi";
  static constexpr const char* Kitchen = "kitchen";
  static constexpr const char* Hunter = "hunter";
  static constexpr const char* Ambulance = "ambulance";

  int level = 0, xp = 0;

  template <class A>
  void Fields(A& a) {
    SavedAmount(a, "level", level);
    SavedAmount(a, "xp", xp);
  }
};
using PlayerStatsDictionary = SavedDictionary<std::string, PlayerStats>;

// What the rewards screen of an order pays when it closes.
struct OwedReward {
  int job = -1;  // a core::MiniGameType; -1: nothing is owed
  int money = 0, bonus = 0, tokens = 0, xp = 0;

  template <class A>
  void Fields(A& a) {
    a("job", job, engine::AtLeast(-1));
    SavedAmount(a, "money", money);
    SavedAmount(a, "bonus", bonus);
    SavedAmount(a, "tokens", tokens);
    SavedAmount(a, "xp", xp);
  }
};
using PlayerEnteredVehiclesDictionary = SavedDictionary<std::string, int>;

struct PlayerData {
  int health = 100;
  PlayerStatsDictionary levels;   // by the key of the job
  std::vector<std::string> skin;  // ids of the elements that the character wears
  int stuntsCount = 0, killsCount = 0;
  int stuntsSessionRecord = 0, killsSessionRecord = 0;
  PlayerEnteredVehiclesDictionary enteredVehicles;  // by the name of the vehicle's settings
  OwedReward owedReward;

  template <class A>
  void Fields(A& a) {
    a("health", health, engine::Count);
    a("levels", levels);
    a("skin", skin);
    a("stuntsCount", stuntsCount, engine::Count);
    a("killsCount", killsCount, engine::Count);
    SavedAmount(a, "stuntsSessionRecord", stuntsSessionRecord);
    SavedAmount(a, "killsSessionRecord", killsSessionRecord);
    a("enteredVehicles", enteredVehicles, engine::Count);
    a("owedReward", owedReward);
  }
  PlayerStats& GetStats(const std::string& id) { return levels[id]; }
  const std::vector<std::string>& GetSkin() const { return skin; }
  void SetSkin(std::vector<std::string> elements) { skin = std::move(elements); }
  void RemoveSkinElement(const std::string& id) {
    if (auto found = std::find(skin.begin(), skin.end(), id); found != skin.end()) skin.erase(found);
  }
  int GetHealth() const { return health; }
  void SetHealth(int value) { health = value; }
  void AddStunts(int count) { stuntsCount = AddAmount(stuntsCount, count); }
  void AddKills(int count) { killsCount = AddAmount(killsCount, count); }
};

}  // namespace state
