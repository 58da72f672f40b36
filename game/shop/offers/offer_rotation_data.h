#pragma once
// Which offer each showcase shows.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/state/storage/saved_dictionary.h"

namespace shop {

struct ShowcaseRotationItem {
  std::string id;
  int currentIndex = 0;
  int64_t lastVisitTime = 0;

  template <class A>
  void Fields(A& a) {
    a("id", id)("currentIndex", currentIndex, engine::Count)("lastVisitTime", lastVisitTime);
  }
  const std::string& GetId() const { return id; }
  int GetIndex() const { return currentIndex; }
  void SetIndex(int index) { currentIndex = index; }
  int64_t GetLastVisitTime() const { return lastVisitTime; }
  void SetLastVisitTime(int64_t time) { lastVisitTime = time; }
};
using ShowcasesRotationsDictionary = state::SavedDictionary<std::string, ShowcaseRotationItem>;

struct OfferRotationData {
  ShowcasesRotationsDictionary showcases;

  template <class A>
  void Fields(A& a) {
    a("showcases", showcases);
  }
  ShowcaseRotationItem& GetItem(const std::string& id) { return showcases[id]; }
};

}  // namespace shop
