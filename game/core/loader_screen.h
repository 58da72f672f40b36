#pragma once
// Covers the screen while a scene loads: a plain bar for the menu, pictures and a hint for the game.

#include "engine/scene/component.h"

namespace core {

class LoaderScreen : public engine::Component {
 public:
  void SetProgress(float value) { _progress = value; }
  float GetProgress() const { return _progress; }
  void ShowLoader(bool gameplay) { _isComplex = gameplay; }
  void HideLoader() {}

 private:
  float _progress = 0;
  bool _isComplex = false;
};

}  // namespace core
