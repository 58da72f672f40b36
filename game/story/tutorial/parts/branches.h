#pragma once
// The conditions and the triggers of actions that choose.

#include "game/story/tutorial/parts/tutorial_part.h"

namespace story {

class BranchTreeStatement : public TutorialPart {
 public:
  virtual bool State() const = 0;
};

class BranchTreeIgnitor : public TutorialPart {
 public:
  virtual bool Fire() const = 0;
  virtual void Listen() {}
  virtual void Stop() {}
};

}  // namespace story
