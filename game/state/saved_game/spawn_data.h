#pragma once
// Where the player comes back into the world.

#include <string>
#include <vector>

namespace state {

struct KeyPair {
  std::string key, value;

  template <class A>
  void Fields(A& a) {
    a("key", key)("value", value);
  }
};

struct SpawnData {
  int spawnId = -1;                  // the respawn point of the last save; -1: none yet
  std::vector<KeyPair> groupsUsage;  // what the static spawners keep per group

  template <class A>
  void Fields(A& a) {
    a("spawnId", spawnId)("groupsUsage", groupsUsage);
  }
  int GetSpawnId() const { return spawnId; }
  void SetSpawnId(int id) { spawnId = id; }
  const std::vector<KeyPair>& GetGroupUsages() const { return groupsUsage; }
  std::string GetGroupUsageByKey(const std::string& key) const {
    for (const KeyPair& pair : groupsUsage) {
      if (pair.key == key) return pair.value;
    }
    return {};
  }
  void SetGroupUsageByKey(const std::string& key, std::string value) {
    for (KeyPair& pair : groupsUsage) {
      if (pair.key == key) {
        pair.value = std::move(value);
        return;
      }
    }
    groupsUsage.push_back({key, std::move(value)});
  }
};

}  // namespace state
