#pragma once
// All values of a JSON text that hold no others, each with its place, for whoever spoils one after the other:
//
//   for (Leaf& leaf : LeavesOf(record)) { ... leaf.place is ".items[3].count" ... *leaf.json = Json(-5); }

#include <string>
#include <vector>

#include "engine/data/json.h"

namespace engine::test {

struct Leaf {
  std::string place;
  Json* json;
};

inline void AddLeaves(Json& json, const std::string& place, std::vector<Leaf>& all) {
  if (json.IsMap()) {
    for (auto& [name, member] : json.Members()) AddLeaves(member, place + '.' + name, all);
  } else if (json.IsList()) {
    for (size_t i = 0; i < json.Items().size(); ++i)
      AddLeaves(json.Items()[i], place + '[' + std::to_string(i) + ']', all);
  } else {
    all.push_back({place, &json});
  }
}
inline std::vector<Leaf> LeavesOf(Json& json) {
  std::vector<Leaf> leaves;
  AddLeaves(json, "", leaves);
  return leaves;
}

}  // namespace engine::test
