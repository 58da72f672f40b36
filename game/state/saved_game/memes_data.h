#pragma once
// The meme cards that the player has found.

#include <algorithm>
#include <vector>

namespace state {

struct MemesData {
  std::vector<int> list;   // ids of the cards
  std::vector<int> earns;  // of those whose money has been paid

  template <class A>
  void Fields(A& a) {
    a("list", list)("earns", earns);
  }
  const std::vector<int>& GetItems() const { return list; }
  int GetItemsCount() const { return int(list.size()); }
  bool HasItem(int id) const { return std::find(list.begin(), list.end(), id) != list.end(); }
  void AddItem(int id) {
    if (!HasItem(id)) list.push_back(id);
  }
  void RemoveItem(int id) {
    if (auto found = std::find(list.begin(), list.end(), id); found != list.end()) list.erase(found);
  }
  bool IsEarned(int id) const { return std::find(earns.begin(), earns.end(), id) != earns.end(); }
  void AddEarning(int id) {
    if (!IsEarned(id)) earns.push_back(id);
  }
};

}  // namespace state
