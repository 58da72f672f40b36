#pragma once
// The time of day in the city.

namespace scene {

struct DayTimeStorage {
  bool saved = false;
  float dayPercent = 0;  // a fraction of the day; readers take its fractional part

  template <class A>
  void Fields(A& a) {
    a("saved", saved)("dayPercent", dayPercent);
  }
};

}  // namespace scene
