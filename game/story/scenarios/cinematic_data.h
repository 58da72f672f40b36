#pragma once
// Which story scenes the player has seen.

namespace story {

struct CinematicData {
  bool sawIntro = false;

  template <class A>
  void Fields(A& a) {
    a("sawIntro", sawIntro);
  }
  bool GetSawIntro() const { return sawIntro; }
  void SetSawIntro(bool value) { sawIntro = value; }
};

}  // namespace story
